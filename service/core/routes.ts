import { type FastifyInstance, type FastifyReply, type FastifyRequest } from 'fastify';

import { Fields, type FieldsOf } from './fields';

/** The device behind a request, as its headers name it. */
export type Device = { name: string; platform: string; version: string; ip: string };

export type Ask<Request = Record<string, unknown>> = {
  body: FieldsOf<Request>;
  query: Fields;
  param: (name: string) => string;
  lang: 'zh' | 'en';
  device: Device;
  reply: FastifyReply;
};

type Method = 'GET' | 'POST' | 'DELETE';

type Answers<Answer> = Answer | FastifyReply | Promise<Answer | FastifyReply>;

/**
 * `get<BookPreview>('/books/:id/preview', …)` answers with what the app expects, and
 * `post<AdoptAnswer, AdoptRequest>` reads what the app sends. Without a type there is no answer.
 */
type AddRoute<Who> = <Answer = void, Request = Record<string, unknown>>(
  path: string,
  answer: (ask: Ask<Request> & { who: Who }) => Answers<NoInfer<Answer>>,
) => void;

/** Adds routes that only a certain kind of caller may use; `who` is what the check found out. */
export type RoutesFor<Who> = Record<Lowercase<Method>, AddRoute<Who>>;

function header(request: FastifyRequest, name: string): string {
  const value = request.headers[name];
  if (typeof value !== 'string') return '';
  try {
    return decodeURIComponent(value).slice(0, 120);
  } catch {
    return '';
  }
}

export const languageOf = ({ headers }: FastifyRequest): 'zh' | 'en' =>
  headers['x-ui-lang'] === 'en' ? 'en' : 'zh';

export function routesFor<Who>(
  app: FastifyInstance,
  check: (request: FastifyRequest) => Who,
): RoutesFor<Who> {
  const add =
    (method: Method): AddRoute<Who> =>
    (path, answer) =>
      void app.route({
        method,
        url: path,
        handler: async (request, reply) => {
          const who = check(request);
          const params = request.params as Record<string, string>;
          const result = await answer({
            who,
            body: new Fields(request.body),
            query: new Fields(request.query),
            param: (name) => params[name],
            lang: languageOf(request),
            device: {
              name: header(request, 'x-device-name'),
              platform: header(request, 'x-device-platform'),
              version: header(request, 'x-app-version'),
              ip: request.ip,
            },
            reply,
          });
          return reply.sent ? reply : (result ?? {});
        },
      });
  return { get: add('GET'), post: add('POST'), delete: add('DELETE') };
}
