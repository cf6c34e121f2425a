import { insertBook, PENDING_TITLE } from '../books/catalogue';
import { writeRow } from '../sync/rows';
import { testService } from '../test-client';
import { makePlan } from './plan';
import { bookInstead } from './swap';

let running: Awaited<ReturnType<typeof testService>>;
beforeEach(async () => {
  running = await testService();
});
afterEach(() => running.close());

type Made = { title?: string; lang?: string; ages?: [min: number, max: number]; set?: string };
type Home = {
  books: Record<string, Made>;
  goals?: object;
  /** A list that the child follows. */
  list?: string[];
  pick?: string;
};

const many = (count: number, name: string, book: Made = {}): Record<string, Made> =>
  Object.fromEntries(Array.from({ length: count }, (_, at) => [`${name}${at + 1}`, book]));
const mix = (zh: number) => ({
  lang_mix: {
    mix: [
      ['zh', zh],
      ['en', 100 - zh],
    ],
  },
});

/** A week for a child of three: the books of its days, those of the list with their places. */
function planFor({ books, goals, list = [], pick }: Home) {
  const { service } = running;
  const add = (tab: string, id: string, values: object) =>
    writeRow(service, 'home', tab, id, { child_id: 'mia', ...values });
  add('children', 'mia', { birthday: '2022-10-01' });
  add('goals', 'goals', { list_per_week: 3, ...goals });
  const volumes = new Map<string, number>();
  for (const [id, { title = id, lang = 'zh', ages: [min, max] = [2, 6], set }] of Object.entries(
    books,
  )) {
    const volume_no = set ? (volumes.get(set) ?? 0) + 1 : null;
    if (set) volumes.set(set, volume_no!);
    const insight = JSON.stringify({ language_of_text: lang, listen_age: { min, max } });
    insertBook(service, { id, title, insight, parent_id: set ?? null, volume_no });
    writeRow(service, 'home', 'family_books', id, { book_id: id });
  }
  for (const id of volumes.keys()) insertBook(service, { id, title: id, kind: 'set' });
  if (pick) add('plan_picks', pick, { book_id: pick });
  add('list_follows', 'follow', { list_id: 'list' });
  list.forEach((book_id, position) =>
    add('book_list_items', book_id, { list_id: 'list', book_id, position }),
  );
  return makePlan(service, 'home', 'mia')!;
}

const weekOf = ({ days = [] }: ReturnType<typeof planFor>) =>
  days
    .map(({ books = [] }) =>
      books
        .map(({ book_id, why }) => book_id + (why?.code === 'list' ? `#${why.n}` : ''))
        .join('+'),
    )
    .join(' ');

test.each<[string, Home, string]>([
  [
    'its own few books, not its brother’s, and none on two days running',
    { books: { ...many(3, 'a'), ...many(20, 'b', { ages: [7, 10] }) } },
    'a1 a2 a3 a1 a2 a3 a1',
  ],
  [
    'what nobody has identified only where the family picked it',
    { books: { ...many(6, 'a'), ...many(3, '0', { title: PENDING_TITLE }) }, pick: '01' },
    '01 a1 a2 a3 a4 a5 a6',
  ],
  [
    'the volumes of a set in the place that it has on a list',
    { books: { ...many(6, 'a'), ...many(4, 'v', { set: 'set' }) }, list: ['a6', 'set'] },
    'a6#1 v1#2 v2#2 a1 a2 a3 a4',
  ],
  [
    'the second language where the first one is missing',
    { books: many(9, 'a', { lang: 'en' }), goals: { times_per_week: 8, ...mix(90) } },
    'a1+a2 a3 a4 a5 a6 a7 a8',
  ],
  [
    'the first language where the second one has too few',
    { books: { ...many(8, 'a'), en: { lang: 'en' } }, goals: { times_per_week: 15, ...mix(40) } },
    'en+a1+a2 en+a3 en+a4 en+a5 en+a6 en+a7 a8+en',
  ],
])('a week brings %s', (_, home, week) => expect(weekOf(planFor(home))).toBe(week));

test('another book is one for its age, too, though it comes again', () => {
  const plan = planFor({ books: { ...many(5, 'a'), ...many(9, 'b', { ages: [7, 10] }) } });
  const ours = { familyId: 'home', childId: 'mia', plan };
  const wanted = { ...ours, leaves: 'a1', reason: '', fromList: false };
  expect(weekOf(plan)).toBe('a1 a2 a3 a4 a5 a1 a2');
  expect(bookInstead(running.service, wanted)?.book.id).toBe('a3');
});
