/*
 * Holds the texts for the places a family borrows from: counts of books at home and returned,
 * dates of visits, and trips. Lines with a part that may be missing go through joined, which drops
 * the part together with its dot; the others write the dot themselves.
 */
import { joined } from './format';
import { type Texts } from './texts';

export const lenderShelfZh = {
  intro: (count: number) => `去过 ${count} 个地方 · 最近去过的在前面`,
  // Without a date only the count is left: 3 and null give “还过 3 本”, with no dot at the end.
  laneMeta: (returned: number, date?: string | null) =>
    joined([`还过 ${returned} 本`, date && `最近一次 ${date}`]),
  laneAll: (count: number) => `全部 ${count}`,
  laneOwe: (count: number) => `还有 ${count} 本在家`,
  olderTitle: '更早去过的地方',
  placeMeta: (count: number, date?: string | null) => joined([`${count} 本`, date]),
  unknown: '没记借自哪',
  pageSub: (borrowed: number, returned: number) => `借过 ${borrowed} 本 · 还过 ${returned} 本`,
  oweTitle: (count: number) => `还有 ${count} 本在家`,
  searchPh: '在这里借过的书里找',
  tripCount: (count: number) => `还了 ${count} 本`,
  tripMore: (count: number) => `再看 ${count} 本`,
  olderTrips: (trips: number, books: number) => `更早的 ${trips} 趟 · ${books} 本`,
  empty: '这里还没有还回去的书',
  missing: '这个借阅处已经删掉了',
};

export const lenderShelfEn: Texts<typeof lenderShelfZh> = {
  intro: (count) => `${count} ${count === 1 ? 'place' : 'places'} · most recent first`,
  laneMeta: (returned, date) => joined([`${returned} returned`, date && `last on ${date}`]),
  laneAll: (count) => `All ${count}`,
  laneOwe: (count) => `${count} still at home`,
  olderTitle: 'Places from earlier',
  // The count is made a text first. joined leaves out the number 0, but keeps the text “0”.
  placeMeta: (count, date) => joined([`${count}`, date]),
  unknown: 'Lender not noted',
  pageSub: (borrowed, returned) => `${borrowed} borrowed · ${returned} returned`,
  oweTitle: (count) => `${count} ${count === 1 ? 'book' : 'books'} still at home`,
  searchPh: 'Search books borrowed here',
  tripCount: (count) => `${count} returned`,
  tripMore: (count) => `${count} more`,
  // Each number picks its own plural, so 1 and 4 give “1 earlier trip · 4 books”.
  olderTrips: (trips, books) =>
    `${trips} ${trips === 1 ? 'earlier trip' : 'earlier trips'} · ${books} ${books === 1 ? 'book' : 'books'}`,
  empty: 'Nothing returned here yet',
  missing: 'This lender has been deleted',
};
