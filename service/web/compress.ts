import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';

import { type FastifyInstance } from 'fastify';

import { fairTurns } from '../core/fair-turns';
import { networkOf } from '../core/network-of';

const TEXTS = /^(text\/|application\/json)/;
/** Smaller answers fit into one packet anyway. */
const LEAST_BYTES = 1400;

const PARAMS = { [constants.BROTLI_PARAM_QUALITY]: 5 };
/** In one piece: each further one would wait until the service has time for it. */
const PACKERS = {
  br: (body: Buffer) => promisify(brotliCompress)(body, { chunkSize: body.length, params: PARAMS }),
  gzip: (body: Buffer) => promisify(gzip)(body, { chunkSize: body.length }),
};

/** Each takes megabytes of memory meanwhile, and anybody may ask for a thousand. */
const oneByOne = fairTurns();

/** Sends what can be made smaller the way that the asking side understands best. */
export function compressAnswers(app: FastifyInstance): void {
  app.addHook('onSend', async ({ headers, ip }, reply, payload) => {
    const accepted = String(headers['accept-encoding'] ?? '');
    const way = (['br', 'gzip'] as const).find((name) => accepted.includes(name));
    const body = typeof payload === 'string' ? Buffer.from(payload) : payload;
    const isText = TEXTS.test(String(reply.getHeader('content-type')));
    if (!way || !isText || !Buffer.isBuffer(body) || body.length < LEAST_BYTES) return payload;
    reply.header('Content-Encoding', way).header('Vary', 'Accept-Encoding');
    reply.removeHeader('Content-Length');
    // Visitors who left while they waited would fill the memory faster than answers are compressed.
    return oneByOne(networkOf(ip), async () => (reply.raw.destroyed ? body : PACKERS[way](body)));
  });
}
