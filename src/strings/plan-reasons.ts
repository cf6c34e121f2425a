/*
 * Turns the reason codes of the service into sentences for the reader, in Chinese and English.
 * Each function picks a sentence by the code and fills in details such as days, a volume number or
 * a title. Goals and genres arrive as codes too, and the caller passes functions that give their
 * names. Details may be missing, so most sentences have a form without them. For an unknown code
 * the plan functions return an empty text, while the candidate functions fall back to a general
 * one.
 */
import { qtitle } from './format';

type Label = (code: string) => string;

/** Why a book stands in the week's plan, as the service tells it. */
export type PlanReason = {
  /**
   * A plain string, so a code added by the service still fits the type and ends in the default
   * branch. The compiler does not point out a missing case.
   */
  code: string;
  /**
   * Days since the last reading. 0 is a valid value, which is why isCount checks it and not a
   * plain truth test.
   */
  days?: number | null;
  /**
   * Read only for “repeat”; the sentence for “favorite” says it anyway.
   */
  loved?: boolean | null;
  n?: number | null;
  goal?: string | null;
};

type PlanTheme = { code: string; goal?: string | null };

/** Why a book is offered as the next one to read alone. */
export type CandidateReason = {
  code: string;
  /**
   * Title of the book before this one. Only the long sentences use it.
   */
  prev?: string | null;
  goal?: string | null;
  genre?: string | null;
};

/**
 * Tells 0 from a missing value: 0 passes, null and undefined do not.
 */
const isCount = (days: unknown): days is number => typeof days === 'number';

export function planWhyZh(reason: PlanReason, goalLabel: Label): string {
  // Used by several cases below. “favorite” adds it only when the days are known, as “读过” would
  // say nothing new there.
  const lastRead = isCount(reason.days) ? `上次读是 ${reason.days} 天前` : '读过';
  switch (reason.code) {
    case 'must':
      return '你加进计划的书';
    case 'volume':
      // Only volume 1 starts a set; any other number counts as reading on.
      return reason.n === 1 ? '从这套的第 1 册读起' : `套装第 ${reason.n} 册，接着往下读`;
    case 'repeat':
      // With 1 day and loved set, this gives “上次读是 1 天前，孩子很喜欢，正好再读一遍”.
      return `${lastRead}${reason.loved ? '，孩子很喜欢' : ''}，正好再读一遍`;
    case 'goal':
      // Without a goal there is nothing to name, so the result is empty, as for an unknown code.
      return reason.goal ? `对应这周的目标「${goalLabel(reason.goal)}」` : '';
    case 'new_arrival':
      return '刚进书架，还没打过卡';
    case 'unread':
      return '还没打过卡';
    case 'favorite':
      return `孩子很喜欢这本${isCount(reason.days) ? `，${lastRead}` : ''}`;
    case 'reread':
      return `${lastRead}，再读一遍`;
    case 'unfinished':
      return '还没读完，接着往下读';
    default:
      return '';
  }
}

export function planWhyEn(reason: PlanReason, goalLabel: Label): string {
  // Built before it is known whether there are days, so it may be used only behind isCount, as in
  // lastRead and “favorite”.
  const ago = `${reason.days} ${reason.days === 1 ? 'day' : 'days'} ago`;
  const lastRead = isCount(reason.days) ? `Last read ${ago}` : 'Read before';
  switch (reason.code) {
    case 'must':
      return 'You added this book to the plan';
    case 'volume':
      return reason.n === 1 ? 'Start the set from book 1' : `Book ${reason.n} of the set — next up`;
    case 'repeat':
      return `${lastRead}${reason.loved ? ' and loved' : ''} — a good time to reread`;
    case 'goal':
      return reason.goal ? `Fits this week's focus: ${goalLabel(reason.goal)}` : '';
    case 'new_arrival':
      return 'New on the shelf, not logged yet';
    case 'unread':
      return 'Not logged yet';
    case 'favorite':
      // Starts the part about the last reading in lower case, which is why it takes ago and not
      // lastRead.
      return `A favorite${isCount(reason.days) ? ` — last read ${ago}` : ''}`;
    case 'reread':
      return `${lastRead} — time for another read`;
    case 'unfinished':
      return 'Not finished yet — read on';
    default:
      return '';
  }
}

