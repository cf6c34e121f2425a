import { randomBytes } from 'node:crypto';
import { type AddressInfo } from 'node:net';

import fastify, { type FastifyInstance } from 'fastify';

import { meRoutes } from './account/me';
import { securityRoutes } from './account/security';
import { signInRoutes } from './account/sign-in';
import { boxRoutes } from './books/boxes';
import { BOOKS_SCHEMA, fillCatalogue } from './books/catalogue';
import { catalogueRoutes } from './books/catalogue-routes';
import { COVER_ENDINGS, COVER_JOBS_SCHEMA, coverRoutes } from './books/cover-jobs';
import { demoRoutes } from './books/demo';
import { IDENTIFY_ENDINGS } from './books/identify';
import { identifyRoutes } from './books/identify-routes';
import { importRoutes, IMPORTS_SCHEMA } from './books/imports';
import { PAGE_ENDINGS, PAGE_JOBS_SCHEMA, pageEvidenceRoutes } from './books/page-evidence';
import { REPORT_ENDINGS, reportRoutes, REPORTS_SCHEMA } from './books/reports';
import { searchRoutes } from './books/search-routes';
import { SET_PHOTO_ENDINGS, SET_PHOTOS_SCHEMA, setPhotoRoutes } from './books/set-photos';
import { shelfRoutes } from './books/shelf-routes';
import { callers } from './core/callers';
import { openDatabase } from './core/database';
import { endWhatIsDue, LATER_SCHEMA } from './core/later';
import { photoRoutes } from './core/photos';
import { missing, Refusal } from './core/refusal';
import { languageOf } from './core/routes';
import { type Service } from './core/service';
import { upgrade } from './core/upgrade';
import { childDeviceRoutes } from './family/child-devices';
import { familyRoutes } from './family/routes';
import { planRoutes } from './plans/routes';
import { addSampleFamily } from './sample/family';
import { SCHEMA } from './schema';
import { DECOR_SCHEMA, homeDecorRoutes } from './sync/home-decor';
import { PUSH_SCHEMA } from './sync/push';
import { syncRoutes } from './sync/routes';
import { ROWS_SCHEMA } from './sync/rows';
import { legalRoutes } from './web/legal';
import { serveApp } from './web/static';

export type ServiceOptions = {
  /** 0 takes any free port. */
  port?: number;
  /** This machine only, unless told otherwise. */
  host?: string;
  /** The SQLite file, or ":memory:". */
  data: string;
  /** Codes come back in the answer instead of being sent. */
  dev?: boolean;
  /** Begins with a family that has read together for months. */
  sample?: boolean;
  /** The folder of the browser build. */
  webRoot?: string;
  now?: () => number;
  random?: (size: number) => Uint8Array;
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

const SCHEMAS = [
  SCHEMA,
  BOOKS_SCHEMA,
  ROWS_SCHEMA,
  PUSH_SCHEMA,
  LATER_SCHEMA,
  DECOR_SCHEMA,
  COVER_JOBS_SCHEMA,
  PAGE_JOBS_SCHEMA,
  IMPORTS_SCHEMA,
  SET_PHOTOS_SCHEMA,
  REPORTS_SCHEMA,
];

/** How the service's slow work ends. */
const ENDINGS = {
  ...IDENTIFY_ENDINGS,
  ...COVER_ENDINGS,
  ...PAGE_ENDINGS,
  ...SET_PHOTO_ENDINGS,
  ...REPORT_ENDINGS,
};

/** Photos travel as text inside JSON. */
const BODY_LIMIT = 64 * 1024 * 1024;

export async function startService(options: ServiceOptions): Promise<RunningService> {
  const { port = 0, host = '127.0.0.1', data, dev = false, webRoot } = options;
  const db = openDatabase(data);
  upgrade(db, SCHEMAS.join(''));
  const service: Service = {
    db,
    dev,
    now: options.now ?? Date.now,
    random: options.random ?? randomBytes,
  };
  fillCatalogue(service);
  if (options.sample) await addSampleFamily(service);

  const app = fastify({ bodyLimit: BODY_LIMIT, forceCloseConnections: true });
  answerErrors(app);
  readEmptyBodies(app);
  await app.register(async (api) => addRoutes(api, service), { prefix: '/api' });
  if (webRoot) serveApp(app, webRoot);

  await app.listen({ port, host }).catch((error) => {
    db.close();
    throw error;
  });
  const address = app.server.address() as AddressInfo;
  const url = `http://${host === '0.0.0.0' ? '127.0.0.1' : host}:${address.port}`;
  return {
    url,
    api: `${url}/api`,
    service,
    inject: app.inject.bind(app),
    close: async () => {
      await app.close();
      db.close();
    },
  };
}

function addRoutes(api: FastifyInstance, service: Service): void {
  const to = callers(api, service);
  api.addHook('onRequest', async () => endWhatIsDue(service, ENDINGS));
  const parts = [
    signInRoutes,
    securityRoutes,
    meRoutes,
    familyRoutes,
    childDeviceRoutes,
    photoRoutes,
    syncRoutes,
    homeDecorRoutes,
    catalogueRoutes,
    boxRoutes,
    searchRoutes,
    shelfRoutes,
    identifyRoutes,
    coverRoutes,
    pageEvidenceRoutes,
    setPhotoRoutes,
    importRoutes,
    reportRoutes,
    planRoutes,
    demoRoutes,
    legalRoutes,
  ];
  for (const addPart of parts) addPart(to, service);
  // Else a missing address would answer with the app's own page.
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
    const status = error.statusCode ?? 500;
    if (status < 500) return reply.code(status).send({ detail: error.message });
    console.error(error);
    return reply.code(500).send({ detail: 'Something went wrong here', code: 'server_error' });
  });
}

/** The app names its bodies JSON even when there is none. */
function readEmptyBodies(app: FastifyInstance): void {
  app.addContentTypeParser('application/json', { parseAs: 'string' }, (_, body, done) => {
    if (!body) return done(null, undefined);
    try {
      done(null, JSON.parse(body as string));
    } catch {
      done(Object.assign(new Error('The body is not JSON'), { statusCode: 400 }));
    }
  });
}
