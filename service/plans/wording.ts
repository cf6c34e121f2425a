import { type PlanBook, type PlanContent } from '@/store/plans';

import { type Book, bookFor, insightIn } from '../books/catalogue';
import { type Db } from '../core/database';

type Lang = 'zh' | 'en';
type PlanDay = NonNullable<PlanContent['days']>[number];

const TIPS = {
  zh: '读完先说一句你自己的感受，再等孩子开口。',
  en: 'After the last page, say how you felt, then wait for your child to speak.',
};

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
  tips: TIPS[lang],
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
  return (
    prompt?.parts.map((part) => (lang === 'en' ? (part.en ?? part.zh) : part.zh)).join('') ?? ''
  );
}
