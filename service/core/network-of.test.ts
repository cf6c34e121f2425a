/*
 * Finds out through wrong pairing codes which addresses count as one network. Ten guesses from the
 * first address use up its limit; the eleventh comes from the second address and is one too many
 * only if both share a count.
 */
import { testService } from '../test-client';

let service: Awaited<ReturnType<typeof testService>>;
beforeAll(async () => void (service = await testService()));
afterAll(() => service.close());

const SAME = 'code_too_many_attempts';
const OTHER = 'code_wrong';

test.each([
  ['203.0.113.1', '203.0.113.1', SAME],
  ['203.0.113.1', '203.0.113.2', OTHER],
  ['2001:db8:1:2::1', '2001:0DB8:1:2:ffff:1:2:3', SAME],
  ['2001:db8::1', '2001:db8:0:0:1::', SAME],
  ['2001:db8:1:2::1', '2001:db8:1:3::1', OTHER],
  ['fe80::1%eth0', 'fe80::2', SAME],
  ['203.0.113.1:4711', '203.0.113.1:4712', SAME],
  ['203.0.113.1:4711', '203.0.113.2:4711', OTHER],
  ['[2001:db8:1:2::1]:443', '2001:db8:1:2::2', SAME],
  ['::ffff:203.0.113.1', '203.0.113.1', SAME],
  ['::ffff:203.0.113.1', '0:0:0:0:0:FFFF:cb00:7101', SAME],
  ['::ffff:203.0.113.1', '::ffff:203.0.113.2', OTHER],
])('after ten wrong codes from %s, one from %s: %s', async (first, second, code) => {
  // The rows share one service and several begin with the same address, so the clock moves on ten
  // minutes to let earlier counts run out.
  service.clock.now += 600_000;
  const guess = async (address: string) => {
    const answer = await service.inject({
      method: 'POST',
      url: '/api/auth/child-pair',
      headers: { 'x-forwarded-for': address },
      payload: { code: '000000' },
    });
    return answer.json().code;
  };
  for (let n = 0; n < 10; n++) expect(await guess(first)).toBe(OTHER);
  expect(await guess(second)).toBe(code);
});
