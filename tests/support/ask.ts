/*
 * Turns a `fetch`-style call into an injected request, and dresses the answer up as a `Response`
 * with just `status`, `text` and `headers.get`.
 */
import { type RunningService } from '../../service/start';

/** As `fetch`, to a service in this process and without a network. */
export async function ask(
  { inject }: RunningService,
  url: string,
  { method = 'GET', headers, body }: RequestInit = {},
): Promise<Response> {
  const answer = await inject({
    method: method as 'GET',
    url: url.replace(/^\w+:\/\/[^/]*/, ''),
    headers: headers as Record<string, string>,
    payload: body as string | undefined,
  });
  return {
    status: answer.statusCode,
    text: async () => answer.payload,
    headers: { get: (name: string) => answer.headers[name.toLowerCase()] ?? null },
  } as unknown as Response;
}
