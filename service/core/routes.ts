import { type FastifyInstance, type FastifyReply, type FastifyRequest } from 'fastify';

import { Fields, type FieldsOf } from './fields';
import { networkOf } from './network-of';
import { othersHeard } from './others-heard';
import { takeRoom } from './room';
import { noteUpload } from './uploads';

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

/** Photos travel as text inside JSON, and so do files. */
const UPLOAD_LIMIT = 64 * 1024 * 1024;
const BODY_LIMIT = 4 * 1024 * 1024;
/**
 * The limit where nobody has to be signed in: anybody may send such a request, and one that is only
 * half sent stays in memory for minutes.
 */
export const STRANGERS_LIMIT = 64 * 1024;

const WAYS = {
  get: { method: 'GET', bodyLimit: BODY_LIMIT },
  post: { method: 'POST', bodyLimit: BODY_LIMIT },
  /** A POST with photos or a file. */
  upload: { method: 'POST', bodyLimit: UPLOAD_LIMIT },
  delete: { method: 'DELETE', bodyLimit: BODY_LIMIT },
} as const;

type Answers<Answer> = Answer | FastifyReply | Promise<Answer | FastifyReply>;

/**
 * `get<BookPreview>('/books/:id/preview', …)` answers with what the app expects, and
 * `post<AdoptAnswer, AdoptRequest>` reads what the app sends. A route without a type
 * answers with nothing.
 */
type AddRoute<Who> = <Answer = void, Request = Record<string, unknown>>(
  path: string,
  answer: (ask: Ask<Request> & { who: Who }) => Answers<NoInfer<Answer>>,
) => void;

/** Adds routes that only a certain kind of caller may use; `who` is what the check found out. */
export type RoutesFor<Who> = Record<keyof typeof WAYS, AddRoute<Who>>;

function header(request: FastifyRequest, name: string): string {
  const value = request.headers[name];
  if (typeof value !== 'string') return '';
  try {
    return decodeURIComponent(value).slice(0, 120);
  } catch {
    return '';
  }
}

/**
 * The app names its language in a header. A page that is opened in a browser comes in the language
 * that the browser prefers.
 */
export const languageOf = ({ headers }: FastifyRequest): 'zh' | 'en' =>
  /^en/.test(String(headers['x-ui-lang'] ?? headers['accept-language'])) ? 'en' : 'zh';

/** The size of the request. If the sender doesn't tell, the most that the route takes is assumed. */
function bytesOf({ headers, routeOptions }: FastifyRequest): number {
  const most = routeOptions.bodyLimit;
  const unsaid = headers['transfer-encoding'] ? most : 0;
  return Math.min(most, Number(headers['content-length'] ?? unsaid));
}

/**
 * The work on each request. The request's body stays in memory until this is done, even if the phone
 * has hung up, so its room isn't given back earlier.
 */
const answers = new WeakMap<FastifyRequest, Promise<void>>();

/** Whose turns and memory a request takes. All strangers in one network count as one household. */
const householdOf = (who: { household: string } | null, { ip }: FastifyRequest): string =>
  who?.household ?? `strangers at ${networkOf(ip)}`;

export function routesFor<Who extends { familyId: string; household: string } | null>(
  app: FastifyInstance,
  check: (request: FastifyRequest) => Who,
  most = UPLOAD_LIMIT,
): RoutesFor<Who> {
  const takeRoomFor = (who: Who, request: FastifyRequest, { raw }: FastifyReply, bytes: number) => {
    if (raw.destroyed) return;
    const leave = takeRoom(householdOf(who, request), request.ip, bytes);
    raw.once('close', () => Promise.resolve(answers.get(request)).then(leave));
  };
  const add =
    (way: keyof typeof WAYS): AddRoute<Who> =>
    (path, answer) =>
      void app.route({
        ...WAYS[way],
        bodyLimit: Math.min(most, WAYS[way].bodyLimit),
        url: path,
        // Checked before the body is read: nothing is read from somebody who may not
        // use this route.
        onRequest: async (request, reply) => {
          takeRoomFor(check(request), request, reply, bytesOf(request));
        },
        handler: async (request, reply) => {
          const turn = othersHeard(householdOf(check(request), request));
          answers.set(request, turn);
          await turn;
          if (reply.raw.destroyed) return reply;
          const who = check(request);
          const params = request.params as Record<string, string>;
          const answering = (async () =>
            answer({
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
            }))();
          // Without the result, which would otherwise stay in memory for as long as
          // the request does.
          const ended = answering.then(
            () => {},
            () => {},
          );
          answers.set(request, ended);
          if (way === 'upload' && who) noteUpload(who.familyId, answering);
          const result = await answering;
          if (reply.sent) return reply;
          const text = JSON.stringify(result ?? {});
          // The answer takes room in memory as well, until it has arrived.
          takeRoomFor(who, request, reply, Buffer.byteLength(text));
          return reply.type('application/json').send(text);
        },
      });
  return { get: add('get'), post: add('post'), upload: add('upload'), delete: add('delete') };
}
