/*
 * Checks what `shareFile` hands to browsers of differing abilities, and whether it reports
 * success. `browser` replaces the globals and records each share, so it has to run before
 * `shareFile`.
 */
import { shareFile } from './share.web';

const MESSAGE = 'How to join: https://wrenfold.example/?code=K7WXM2PQ';
const PICTURE = 'data:image/png;base64,AAAA';

/** A browser that shares what `takes` names. Returns what it has been given to share. */
function browser(takes: string, refusal = ''): string[] {
  const shared: string[] = [];
  const parts = (data: ShareData) =>
    [data.files && 'picture', data.text && 'message'].filter(Boolean).join(' + ');
  Object.assign(globalThis, {
    File: class {},
    fetch: async () => ({ blob: async () => null }),
    navigator: {
      userAgent: '',
      // Only an exact combination counts: with "picture, message", both together are refused,
      // though each alone is accepted.
      canShare: (data: ShareData) => takes.split(', ').includes(parts(data)),
      async share(data: ShareData) {
        // Refuses only at the share itself, after `canShare` has agreed. An `AbortError` still
        // counts as done, a `NotAllowedError` doesn't.
        if (refusal) throw Object.assign(new Error(), { name: refusal });
        shared.push(parts(data));
      },
    },
  });
  return shared;
}

test.each([
  ['everything', 'picture + message, picture, message', '', ['picture + message'], true],
  ['no text beside a file', 'picture, message', '', ['message'], true],
  ['texts alone', 'message', '', ['message'], true],
  ['nothing', '', '', [], false],
  ['nothing so long after the tap', 'picture + message', 'NotAllowedError', [], false],
  ['what the user then keeps', 'picture + message', 'AbortError', [], true],
])('an invitation leaves a browser that shares %s', async (_, takes, refusal, sent, done) => {
  const shared = browser(takes, refusal);
  expect(await shareFile(PICTURE, 'image/png', { message: MESSAGE })).toBe(done);
  expect(shared).toEqual(sent);
});
