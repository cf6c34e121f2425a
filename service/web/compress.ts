import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';

import { type FastifyInstance } from 'fastify';

import { fairTurns } from '../core/fair-turns';
import { networkOf } from '../core/network-of';

const TEXTS = /^(text\/|application\/json)/;
/** Smaller answers fit into one packet anyway. */
const LEAST_BYTES = 1400;

const PARAMS = { [constants.BROTLI_PARAM_QUALITY]: 5 };
/** The result is one piece. Each further one would wait until the service has time for it. */
const PACKERS = {
  br: (body: Buffer) => promisify(brotliCompress)(body, { chunkSize: body.length, params: PARAMS }),
  gzip: (body: Buffer) => promisify(gzip)(body, { chunkSize: body.length }),
};

/**
 * Answers are compressed one at a time: each takes megabytes of memory meanwhile, and anybody may
 * ask for a thousand at once.
 */
const oneByOne = fairTurns();

/** Compresses texts in the best way that the browser or phone understands. */
export function compressAnswers(app: FastifyInstance): void {
  app.addHook('onSend', async ({ headers, ip }, reply, payload) => {
    const accepted = String(headers['accept-encoding'] ?? '');
    const way = (['br', 'gzip'] as const).find((name) => accepted.includes(name));
    const body = typeof payload === 'string' ? Buffer.from(payload) : payload;
    const isText = TEXTS.test(String(reply.getHeader('content-type')));
    if (!way || !isText || !Buffer.isBuffer(body) || body.length < LEAST_BYTES) return payload;
    reply.header('Content-Encoding', way).header('Vary', 'Accept-Encoding');
    reply.removeHeader('Content-Length');
    // If the visitor has left meanwhile, the answer isn't compressed. Otherwise such answers might
    // come faster than they are compressed, and fill the memory.
    return oneByOne(networkOf(ip), async () => (reply.raw.destroyed ? body : PACKERS[way](body)));
  });
}
