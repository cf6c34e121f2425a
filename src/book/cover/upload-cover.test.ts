import { documents } from '@/platform/files';
import { ensureOnShelf } from '@/store/shelf';
import { syncFresh } from '@/sync';

import { idOf } from '../../../service/catalogue/books';
import { coverPhoto, photoFile } from '../../../tests/support/photos';
import { serviceForTest } from '../../../tests/support/service';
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
const ended = () =>
  new Promise<void>((resolve) => {
    subscribeCoverUploads((ids) => ids.length === 0 && resolve());
  });

test.each([
  ['goes out', false, 1],
  ['stays with the family that took it', true, 0],
])('a photographed cover %s', async (_, leaves, sent) => {
  const service = await serviceForTest();
  await signIn(service);
  await ensureOnShelf(bookId);
  await syncFresh();
  const sourceUri = await photoFile(coverPhoto('thunder'));
  uploadCoverInBackground({
    bookId,
    title: 'Thunder',
    sourceUri,
    sourceWidth: 340,
    sourceHeight: 440,
    crop: { originX: 20, originY: 20, width: 300, height: 400, sourceQuad: WHOLE },
  });
  // Somebody else signs in while it is prepared.
  if (leaves) await signIn(service, '13800000002');
  await ended();
  await told();
  expect(service.heard.filter((one) => one.endsWith('/cover'))).toHaveLength(sent);
  expect((await documents.uri(`cover_edits/${bookId}.jpg`)) !== null).toBe(!leaves);
  await service.close();
});
