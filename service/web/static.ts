import { extname, relative, resolve } from 'node:path';

import fastifyStatic from '@fastify/static';
import { type FastifyInstance } from 'fastify';

import { statementPath } from '../statements/routes';

const PAGE = 'index.html';

function cacheOf(file: string): string {
  // Safari would keep a page that was left, with the library's file open, and no other could have it.
  if (file.startsWith(PAGE)) return 'no-store';
  const isNamedByContent = /^(_expo|assets)[\\/]/.test(file);
  return isNamedByContent ? 'public, max-age=31536000, immutable' : 'no-cache';
}

/** The browser build. An address without a file is a page of the app, which finds its way itself. */
export async function serveApp(app: FastifyInstance, webRoot: string): Promise<void> {
  const root = resolve(webRoot);
  await app.register(fastifyStatic, {
    root,
    preCompressed: true,
    cacheControl: false,
    setHeaders: (answer, file) => {
      answer.setHeader('Cache-Control', cacheOf(relative(root, file)));
      answer.setHeader('Vary', 'Accept-Encoding');
    },
  });
  app.get<{ Querystring: { rs?: unknown } }>('/', ({ query }, reply) =>
    typeof query.rs === 'string' ? reply.redirect(statementPath(query.rs)) : reply.sendFile(PAGE),
  );
  app.setNotFoundHandler(({ method, url }, reply) => {
    const isPage = /^(GET|HEAD)$/.test(method) && !extname(url.split('?')[0]);
    return isPage ? reply.sendFile(PAGE) : reply.code(404).type('text/plain').send('Not found');
  });
}
