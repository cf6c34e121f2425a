/*
 * Fills in what the sample family has contributed: gifts for single books, then four messages to
 * the service with their answers, and badges at the end, once the contributions are there. All of
 * it lies in the past. Plain gifts get their date from `ago`, while the other calls are handed a
 * service whose clock runs behind.
 */
import { type ContributionKind } from '@/api/contributions';

import { getBook } from '../books/catalogue';
import { CORRECTION_ENDINGS } from '../books/reports/corrections';
import { contribute, type Contributor } from '../books/ledger';
import { takeReport } from '../books/reports/report-rows';
import { REVIEW_ENDINGS } from '../books/reports/review';
import { idOf } from '../catalogue/books';
import { awardBadges } from '../contributions/badges';
import { newId, type Service } from '../core/service';
import { type Person, personId } from './cast';
import { type Filler } from './filler';
import { type Lang, said } from './texts';

const DAY_MS = 86_400_000;

/** Who gave what for which books, and how many days ago. */
const GIVEN: [Person, ContributionKind, number, string[]][] = [
  ['mum', 'first_analysis', 300, ['adun-awake', 'night-market', 'tooth', 'ducks', 'umbrellas']],
  ['mum', 'first_analysis', 240, ['whale', 'thunder', 'receipts', 'noodles', 'moon-cat']],
  ['dad', 'first_analysis', 120, ['soup-sea', 'city-wall', 'lane-neighbour']],
  ['mum', 'isbn_named', 260, ['night-market', 'receipts']],
  ['mum', 'cover_shared', 200, ['adun-cloud', 'pip-hat', 'tractors']],
  ['dad', 'page_evidence', 90, ['ant-belly', 'new-school']],
  ['grandpa', 'cover_shared', 30, ['flap-socks']],
];

export function fillContributions({ service, familyId, lang, ago }: Filler): void {
  const daysAgo = (days: number): Service => ({
    ...service,
    // Only the clock differs; the rest of the copy, such as the database, is shared with the real
    // service. A message sent with `daysAgo(26)` and answered with `daysAgo(25)` is thus a day
    // older than its answer.
    now: () => service.now() - days * DAY_MS,
  });
  const by = (person: Person) => ({ userId: personId(person), familyId, childId: null });
  for (const [person, kind, days, books] of GIVEN) {
    // Each further book comes a day later: in the first row, 'adun-awake' was given 300 days ago
    // and 'tooth', the third, 298 days ago. A list must not be longer than its number of days, or
    // it would reach into the future.
    books.forEach((book, at) =>
      contribute(service, by(person), kind, { bookId: idOf(book), at: ago(days - at) }),
    );
  }
  writeToService(daysAgo, by('mum'), lang);
  // Badges for reaching other families bear the day on which they are awarded. So this is done step
  // by step, as if the number of families had grown with time.
  for (const days of [290, 230, 170, 100, 40, 0]) awardBadges(daysAgo(days), familyId, true);
}

/** A wish, a warning, a correction and a complaint, each sent and answered in its time. */
function writeToService(daysAgo: (days: number) => Service, who: Contributor, lang: Lang): void {
  const wish = {
    body: said('希望能给每个孩子设不同的提醒时间，老大和小的睡觉时间差一个小时。', lang),
    photos: 1,
    status: 'open',
    lang,
  };
  const sent = takeReport(daysAgo(26), who, 'feedback', wish, { data: wish }).report;
  // The family's wish has come true, so that its badge can be seen.
  contribute(daysAgo(26), who, 'app_feedback', { about: sent.id });
  REVIEW_ENDINGS.feedback(daysAgo(25), sent.id);

  const thunder = idOf('thunder');
  const warning = {
    reason: 'content_note',
    proposed_tag: 'scary',
    note: said('打雷那几页很黑，小的有点怕', lang),
  };
  const data = { ...warning, status: 'open' };
  const note = takeReport(daysAgo(45), who, 'report', warning, { bookId: thunder, data }).report;
  const tagged = { bookId: thunder, about: note.id, detail: { tag: 'scary' } };
  // Entered as pending and tied to the report by `about`. The answer a day later is given nothing
  // but the report's id.
  contribute(daysAgo(45), who, 'content_note', { ...tagged, status: 'pending' });
  REVIEW_ENDINGS.report(daysAgo(44), note.id);

  const spring = idOf('garden-spring');
  const service = daysAgo(60);
  // The number proposed is the one the book already has, so accepting it doesn't alter the
  // catalogue. The book has to be there before this runs.
  const value = String(getBook(service.db, spring)!.pages);
  const item = { id: newId(service), status: 'open', field: 'pages', value, reads: false };
  const kept = { bookId: spring, data: { note: null, items: [item] } };
  const correction = takeReport(service, who, 'correction', value, kept).report;
  // The contribution is about the single item, and the correction that holds the item is its
  // batch.
  const given = { bookId: spring, about: item.id, batchId: correction.id };
  contribute(service, who, 'proposal', { ...given, status: 'pending', detail: { field: 'pages' } });
  CORRECTION_ENDINGS['correction-review'](daysAgo(58), correction.id);

  const complaint = { kind: 'book', reason: 'unsuitable', note: null };
  const open = { bookId: thunder, data: { ...complaint, status: 'open' } };
  // Unlike the three messages before it, a complaint is not entered as a contribution.
  const { report } = takeReport(daysAgo(70), who, 'complaint', complaint, open);
  REVIEW_ENDINGS.complaint(daysAgo(68), report.id);
}
