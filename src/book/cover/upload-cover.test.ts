/*
 * Uploads a photographed cover in the background against a test service and checks what was sent,
 * what the user was told and what stayed on the phone. Before each test a new service is signed in
 * to, and the book is shelved and synced. The tests steer the connection through
 * `service.between`, which sees each request and can let it through or make it fail.
 */
import { documents } from '@/platform/files';
import { ensureOnShelf } from '@/store/shelf';
import { strings } from '@/strings';
import { syncFresh, waitForSyncIdle } from '@/sync';

import { idOf } from '../../../service/catalogue/books';
import { passTimeUntil } from '../../../tests/support/clock';
import { coverPhoto, photoFile } from '../../../tests/support/photos';
import { serviceForTest, type TestService } from '../../../tests/support/service';
import { signIn } from '../../../tests/support/sign-in';
import { told } from '../../../tests/support/told';
import { type CornerQuad } from './crop-quad';
import { subscribeCoverUploads, uploadCoverInBackground } from './upload-cover';

const bookId = idOf('thunder');
const WHOLE: CornerQuad = [
  { x: 0, y: 0 },
  { x: 1, y: 0 },
  { x: 1, y: 1 },
  { x: 0, y: 1 },
];
/**
 * The listener is called at once, so this resolves immediately when nothing is running. Call it
 * after `upload()`, which has registered its run by the time it returns.
 */
const ended = () =>
  new Promise<void>((resolve) => {
    subscribeCoverUploads((ids) => ids.length === 0 && resolve());
  });

let service: TestService;
const upload = async () =>
  uploadCoverInBackground({
    bookId,
    title: 'Thunder',
    sourceUri: await photoFile(coverPhoto('thunder')),
    sourceWidth: 340,
    sourceHeight: 440,
    crop: { originX: 20, originY: 20, width: 300, height: 400, sourceQuad: WHOLE },
  });

beforeEach(async () => {
  service = await serviceForTest();
  await signIn(service);
  await ensureOnShelf(bookId);
  await syncFresh();
});
afterEach(() => service.close());

test.each([
  ['goes out', false, 1],
  ['stays with the family that took it', true, 0],
])('a photographed cover %s', async (_, leaves, sent) => {
  // Returns once the upload has started, not when it is over, so the next sign-in falls into the
  // middle of the work.
  await upload();
  // Somebody else signs in while the cover is being prepared.
  if (leaves) await signIn(service, '13800000002');
  await ended();
  await told();
  expect(service.heard.filter((one) => one.endsWith('/cover'))).toHaveLength(sent);
  expect((await documents.uri(`cover_edits/${bookId}.jpg`)) !== null).toBe(!leaves);
});

test.each([
  ['the answer', true, 'done'],
  ['the photo', false, 'fail'],
] as const)(
  'where %s was lost, the next sync tells whether the cover has arrived',
  async (_, arrives, outcome) => {
    let isAway = false;
    // With `arrives`, the service handles the cover before the error is thrown, so only the answer
    // is lost. From then on all requests fail until `isAway` is reset.
    service.between = async ({ path }, answer) => {
      if (path.endsWith('/cover')) {
        if (arrives) await answer();
        isAway = true;
      }
      if (isAway) throw new Error('connection reset');
      return answer();
    };
    await told();
    await upload();
    while (!isAway) await new Promise((resolve) => setTimeout(resolve, 5));
    await waitForSyncIdle();
    // Nothing is told while it is still open whether the cover arrived.
    expect(await told()).toEqual([]);
    isAway = false;
    await syncFresh();
    await ended();
    expect((await told()).map(([title]) => title)).toEqual([strings('zh').coverUpload[outcome]]);
  },
);

test('after a minute offline the user hears of it, once, and can send the cover again', async () => {
  await told();
  let isAway = false;
  service.between = async ({ path }, answer) => {
    isAway ||= path.endsWith('/cover');
    if (isAway) throw new Error('connection reset');
    return answer();
  };
  let uploading: string[] = [];
  const leave = subscribeCoverUploads((ids) => (uploading = ids));
  await passTimeUntil(() => true, service);
  const began = Date.now();
  await upload();
  await passTimeUntil(() => uploading.length === 0, service);
  // The upload waits at most 60 seconds for a sync; the rest is slack for the other steps.
  expect(Date.now() - began).toBeLessThan(90_000);
  jest.useRealTimers();
  leave();
  service.between = null;
  await syncFresh();
  // This isn't ignored as a repeat, because the failed run was dropped when it ended.
  await upload();
  await ended();
  const { fail, done } = strings('zh').coverUpload;
  expect((await told()).map(([title]) => title)).toEqual([fail, done]);
});
