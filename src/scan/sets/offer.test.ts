/*
 * Tests when the rest of a set is offered while a shelf is stocked, and what ends the offer. Each
 * test scans books of a set into a new visit and looks at `offer` and `scanned` in its state.
 * Further books arrive by confirming a choice, through a preview of the set's page, or from the
 * service, and all of these must count as held.
 */
import { addToShelf } from '@/api/scanning';
import { setBody } from '@/shelf/asks/set-ask';
import { setCatalog } from '@/shelf/asks/set-refs';
import { isOnShelf } from '@/store/shelf';
import { syncFresh } from '@/sync';

import { ENTRIES, idOf, isbnOf } from '../../../service/catalogue/books';
import { scanningFamily, type ScanVisit } from '../../../tests/support/scan-visit';
import { answerOf } from '../../../tests/support/service';
import { beginPreview, confirmSetPick, endPreview, markOfferAlone } from './offer';

// Jest lifts this call above the imports, so the factory loads its replacement itself and uses
// nothing from the file.
jest.mock('expo-router', () => jest.requireActual('../../../tests/support/router'));

const isbn = (key: string) => isbnOf(ENTRIES.find((entry) => entry.key === key)!)!;
/**
 * The tests take volumes by position, so none may be left out or moved without changing the
 * expected counts.
 */
const volumes = ['hat', 'bowl', 'round', 'wheels', 'socks', 'bath'].map((name) => `flap-${name}`);
const set = idOf('flaps');

const family = scanningFamily();
let open: ScanVisit;
// A new visit for each test, as an offer made earlier in a visit affects what is offered later.
beforeEach(async () => {
  open = await family.open({ mode: 'inventory' });
});

/** The offer comes after the scan, from the service. */
async function offerAfter(key: string) {
  // Scans, lets the service come to rest and then gives the app a moment to put the offer into the
  // state. Null means that none has come by then.
  await open.scan(isbn(key));
  await family.service.idle();
  await new Promise((resolve) => setTimeout(resolve, 30));
  return open.visit.get().offer;
}

test('a small set is offered with its second book, once, and all of it can be shelved', async () => {
  expect(await offerAfter(volumes[0]!)).toBeNull();
  const offer = await offerAfter(volumes[1]!);
  // Two of six are held after the second scan; one volume alone gave no offer.
  expect(offer).toMatchObject({ alone: false, rows: [{ setId: set, total: 6, held: 2 }] });

  const { visit } = open;
  const { volumeId, place } = offer!;
  const target = { setId: set, title: 'Flaps', volumeId, multi: false, place };
  // The four volumes that are left join the two scanned ones, which gives the 6 below.
  await confirmSetPick(visit, target, volumes.slice(2).map(idOf), true);
  expect(visit.get()).toMatchObject({ scanned: 6, last: { title: 'Flaps' } });
  expect(await Promise.all(volumes.map((key) => isOnShelf(idOf(key))))).not.toContain(false);
  // With the offer put away, the scan of another volume must not bring it back.
  visit.put({ offer: null });
  expect(await offerAfter(volumes[2]!)).toBeNull();
});

test('what is shelved on the set’s page counts, and a single volume may stay alone', async () => {
  await offerAfter(volumes[0]!);
  await offerAfter(volumes[1]!);
  const { visit } = open;
  // A preview in which nothing is added leaves the offer as it was.
  await beginPreview(visit, set);
  await endPreview(visit);
  expect(visit.get().offer).not.toBeNull();
  await beginPreview(visit, set);
  // Two scans before the preview, this one within it and one more counted by `endPreview` make 4.
  await open.scan(isbn(volumes[2]!));
  await endPreview(visit);
  expect(visit.get()).toMatchObject({ offer: null, scanned: 4 });

  const volumeId = idOf(volumes[0]!);
  // An offer made by hand, already marked as alone and with no sets left, to see that confirming
  // this clears it.
  visit.put({ offer: { rows: [], volumeId, volumeTitle: '', alone: true, place: null } });
  await markOfferAlone(visit);
  expect(visit.get().offer).toBeNull();
});

test('of a box whose books this phone learns on its page, only what is added there counts', async () => {
  const box = ENTRIES.find(({ key }) => key === 'giggle-box')!;
  for (const key of box.members!.slice(0, 2)) await offerAfter(key);
  const { visit } = open;
  await beginPreview(visit, idOf(box.key));
  // Loads the box's books after the preview has begun. The two that were scanned before must not
  // pass for new ones, so the count is again 4.
  await setCatalog(idOf(box.key));
  await open.scan(isbn(box.members![2]!));
  await endPreview(visit);
  expect(visit.get()).toMatchObject({ offer: null, scanned: 4 });
});

test('a box of which the family has every book is not offered', async () => {
  const box = ENTRIES.find(({ key }) => key === 'giggle-box')!.members!;
  // These books go straight to the service, and the sync below brings them to the phone before the
  // first scan.
  for (const key of box) await addToShelf(idOf(key));
  await syncFresh();
  expect(await offerAfter(box[0]!)).toBeNull();
  expect(await offerAfter(box[1]!)).toBeNull();
});

test('what the service has yet to hear of counts too, and the last book ends the offer', async () => {
  const box = ENTRIES.find(({ key }) => key === 'giggle-box')!.members!;
  for (const key of box) await setBody(idOf(key));
  // Each sync fails with 503 while other requests are answered as usual, so `held` has to include
  // what only the phone knows.
  family.service.between = async ({ path }, answer) =>
    path === '/sync' ? answerOf(503) : answer();
  await offerAfter(box[0]!);
  expect(await offerAfter(box[1]!)).toMatchObject({ rows: [{ held: 2, total: 5 }] });
  expect(await offerAfter(box[2]!)).toMatchObject({ rows: [{ held: 3 }] });
  // The last two of the five books; with none left to add, the offer goes.
  for (const key of box.slice(3)) await offerAfter(key);
  expect(open.visit.get().offer).toBeNull();
});
