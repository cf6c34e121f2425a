import { type PlanBook, type PlanContent, type PlanWhy } from '@/store/plans';

import { type Book, insightIn } from '../books/catalogue';
import { type Service } from '../core/service';
import { EVERYBODY, liveRows, type Values } from '../sync/rows';

/** What each reading focus looks for in a book. */
const FOCUS: Record<string, string[]> = {
  识字与词汇积累: ['language', 'concept', 'poetry'],
  情绪管理: ['social', 'health', 'growth'],
  科学探索兴趣: ['science'],
  数学思维: ['science', 'concept'],
  生活好习惯: ['health'],
  艺术审美: ['art', 'arts'],
  专注力培养: ['learning', 'mystery'],
  睡前安抚: ['health', 'growth'],
};
const TIPS = {
  zh: '读完先说一句你自己的感受，再等孩子开口。',
  en: 'After the last page, say how you felt, then wait for your child to speak.',
};
const READING_DAYS = [0, 1, 3, 5, 6, 2, 4];

type Planned = { book: Book; why: PlanWhy; points: number };

/** Seven days of books from the family's own shelf, for one child. */
export function makePlan(
  service: Service,
  familyId: string,
  childId: string,
  lang: 'zh' | 'en' = 'zh',
): PlanContent | null {
  const shelf = rankShelf(service, familyId, childId);
  if (!shelf.length) return null;
  const [goals] = liveRows(service.db, familyId, 'goals', childId);
  const focuses = focusesIn(goals);
  const times = Math.min(7, Number(goals?.times_per_week ?? 5));
  const minutes = Number(goals?.minutes_per_session ?? 20);
  const days = Array.from({ length: 7 }, (_, at) => {
    const turn = READING_DAYS.indexOf(at);
    const planned = turn < times ? [shelf[turn % shelf.length]] : [];
    return {
      day: String(at + 1),
      duration_min: planned.length ? minutes : 0,
      books: planned.map(plannedBook),
    };
  });
  return {
    theme: focuses[0] ? { code: 'goal', goal: focuses[0] } : { code: 'mixed' },
    tips: TIPS[lang],
    days,
  };
}

const focusesIn = (goals: Values | undefined) => (goals?.focuses as string[] | null) ?? [];

/** The books that are at home, those that suit this child now first. */
export function rankShelf(service: Service, familyId: string, childId: string): Planned[] {
  const { db } = service;
  const ofChild = (tab: string) => liveRows(db, familyId, tab, childId);
  const focuses = focusesIn(ofChild('goals')[0]);
  const picks = new Set(ofChild('plan_picks').map(({ book_id }) => book_id));
  const logs = ofChild('reading_logs');
  const loved = new Set(logs.filter((log) => log.reaction === 'loved').map((log) => log.book_id));
  const read = new Set(logs.map((log) => log.book_id));
  const followed = new Set(ofChild('list_follows').map(({ list_id }) => list_id));
  const listed = new Map(
    [EVERYBODY, familyId]
      .flatMap((family) => liveRows(db, family, 'book_list_items'))
      .filter(({ list_id }) => followed.has(list_id))
      .map((item) => [item.book_id, item] as const),
  );
  const years = ageInYears(ofChild('children')[0], service.now());

  const judge = (book: Book): Planned => {
    const { abilities, genres, listen_age } = insightIn(book) ?? {};
    const keys: string[] = [...(abilities ?? []).map(({ key }) => key), ...(genres ?? [])];
    const goal = focuses.find((focus) => FOCUS[focus]?.some((key) => keys.includes(key)));
    const { min = 0, max = 99 } = listen_age ?? {};
    const fits = years === null || (years >= min - 0.5 && years <= max + 0.5);
    const item = listed.get(book.id);
    const why: PlanWhy = picks.has(book.id)
      ? { code: 'must' }
      : item
        ? { code: 'list', n: Number(item.position) / 1000, list_id: String(item.list_id) }
        : goal
          ? { code: 'goal', goal }
          : read.has(book.id)
            ? { code: 'favorite', loved: loved.has(book.id) }
            : { code: 'unread' };
    const points =
      (picks.has(book.id) ? 100 : 0) +
      (fits ? 20 : -40) +
      (item ? 8 : 0) +
      (goal ? 6 : 0) +
      (read.has(book.id) ? (loved.has(book.id) ? 2 : -6) : 5);
    return { book, why, points };
  };
  return db
    .all<Book>(
      `SELECT b.* FROM rows r JOIN books b ON b.id = r.book_id
       WHERE r.family_id = ? AND r.tab = 'family_books' AND r.deleted = 0
         AND b.kind <> 'set' AND b.audience IS NOT 'adult' ORDER BY b.id`,
      familyId,
    )
    .map(judge)
    .sort((a, b) => b.points - a.points);
}

export const plannedBook = ({ book, why }: Planned): PlanBook => ({
  book_id: book.id,
  title: book.title,
  reason: '',
  focus: '',
  why,
});

function ageInYears(child: Values | undefined, now: number): number | null {
  const born = typeof child?.birthday === 'string' ? Date.parse(child.birthday) : NaN;
  return Number.isNaN(born) ? null : (now - born) / (365.25 * 86_400_000);
}
