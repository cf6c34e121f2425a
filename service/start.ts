import { randomBytes } from 'node:crypto';
import { type AddressInfo, type Socket } from 'node:net';
import { dirname, join } from 'node:path';

import fastify, { type FastifyInstance } from 'fastify';

import { countEmptyDays } from './account/closed-accounts';
import { cleanAddresses } from './account/sign-in';
import { fillCatalogue } from './books/fill-catalogue';
import { evaluateBooks } from './books/evaluation/evaluate-books';
import { forgetFailures, judgeVolumes } from './books/evaluation/evaluation';
import { askForNameless } from './books/outside/outside-books';
import { keyTitles } from './books/same-title';
import { lengthenIsbns } from './books/identify/short-isbns';
import { callers } from './core/callers';
import { endWhatIsDue } from './core/later';
import { languageModel } from './core/model';
import { missing, Refusal } from './core/refusal';
import { languageOf, STRANGERS_LIMIT } from './core/routes';
import { leaveGap } from './core/rows';
import { type Service } from './core/service';
import { upgrade } from './core/upgrade';
import { holdPort, lookAtData, openData } from './may-start';
import { ENDINGS, PARTS, SCHEMA } from './parts';
import { addSampleFamily } from './sample/family';
import { type Lang } from './sample/texts';
import { compressAnswers } from './web/compress';
import { serveApp } from './web/static';

export type ServiceOptions = {
  /** 0 takes any free port. */
  port?: number;
  /** The address to listen on. By default, only this machine can reach the service. */
  host?: string;
  /** The SQLite file, or ":memory:". */
  data: string;
  /**
   * For trying the app out: the app gets codes, such as for signing in, in the service's answer, and
   * invented books are offered.
   */
  dev?: boolean;
  /** Lets strangers sign up even when a family already uses the service. */
  signUpOpen?: boolean;
  /** Sends codes and tables by e-mail. */
  mail?: Service['mail'];
  /** Adds a sample family, which has read together for months. */
  sample?: boolean;
  /** The language of the sample family; Chinese by default. */
  sampleLang?: Lang;
  /** The folder of the browser build. */
  webRoot?: string;
  /** The address of Open Library or a mirror; nothing goes out without it. */
  openLibrary?: string;
  /** The address of a language model; nothing goes out without it. */
  model?: string;
  /** Milliseconds between two requests to Open Library, and between two checks for due work. */
  pause?: number;
  now?: () => number;
  random?: (size: number) => Uint8Array;
  pageSize?: number;
};

export type RunningService = {
  /** Where the app is. */
  url: string;
  /** Where the app's requests go. */
  api: string;
  service: Service;
  /** Answers a request without a network, for tests that lose and repeat answers. */
  inject: FastifyInstance['inject'];
  close: () => Promise<void>;
};

/**
 * How many rows, and how many books, go into one answer to a sync: enough for the first download of a
 * family that reads a lot.
 */
const PAGE_SIZE = 2000;
/**
 * The app gives a slow upload ten minutes. Requests that take longer are ended, because what has
 * arrived of them stays in memory.
 */
const LONGEST_REQUEST_MS = 11 * 60_000;
const PAUSE_MS = 1000;

const HERE = '127.0.0.1';

/** Throws if `startService` couldn't use the port or the data file. Leaves both as they are. */
export async function mayStart({ port = 0, host = HERE, data, dev = false }: ServiceOptions) {
  const letPortGo = await holdPort(port, host);
  await letPortGo();
  lookAtData(data, dev);
}

export async function startService(options: ServiceOptions): Promise<RunningService> {
  const { port = 0, host = HERE, data, dev = false, webRoot, openLibrary } = options;
  const { pause = PAUSE_MS } = options;
  const closing = new AbortController();
  const letPortGo = await holdPort(port, host);
  const db = openData(data, dev);
  upgrade(db, SCHEMA);
  const service: Service = {
    db,
    dev,
    signUpOpen: dev || options.signUpOpen === true,
    mail: options.mail ?? null,
    outbox: data === ':memory:' ? null : join(dirname(data), 'outbox'),
    now: options.now ?? Date.now,
    random: options.random ?? randomBytes,
    pageSize: options.pageSize ?? PAGE_SIZE,
    openLibrary: openLibrary
      ? {
          url: openLibrary.replace(/\/$/, ''),
          pause,
          closing: closing.signal,
        }
      : null,
    model: options.model ? languageModel(options.model, closing.signal) : null,
    pause,
    closing: closing.signal,
  };
  leaveGap(service);
  keyTitles(service);
  fillCatalogue(service);
  lengthenIsbns(service);
  forgetFailures(service);
  judgeVolumes(service);
  cleanAddresses(service);
  countEmptyDays(service);
  if (options.sample) await addSampleFamily(service, options.sampleLang);

  const app = fastify({
    forceCloseConnections: true,
    requestTimeout: LONGEST_REQUEST_MS,
    bodyLimit: STRANGERS_LIMIT,
    // If a proxy on this machine says where a request comes from, that is believed. Otherwise all
    // requests would seem to come from the proxy itself, and one stranger who guesses passwords
    // would lock out everybody.
    trustProxy: 'loopback',
    // Links that were put together by hand often begin with two slashes.
    rewriteUrl: ({ url = '/' }) => url.replace(/^\/+/, '/'),
  });
  answerErrors(app);
  endFloods(app);
  // Another website could show the app in an invisible frame, and lead people to tap things there.
  const guards = { 'X-Content-Type-Options': 'nosniff', 'X-Frame-Options': 'SAMEORIGIN' };
  app.addHook('onRequest', async (_, reply) => void reply.headers(guards));
  compressAnswers(app);
  readBodies(app);
  await app.register(async (api) => addRoutes(api, service), { prefix: '/api' });
  if (webRoot) await serveApp(app, webRoot);

  await letPortGo();
  await app.listen({ port, host });
  askForNameless(service);
  // Each request completes the work that is due. This timer does so, too, since there may be no
  // requests for a long time. It also evaluates books.
  const goOn = async () => {
    endWhatIsDue(service, ENDINGS);
    await evaluateBooks(service);
  };
  const moments = setInterval(() => void goOn().catch(console.error), pause).unref();
  const address = app.server.address() as AddressInfo;
  const url = `http://${host === '0.0.0.0' ? '127.0.0.1' : host}:${address.port}`;
  return {
    url,
    api: `${url}/api`,
    service,
    inject: app.inject.bind(app),
    close: async () => {
      closing.abort();
      clearInterval(moments);
      await app.close();
      db.close();
    },
  };
}

