/*
 * Drives a running service with pictures that sharp draws on the spot, and checks which ones get
 * in, who may fetch them and when they go. Each test has its own service, so the same phone
 * numbers can sign up again. Later steps build on what earlier ones stored, so their order
 * matters.
 */
import { randomUUID } from 'node:crypto';

import sharp, { type Sharp } from 'sharp';

import { idOf } from '../catalogue/books';
import { testService } from '../test-client';
import { savePhoto } from './photos';

let service: Awaited<ReturnType<typeof testService>>;

beforeEach(async () => void (service = await testService()));
afterEach(() => service.close());

const draw = (width: number, height: number) =>
  sharp({ create: { width, height, channels: 3, background: '#a5784d' } });
const textOf = async (image: Sharp) => (await image.toBuffer()).toString('base64');
const picture = () => textOf(draw(40, 30).jpeg());

test('only photos come in, of a size that cameras have, and not too many at once', async () => {
  const mum = await service.signIn('13800000001');
  const drawing = btoa('<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"/>');
  // The drawing and the PNG fail at their first three bytes, which aren't `ffd8ff`. The JPEG
  // passes there, but 10,000 × 6000 is 60,000,000 pixels and MOST_PIXELS is 50,000,000, so sharp
  // rejects it.
  const others = [drawing, await textOf(draw(9, 9).png()), await textOf(draw(10_000, 6000).jpeg())];
  for (const image_base64 of others) {
    expect((await mum.post('/me/avatar', { image_base64 })).status).toBe(415);
  }
  // Good pictures, but one more than MOST_IMAGES.
  const photos_base64 = Array(21).fill(await picture());
  expect((await mum.post('/feedback', { body: 'Look', photos_base64 })).status).toBe(400);
});

test('a cover that was seen is not fetched again, a missing one is', async () => {
  const image = await draw(40, 30).jpeg().toBuffer();
  const cover = await savePhoto(service.service, 'covers', null, image);
  // The days for which a browser may keep the answer: 604,800 seconds are 7. Without a `max-age`
  // it's 0.
  const keptFor = async (path: string) => {
    const { headers } = await fetch(service.api + path);
    return Number(/max-age=(\d+)/.exec(headers.get('cache-control') ?? '')?.[1] ?? 0) / 86_400;
  };
  expect(await keptFor(cover)).toBe(365);
  // Thumbnails have no row of their own: the route looks up the `/covers` path and sends its
  // `thumb`.
  expect(await keptFor(cover.replace('/covers', '/thumbs'))).toBe(365);
  // The service's own drawn covers may look better in its next version.
  expect(await keptFor('/covers/ducks.webp')).toBe(7);
  expect(await keptFor('/covers/nowhere.jpg')).toBe(0);
});

test('the picture of a room is for the family that lives there, as long as the room is', async () => {
  const mum = await service.signIn('13800000001');
  const stranger = await service.signIn('13800000002');
  const place = { id: randomUUID(), name: '床头', kind: 'home', deleted: 0, client_rev: 0 };
  await mum.sync({ book_locations: [place] });
  const upload = { image_base64: await picture() };
  const { body: before } = await mum.post(`/locations/${place.id}/photo`, upload);
  const { body } = await mum.post(`/locations/${place.id}/photo`, upload);
  expect((await mum.get(before.photo_url)).status).toBe(404);

  const see = async (token?: string) =>
    (await service.call(body.photo_url, undefined, token, 'GET')).status;
  expect(await see(mum.token)).toBe(200);
  // A signed-in stranger gets the same 404 as for a photo that doesn't exist, and so can't tell
  // that there is one.
  expect([await see(stranger.token), await see()]).toEqual([404, 401]);
  const { family } = (await mum.get('/me')).body;
  await stranger.scope('/family/join', { invite_code: family.invite_code });
  // The route asks for an active member of the family, and the invite code alone hasn't made the
  // stranger one.
  expect(await see(stranger.token)).toBe(404);

  // A word may carry the address of a photo that belongs to a room. Deleting the word must leave
  // the room's picture alone.
  const word = { id: 'w', book_id: idOf('pip-puddle'), word: 'w', photo_url: body.photo_url };
  await mum.sync({ family_vocab: [{ ...word, deleted: 0 }] });
  await mum.sync({ family_vocab: [{ ...word, deleted: 1 }] });
  expect(await see(mum.token)).toBe(200);

  // `place` has no `photo_url`, so a renaming that doesn't mention the picture must not lose it.
  const change = (values: object) =>
    mum.sync({ book_locations: [{ ...place, client_rev: 1e15, ...values }] });
  await change({ name: '床边' });
  expect(await see(mum.token)).toBe(200);
  await change({ deleted: 1 });
  expect(await see(mum.token)).toBe(404);
  // On a thin connection, a photo may arrive minutes after its room was deleted.
  expect((await mum.post(`/locations/${place.id}/photo`, upload)).status).toBe(404);
});

test('the photo of a page stays for as long as one of its words does', async () => {
  const mum = await service.signIn('13800000001');
  const book_id = idOf('pip-puddle');
  const upload = { image_base64: await picture() };
  const { photo_url } = (await mum.post(`/books/${book_id}/vocab/page-photo`, upload)).body;
  const word = (id: string, deleted = 0) => ({ id, book_id, word: id, photo_url, deleted });
  const left = async (...family_vocab: object[]) => {
    await mum.sync({ family_vocab });
    return (await mum.get(photo_url)).status;
  };
  expect(await left(word('splash'), word('wobble'))).toBe(200);
  expect(await left(word('splash', 1))).toBe(200);
  // `wobble` was the last word to hold the photo, which had outlived `splash`.
  expect(await left(word('wobble', 1))).toBe(404);
});
