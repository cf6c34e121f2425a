import { diffDays, localDate } from '@/lib/day';
import { localizedInsight, normalizeInsight } from '@/lib/insight';
import { saveSharedBooks } from '@/store/catalogue';
import { getDb } from '@/store/db';
import { kvGet, kvSet } from '@/store/kv';
import { writeRows } from '@/store/write-rows';
import { currentStrings, currentUiLang } from '@/strings';

import { isGuestNow } from '../guest';
import { type DemoItem } from '../wire/demo';
import { type SampleBook } from './children';
import { demoFamily } from './family';
import { demoTexts } from './texts';

const SAMPLE_BOOK = 'demo_sample_book';
const DATED_ON = 'demo_dated_on';

/** Fills the phone with a family that has read for months; nothing of it is ever sent. */
export async function seedDemoData(items: DemoItem[]): Promise<void> {
  const lang = currentUiLang();
  const today = new Date();
  const ids = await saveSharedBooks(items.map(({ book }) => book));
  const samples = items.map(({ role, book }, at) => {
    const insight = normalizeInsight(book.insight);
    const sample: SampleBook = {
      id: ids[at]!,
      title: book.title ?? '',
      insight: insight && localizedInsight(insight, lang),
      pages: book.pages ?? null,
    };
    return { role, sample };
  });
  const of = (wanted: (role: string) => boolean) =>
    samples.filter(({ role }) => wanted(role)).map(({ sample }) => sample);
  const groups = [
    of((role) => role !== 'shelf2' && role !== 'wish'),
    of((role) => role === 'shelf2'),
  ];
  const [first = [], second = []] = groups.filter((books) => books.length > 0);
  if (first.length === 0) return;

  const { rows, children } = demoFamily(
    { first, second, wished: of((role) => role === 'wish') },
    demoTexts(lang),
    currentStrings().abilityLabels,
    today,
  );
  const child = children[0]!;
  const db = await getDb();
  await db.withTransaction(async (tx) => {
    for (const [table, some] of Object.entries(rows)) await writeRows(tx, table, some);
    await kvSet('current_child_id', child.id, tx);
    await kvSet(SAMPLE_BOOK, child.books[0]!.id, tx);
    await kvSet(DATED_ON, localDate(today), tx);
  });
}

/** The book that a guest sees in place of the camera, as an example of what a scan would tell. */
export const demoSampleBookId = (): Promise<string | null> => kvGet(SAMPLE_BOOK);

const TIMES: [table: string, column: string][] = [
  ['reading_logs', 'read_at'],
  ['plans', 'created_at'],
  ['family_notes', 'created_at'],
  ['family_books', 'created_at'],
  ['wishlist', 'created_at'],
  ['family_books', 'away_at'],
  ['book_lists', 'created_at'],
];

/** Moves the dates of the demo family on, so that its last reading was always yesterday. */
export async function refreshDemoDates(): Promise<void> {
  if (!isGuestNow()) return;
  const db = await getDb();
  // The day is read, used and stored in one transaction: two refreshes at once move nothing twice.
  await db.withTransaction(async (tx) => {
    const today = localDate();
    const datedOn = await kvGet(DATED_ON, tx);
    const days = datedOn ? diffDays(datedOn, today) : 0;
    if (datedOn && !(days > 0)) return;
    if (days > 0) {
      const later = `+${days} days`;
      for (const [table, column] of TIMES) {
        await tx.run(
          `UPDATE ${table} SET ${column} = datetime(${column}, ?) WHERE ${column} IS NOT NULL`,
          [later],
        );
      }
      await tx.run(`UPDATE children SET birthday = date(birthday, ?) WHERE birthday IS NOT NULL`, [
        later,
      ]);
    }
    await kvSet(DATED_ON, today, tx);
  });
}
