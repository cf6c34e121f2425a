import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import { type AddressInfo } from 'node:net';

import sharp from 'sharp';

type Json = Record<string, unknown>;

/** The service asks for this book along with others, to see whether an answer can be trusted. */
const ALWAYS = { 'ISBN:9780140328721': { title: 'Fantastic Mr. Fox' } };
/**
 * The numbers of five special covers: one has moved, one has moved to another host, one is no
 * picture, one is answered with an error, and one is never answered.
 */
const [MOVED, ABROAD, NONE, LOST, SILENT] = [2, 3, 4, 5, 6];

/**
 * Stands in for Open Library, and knows the books that a test puts into `books`. If a request names a
 * "broken" one, the whole answer is empty; with a "lost" one, it is an error. A text in `say` is the
 * answer to everything; with null, no request is ever answered.
 */
export async function testLibrary(books: Json = {}) {
  const picture = await sharp({
    create: { width: 300, height: 400, channels: 3, background: '#2a7' },
  })
    .jpeg()
    .toBuffer();
  const library = {
    url: '',
    books,
    docs: [] as Json[],
    say: undefined as string | null | undefined,
    /** Every request, with the moment in which it came. */
    heard: [] as { path: string; at: number; agent?: string }[],
    /** The most requests that were ever open at the same time. */
    most: 0,
    close: () => new Promise((done) => (server.closeAllConnections(), server.close(done))),
  };

  let port = 0;
  const answer = ({ url = '' }: IncomingMessage, response: ServerResponse) => {
    const { pathname, searchParams } = new URL(url, library.url);
    if (library.say === null) return;
    if (library.say !== undefined) return void response.end(library.say);
    const [, id] = /^\/b\/id\/(\d+)-L\.jpg$/.exec(pathname) ?? [];
    const moved: Record<string, string> = {
      [MOVED]: '/b/id/1-L.jpg',
      [ABROAD]: `http://localhost:${port}/b/id/1-L.jpg`,
    };
    const Location = id && moved[id];
    if (Location) return void response.writeHead(302, { Location }).end();
    if (Number(id) === SILENT) return;
    if (Number(id) === LOST) return void response.writeHead(503).end();
    if (id) return void response.end(Number(id) === NONE ? '<svg/>' : picture);
    const tooShort = (searchParams.get('q') ?? '---').length < 3;
    if (tooShort) return void response.writeHead(422).end();
    const keys = searchParams.get('bibkeys')?.split(',') ?? [];
    const books: Json = { ...ALWAYS, ...library.books };
    const known = keys.filter((key) => key in books).map((key) => [key, books[key]]);
    if (known.some(([, book]) => book === 'lost')) return void response.writeHead(503).end();
    const isBroken = known.some(([, book]) => book === 'broken');
    const told = isBroken ? {} : Object.fromEntries(known);
    const found = pathname === '/search.json' ? { docs: library.docs } : told;
    response.end(JSON.stringify(found));
  };
  let open = 0;
  const server = createServer((request, response) => {
    const { url: path = '', headers } = request;
    library.heard.push({ path, at: Date.now(), agent: headers['user-agent'] });
    library.most = Math.max(library.most, (open += 1));
    response.on('close', () => (open -= 1));
    setTimeout(() => answer(request, response), 20);
  });
  await new Promise<void>((done) => server.listen(0, '127.0.0.1', done));
  port = (server.address() as AddressInfo).port;
  library.url = `http://127.0.0.1:${port}`;
  return library;
}