function addRoutes(api: FastifyInstance, service: Service): void {
  const to = callers(api, service);
  api.addHook('onRequest', async (_, reply) => {
    // Otherwise a proxy that caches answers would give one family's to everybody. Only pictures may
    // be kept: their routes replace this header.
    reply.header('Cache-Control', 'no-store');
    endWhatIsDue(service, ENDINGS);
  });
  for (const { routes } of PARTS) routes?.(to, service);
  // Without this, an unknown address under /api would be answered with the app's first page.
  api.all('/*', () => {
    throw missing('not_found');
  });
}

function answerErrors(app: FastifyInstance): void {
  app.setErrorHandler((error: Error & { statusCode?: number }, request, reply) => {
    if (error instanceof Refusal) {
      if (error.reason) reply.header('X-Auth-Reason', error.reason);
      const { code, params } = error;
      return reply
        .code(error.status)
        .send({ detail: error.textIn(languageOf(request)), code, params });
    }
    const { statusCode: status = 500, message: detail } = error;
    if (status < 500) return reply.code(status).send({ detail, code: 'invalid_request' });
    console.error(`${request.method} ${request.routeOptions.url}`, error);
    return reply.code(500).send({ detail: 'Something went wrong here', code: 'server_error' });
  });
}

/** Browsers and proxies use a connection for one request at a time, other programs for a few. */
const MOST_OPEN = 10;

/**
 * Closes a connection that sends more and more requests without waiting for the answers. Node.js
 * would prepare all these answers, even if their visitor has left, and they would fill the memory.
 */
function endFloods(app: FastifyInstance): void {
  const open = new WeakMap<Socket, number>();
  app.addHook('onRequest', ({ raw: { socket } }, { raw: answer }, done) => {
    const requests = (open.get(socket) ?? 0) + 1;
    open.set(socket, requests);
    answer.once('close', () => open.set(socket, open.get(socket)! - 1));
    if (requests <= MOST_OPEN) done();
    else socket.destroy();
  });
}

/**
 * Nothing that the app sends is nested this deep. Functions that call themselves for each level,
 * such as `JSON.stringify`, would fail on a body with thousands of levels.
 */
const DEEPEST = 50;

const isDeeper = (value: unknown, levels: number): boolean =>
  typeof value === 'object' &&
  value !== null &&
  (levels === 0 || Object.values(value).some((inner) => isDeeper(inner, levels - 1)));

/**
 * The most values that a body may contain. Once parsed, each of them takes many times the memory of
 * its text. The app's large bodies are large because of their pictures, and contain few values.
 */
const MOST_PARTS = 200_000;

function hasTooManyParts(body: string): boolean {
  let parts = 0;
  for (const sign of ',[{') {
    for (let at = body.indexOf(sign); at >= 0; at = body.indexOf(sign, at + 1)) {
      parts += 1;
      if (parts > MOST_PARTS) return true;
    }
  }
  return false;
}

/** The app announces JSON even when it sends no body. Fastify by itself would refuse that. */
function readBodies(app: FastifyInstance): void {
  app.addContentTypeParser('application/json', { parseAs: 'string' }, (_, sent, done) => {
    const body = sent as string;
    const refuse = (why: string) => done(Object.assign(new Error(why), { statusCode: 400 }));
    if (!body) return done(null, undefined);
    if (hasTooManyParts(body)) return refuse('The body has too many parts');
    try {
      const value: unknown = JSON.parse(body);
      if (isDeeper(value, DEEPEST)) refuse('The body is nested too deep');
      else done(null, value);
    } catch {
      refuse('The body is not JSON');
    }
  });
}
