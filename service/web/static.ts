import { extname, join, relative, resolve } from 'node:path';

import fastifyStatic, { type FastifyStaticOptions } from '@fastify/static';
import { type FastifyInstance } from 'fastify';

import { statementPath } from '../statements/routes';

const PAGE = 'index.html';

function cacheOf(file: string): string {
  // Without this, Safari keeps a page in memory after the user has left it. That page still has the
  // database open, and no other page can open it.
  if (file.startsWith(PAGE)) return 'no-store';
  const isNamedByContent = /^(_expo|assets)[\\/]/.test(file);
  return isNamedByContent ? 'public, max-age=31536000, immutable' : 'no-cache';
}

/**
 * Serves the browser build. An address without a file belongs to a page of the app. It gets the
 * first page, and the app opens the right one by itself.
 */
export async function serveApp(app: FastifyInstance, webRoot: string): Promise<void> {
  const root = resolve(webRoot);
  const options: FastifyStaticOptions = {
    root,
    preCompressed: true,
    cacheControl: false,
    setHeaders: (reply, file) => void reply.header('Cache-Control', cacheOf(relative(root, file))),
  };
  await app.register(fastifyStatic, options);
  // Of the files whose names begin with a dot, only these are for others: phones look here whether
  // the app may open this site's links.
  const known = { root: join(root, '.well-known'), prefix: '/.well-known/', decorateReply: false };
  await app.register(fastifyStatic, { ...options, ...known });
  app.get<{ Querystring: { rs?: unknown } }>('/', ({ query }, reply) =>
    typeof query.rs === 'string' ? reply.redirect(statementPath(query.rs)) : reply.sendFile(PAGE),
  );
  app.setNotFoundHandler(({ method, url }, reply) => {
    const isPage = /^(GET|HEAD)$/.test(method) && !extname(url.split('?')[0]);
    return isPage ? reply.sendFile(PAGE) : reply.code(404).type('text/plain').send('Not found');
  });
}
