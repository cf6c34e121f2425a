import { ABILITY_MAX } from '@/constants/abilities';
import { SCHOOL_GOAL_PRESET_EN } from '@/constants/goals';
import { searchForm } from '@/lib/search-tokens';

import { meanings } from '../books/search/search';
import { spokenOf } from '../books/search/spoken-of';
import { type HomeBook } from './home-books';

/** What each reading focus looks for in a book: an ability, a kind of book or a theme. */
const FOCUS: Record<string, string[]> = {
  识字与词汇积累: ['language', 'concept', 'poetry'],
  情绪管理: ['social', '情绪', '害怕'],
  科学探索兴趣: ['science'],
  数学思维: ['concept'],
  生活好习惯: ['health'],
  艺术审美: ['art', 'arts'],
  专注力培养: ['learning', 'mystery'],
  睡前安抚: ['睡前', '安静', '晚安'],
};

/**
 * Whether a title speaks of a focus that the family has put in its own words. Of a book that nobody
 * has evaluated, only the title tells what it is about.
 */
const isNamedAfter = ({ title }: HomeBook['book'], focus: string) =>
  !Object.hasOwn(SCHOOL_GOAL_PRESET_EN, focus) &&
  spokenOf(meanings(focus))(searchForm(title)).length > 0;

/**
 * The first focus that a book serves. One in the family's own words is looked for in the book's
 * themes, or in its title if nobody has evaluated it.
 */
export function focusServed({ book, insight }: HomeBook, focuses: string[]): string | undefined {
  const { abilities = [], genres, themes = [], evidence_level } = insight;
  // Most books touch upon several abilities; few are about them.
  const strong = abilities.filter(({ score }) => score === ABILITY_MAX).map(({ key }) => key);
  const keys: string[] = [...strong, ...(genres ?? []), ...themes];
  return focuses.find((focus) =>
    Object.hasOwn(FOCUS, focus)
      ? FOCUS[focus]!.some((key) => keys.includes(key))
      : book.ai_status === 'done' && evidence_level !== 'none'
        ? themes.some((theme) => theme.length > 1 && focus.includes(theme))
        : isNamedAfter(book, focus),
  );
}
