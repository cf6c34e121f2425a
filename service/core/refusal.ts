/** An answer that says no. The app finds its own text for `code` in the user's language. */
export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly code: string,
    readonly params: Record<string, unknown> = {},
    readonly reason?: 'family-gone' | 'session',
  ) {
    super(code.replaceAll('_', ' '));
  }
}

export const missing = (code = 'book_not_found') => new Refusal(404, code);
