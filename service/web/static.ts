import { readFile } from 'node:fs/promises';
import { extname, join, normalize, sep } from 'node:path';

import { type FastifyInstance } from 'fastify';

import { statementPath } from '../statements/routes';

const TYPES: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json',
  '.map': 'application/json',
  '.wasm': 'application/wasm',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
  '.svg': 'image/svg+xml',
  '.ico': 'image/x-icon',
  '.ttf': 'font/ttf',
  '.woff2': 'font/woff2',
  '.wav': 'audio/wav',
  '.mp3': 'audio/mpeg',
};

const typeOf = (path: string) => TYPES[extname(path)] ?? 'application/octet-stream';

/** The file below `root`, or nothing; a path can't leave the folder. */
async function readBelow(root: string, path: string): Promise<Buffer | null> {
  const file = normalize(join(root, path));
  if (!file.startsWith(normalize(root) + sep) || path.includes('\0')) return null;
  return readFile(file).catch(() => null);
}

type Asked = { Params: { '*': string }; Querystring: { rs?: unknown } };

/** The browser build. An address without a file is a page of the app, which finds its way itself. */
export function serveApp(app: FastifyInstance, root: string): void {
  app.get<Asked>('/*', async ({ params, query }, reply) => {
    const path = `/${params['*']}`;
    if (path === '/' && typeof query.rs === 'string')
      return reply.redirect(statementPath(query.rs));
    const file = path === '/' ? null : await readBelow(root, path);
    if (file) {
      const named = path.startsWith('/_expo/') || path.startsWith('/assets/');
      reply.header('Cache-Control', named ? 'public, max-age=31536000, immutable' : 'no-cache');
      return reply.type(typeOf(path)).send(file);
    }
    const page = extname(path) ? null : await readBelow(root, 'index.html');
    if (!page) return reply.code(404).type('text/plain').send('Not found');
    return reply.header('Cache-Control', 'no-cache').type(TYPES['.html']).send(page);
  });
}
