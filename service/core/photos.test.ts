import { randomUUID } from 'node:crypto';

import sharp from 'sharp';

import { testService } from '../test-client';

let service: Awaited<ReturnType<typeof testService>>;

beforeEach(async () => void (service = await testService()));
afterEach(() => service.close());

test('the picture of a room is for the family that lives there, as long as the room is', async () => {
  const mum = await service.signIn('13800000001');
  const stranger = await service.signIn('13800000002');
  const place = { id: randomUUID(), name: '床头', kind: 'home', deleted: 0, client_rev: 0 };
  await mum.sync({ book_locations: [place] });
  const room = { width: 40, height: 30, channels: 3, background: '#a5784d' } as const;
  const picture = await sharp({ create: room }).jpeg().toBuffer();
  const upload = { image_base64: picture.toString('base64') };
  const { body } = await mum.post(`/locations/${place.id}/photo`, upload);

  const see = async (token?: string) =>
    (await service.call(body.photo_url, undefined, token, 'GET')).status;
  expect(await see(mum.token)).toBe(200);
  expect([await see(stranger.token), await see()]).toEqual([404, 401]);
  const { family } = (await mum.get('/me')).body;
  await stranger.scope('/family/join', { invite_code: family.invite_code });
  expect(await see(stranger.token)).toBe(404);

  await mum.sync({ book_locations: [{ ...place, deleted: 1, client_rev: 99 }] });
  expect(await see(mum.token)).toBe(404);
});