/**
 * Needs both the code and a goal; otherwise the general theme is used, so the result is never
 * empty.
 */
export const planThemeZh = (theme: PlanTheme, goalLabel: Label) =>
  theme.code === 'goal' && theme.goal
    ? `围绕「${goalLabel(theme.goal)}」的一周`
    : '新书和老朋友搭着读';

export const planThemeEn = (theme: PlanTheme, goalLabel: Label) =>
  theme.code === 'goal' && theme.goal
    ? `A week around ${goalLabel(theme.goal)}`
    : 'New books and old favorites';

/**
 * The short form, a few words for each reason. A goal or genre that is missing leaves a shorter
 * text, not an empty one.
 */
export function candidateWhyZh(reason: CandidateReason, goalLabel: Label, genreLabel: Label) {
  switch (reason.code) {
    case 'series_next':
      return '系列下一本';
    case 'in_list':
      return '书单里的';
    case 'goal':
      return reason.goal ? `对应「${goalLabel(reason.goal)}」` : '对应目标';
    case 'new_genre':
      return reason.genre ? `新题材 · ${genreLabel(reason.genre)}` : '新题材';
    case 'challenge':
      return '稍有挑战';
    case 'new_arrival':
      return '刚进书架';
    case 'fit':
      return '难度正合适';
    default:
      return '还没打过卡';
  }
}

export function candidateWhyEn(reason: CandidateReason, goalLabel: Label, genreLabel: Label) {
  switch (reason.code) {
    case 'series_next':
      return 'Next in series';
    case 'in_list':
      return 'On the list';
    case 'goal':
      return reason.goal ? `For “${goalLabel(reason.goal)}”` : 'For your goal';
    case 'new_genre':
      return reason.genre ? `New: ${genreLabel(reason.genre)}` : 'New kind';
    case 'challenge':
      return 'A bit harder';
    case 'new_arrival':
      return 'New on the shelf';
    case 'fit':
      return 'Just right';
    default:
      return 'Not logged yet';
  }
}

export function candidateWhyLongZh(reason: CandidateReason, goalLabel: Label, genreLabel: Label) {
  switch (reason.code) {
    case 'series_next':
      // qtitle adds 《》 only if the title does not begin with 《, so “小熊” and “《小熊》” read the same.
      return reason.prev ? `接着${qtitle(reason.prev)}往下读` : '接着系列往下读';
    case 'in_list':
      return '跟着的书单里有这本';
    case 'new_genre':
      return reason.genre ? `换个口味：${genreLabel(reason.genre)}` : '换个口味';
    case 'challenge':
      return '比平时读的难一点';
    case 'new_arrival':
      return '刚进书架，还没打过卡';
    case 'goal':
    case 'fit':
      // For these two codes the short text serves as the long one. They are listed because the
      // default here has a sentence of its own.
      return candidateWhyZh(reason, goalLabel, genreLabel);
    default:
      return '书架上还没打过卡的';
  }
}

export function candidateWhyLongEn(reason: CandidateReason, goalLabel: Label, genreLabel: Label) {
  switch (reason.code) {
    case 'series_next':
      // The title goes between English quotation marks as it is, so a 《 that it brings stays
      // inside them.
      return reason.prev ? `Picks up after “${reason.prev}”` : 'Next in the series';
    case 'in_list':
      return 'It is on the list you follow';
    case 'new_genre':
      return reason.genre
        ? `Something different: ${genreLabel(reason.genre)}`
        : 'Something different';
    case 'challenge':
      return 'A little harder than usual';
    case 'new_arrival':
      return 'New on the shelf, not logged yet';
    case 'fit':
      return 'Just the right level';
    default:
      // Not only for unknown codes: “goal” has no case above and gets its text here, from the
      // short form. A fixed sentence in this place would lose the goal's name.
      return candidateWhyEn(reason, goalLabel, genreLabel);
  }
}
