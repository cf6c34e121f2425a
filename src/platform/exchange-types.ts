interface ExchangeOptions {
  method: string;
  headers: Record<string, string>;
  body?: string;
  signal: AbortSignal;
  /** Called whenever a part of the request has left or a part of the answer has come. */
  onMove: () => void;
}

export interface Answer {
  status: number;
  text: string;
  /** The value of a header, or null. */
  header: (name: string) => string | null;
}

/** One HTTP request and its whole answer. */
export type Exchange = (url: string, options: ExchangeOptions) => Promise<Answer>;
