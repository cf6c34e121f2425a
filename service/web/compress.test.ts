/*
 * Puts the compression hook on small Fastify apps and checks what reaches a visitor: the encoding
 * and size, the turn each network gets, and what happens once a visitor is gone. The first test
 * needs a real connection, because it reads the length header of the sent answer, while the others
 * inject their requests.
 */
import fastify from 'fastify';

import { compressAnswers } from './compress';

/**
 * Nine characters of three bytes each, 300 times, make 8100 bytes: well over the 1400 from which
 * answers are compressed, and repetitive enough to shrink below 200.
 */
const TEXT = '一只小狐狸在读书。'.repeat(300);

test.each([
  ['a browser', 'gzip, deflate, br', 'text/html; charset=utf-8', 'br'],
  ['a phone', 'gzip', 'application/json', 'gzip'],
  ['somebody who understands neither', 'identity', 'application/json', null],
  ['a browser that asks for a picture', 'br', 'image/webp', null],
])('%s gets the same text in as little as possible', async (_, accepts, type, encoding) => {
  const app = fastify({ forceCloseConnections: true });
  compressAnswers(app);
  app.get('/', (_request, reply) => reply.type(type).send(Buffer.from(TEXT)));
  const url = await app.listen({ port: 0 });
  try {
    const answer = await fetch(url, { headers: { 'accept-encoding': accepts } });
    expect(answer.headers.get('content-encoding')).toBe(encoding);
    const sent = Number(answer.headers.get('content-length'));
    expect(sent < 200).toBe(encoding !== null);
    expect(await answer.text()).toBe(TEXT);
  } finally {
    await app.close();
  }
});

test('who asks for much at once waits for it alone', async () => {
  const app = fastify();
  compressAnswers(app);
  app.get('/', (_request, reply) => reply.type('text/plain').send(TEXT.repeat(100)));
  const served: string[] = [];
  const ask = async (remoteAddress: string) => {
    await app.inject({ url: '/', remoteAddress, headers: { 'accept-encoding': 'br' } });
    served.push(remoteAddress);
  };
  // The single visitor asks last, so in a plain queue it would be served at index 50, not below 5.
  const [many, one] = ['203.0.113.1', '203.0.113.2'];
  await Promise.all([...Array.from({ length: 50 }, () => many), one].map(ask));
  expect(served.indexOf(one)).toBeLessThan(5);
});

test('for somebody who leaves while waiting in line, nothing is compressed', async () => {
  const app = fastify();
  compressAnswers(app);
  // Hooks run in the order they were added, so this one sees what compression has passed on.
  const passedOn = new Promise((resolve) =>
    app.addHook('onSend', async (_request, _reply, payload) => resolve(String(payload))),
  );
  app.get('/', (_request, reply) => {
    reply.type('text/plain').send(TEXT);
    reply.raw.destroy();
  });
  await app.inject({ url: '/', headers: { 'accept-encoding': 'br' } }).catch(() => {});
  expect(await passedOn).toBe(TEXT);
});
