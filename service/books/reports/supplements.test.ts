/*
 * Checks, through HTTP calls on a fresh test service, that content notes are added to an
 * evaluation without them and that votes against the set hint survive corrections. Every test
 * starts with one parent signed in, and time moves only where a test advances the service's clock.
 */
import { insertBook } from '../catalogue';
import { idOf } from '../../catalogue/books';
import { type Person, testService } from '../../test-client';

let service: Awaited<ReturnType<typeof testService>>;
let mum: Person;
beforeEach(async () => {
  service = await testService();
  mum = await service.signIn('13800000001');
});
afterEach(() => service.close());

const insightOf = async (key: string) =>
  (await mum.get(`/books/${idOf(key)}/preview`)).body.book.insight;

test('an older evaluation gets its notes on the content, once', async () => {
  const ask = async () => (await mum.post(`/books/${idOf('dock-dragon')}/supplement`)).body;
  expect((await insightOf('dock-dragon')).content_notes).toBeNull();
  expect(await ask()).toEqual({ queued: true });
  // A minute is more than the 20 seconds for which the job is queued, so the next look at the book
  // finds it done.
  service.clock.now += 60_000;
  expect(await insightOf('dock-dragon')).toMatchObject({
    summary: expect.any(String),
    content_notes: [{ tag: 'scary' }],
  });
  expect(await ask()).toEqual({ queued: false, reason: 'already' });
});

test('three families hide the hint that a book may be a set, whoever corrects the book', async () => {
  const real = { title: 'Owls', meta_source: 'openlibrary' };
  const book = `/books/${insertBook(service.service, real).id}`;
  const people = [mum, await service.signIn('13800000002'), await service.signIn('13800000003')];
  for (const one of people) await one.post(`${book}/not-a-set`);
  await mum.post(`${book}/not-a-set`);
  const stranger = await service.signIn('13800000004');
  // One who voted and one who didn't both correct the title. The votes must still be found under
  // the shared id afterwards.
  for (const one of [mum, stranger]) {
    await one.post(`${book}/proposals`, { values: { title: 'Our owls' } });
  }
  expect((await stranger.get(`${book}/set-hint`)).body).toEqual({ suppressed: true, voted: false });
  expect((await mum.get(`${book}/set-hint`)).body).toEqual({ suppressed: true, voted: true });
});
