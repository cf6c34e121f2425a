import { shuffleRank } from '@/lib/title-order';
import { assembleTip } from '@/log/coread/tips';
import { type PlanBook, type PlanContent } from '@/store/plans';

import { type Book, bookFor, insightIn } from '../books/catalogue';
import { type Db } from '../core/database';

type Lang = 'zh' | 'en';
type PlanDay = NonNullable<PlanContent['days']>[number];

/** Each week's plan ends with one of these. */
const TIPS = [
  {
    zh: '读完先说一句你自己的感受，再等孩子开口。',
    en: 'After the last page, say how you felt, then wait for your child to speak.',
  },
  {
    zh: '困了就停下，夹个书签，明天接着读。',
    en: 'Too sleepy to finish? Put in a bookmark and read on tomorrow.',
  },
  {
    zh: '哪天没读成，不用补，翻开下一本就好。',
    en: 'Missed a day? There is nothing to catch up on. Just open the next book.',
  },
  {
    zh: '孩子想再听一遍，就再读一遍，熟悉的故事最安心。',
    en: 'If your child wants it again, read it again. A story they know feels safe.',
  },
  {
    zh: '在哪儿读，让孩子来挑：沙发、地毯、被窝都行。',
    en: 'Let your child choose where to read: on the sofa, on the rug or under a blanket.',
  },
  {
    zh: '孩子有话说，就先听完，故事可以等一等。',
    en: 'When your child has something to say, listen first. The story can wait.',
  },
];

/** The planned books decide, so that all phones show the same tip. */
function tipFor({ days }: PlanContent, lang: Lang): string {
  const ids = days?.flatMap(({ books }) => books?.map(({ book_id }) => book_id) ?? []) ?? [];
  return TIPS[shuffleRank(ids.join(), 0) % TIPS.length]![lang];
}

const isListOf = <T>(list: unknown, fits: (item: Partial<T> | null) => boolean) =>
  Array.isArray(list) && list.every(fits);

/** A phone may have sent anything as a plan. */
export const isPlan = (content: unknown): content is PlanContent =>
  isListOf<PlanDay>(
    (content as PlanContent | null)?.days,
    (day) =>
      !!day && isListOf<PlanBook>(day.books ?? [], (book) => typeof book?.book_id === 'string'),
  );

/** Adds the texts that stand beside the books of a plan, in the phone's language. */
export const wordedPlan = (
  db: Db,
  familyId: string,
  plan: PlanContent,
  lang: Lang,
): PlanContent => ({
  tips: tipFor(plan, lang),
  ...plan,
  days: plan.days?.map((day) => ({
    ...day,
    books: day.books?.map((book) => ({
      focus: firstPrompt(bookFor(db, familyId, book.book_id), lang),
      ...book,
    })),
  })),
});

/** Something to ask the child while reading, if the book's evaluation has such a question. */
function firstPrompt(book: Book | undefined, lang: Lang): string {
  const [prompt] = (book && insightIn(book)?.page_prompts) ?? [];
  return prompt ? assembleTip(prompt.parts, lang, lang) : '';
}
