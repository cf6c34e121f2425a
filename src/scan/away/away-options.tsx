/*
 * Builds the sheets that a visit uses to ask why books leave, which of several books is meant, and
 * whether a lender's remaining books go too. Nothing here changes the visit: an option just runs a
 * callback of the caller, which shows the sheet and acts on the answer.
 */
import { type UiStrings } from '@/strings';
import { CoverThumb } from '@/ui/cover-thumb';
import { type Option, type OptionSheetSpec } from '@/ui/option-sheet';

import {
  type AwayVisit,
  type FoundBook,
  leftBehind,
  type Leaving,
  type ReturnLane,
} from './away-visit';

const LISTED = 4;

/** What happened to the books? */
export const reasonOptions = (
  t: UiStrings,
  chosen: Leaving | null,
  choose: (reason: Leaving) => void,
): Option[] => [
  {
    label: t.awayReasonReturned,
    sub: t.awayReasonReturnedHint,
    selected: chosen === 'returned',
    onPress: () => choose('returned'),
  },
  {
    label: t.awayReasonGiven,
    sub: t.awayReasonGivenHint,
    selected: chosen === 'given',
    onPress: () => choose('given'),
  },
];

/**
 * Without `search` the sheet offers the books alone, with no way to say that none of them is
 * right.
 */
interface Choice {
  intro?: string;
  pick: (book: FoundBook) => void;
  search?: () => void;
}

export const whichBook = (
  { awayBatch: t }: UiStrings,
  books: FoundBook[],
  { intro, pick, search }: Choice,
): OptionSheetSpec => ({
  title: t.pickTitle,
  intro,
  options: [
    ...books.map((book) => ({
      key: book.id,
      label: book.title,
      sub: book.author ?? undefined,
      icon: <CoverThumb uri={book.cover_url} title={book.title} width={32} radius={4} />,
      onPress: () => pick(book),
    })),
    ...(search ? [{ label: t.pickNone, onPress: search }] : []),
  ],
});

/**
 * With 6 books left, the first 4 are named and leaveMore gets 6, the full count and not the 2
 * unnamed ones. With 4 or fewer nothing is added.
 */
function titlesOf({ rest }: ReturnLane, { awayBatch: t, common }: UiStrings): string {
  const titles = rest.slice(0, LISTED).map(({ title }) => common.bookTitle(title));
  return titles.join(common.listSep) + (rest.length > LISTED ? t.leaveMore(rest.length) : '');
}

interface Leave {
  takeAll: (lanes: ReturnLane[]) => void;
  finish: () => void;
}

/** Asks whether a lender's other books were returned, too. Null when none are still at home. */
export function whatIsLeft(
  visit: AwayVisit,
  t: UiStrings,
  { takeAll, finish }: Leave,
): OptionSheetSpec | null {
  // A lender counts here once this visit has returned something to them, so the result is also
  // null for books given away and before the first return.
  const lanes = leftBehind(visit.get());
  // `another` just switches the wording from one lender to several. Lanes with 2 and 3 books give
  // a title that counts 5 and an intro of two lines, each with its lender's name.
  const [first, another] = lanes;
  if (!first) return null;
  const { awayBatch: words } = t;
  const count = lanes.reduce((sum, { rest }) => sum + rest.length, 0);
  const { name } = first.lender;
  const lines = lanes.map((lane) =>
    another ? words.leaveIntroLine(lane.lender.name, titlesOf(lane, t)) : titlesOf(lane, t),
  );
  // The cancel label comes without a handler of its own, so neither takeAll nor finish runs for
  // it.
  return {
    title: another ? words.leaveTitleMany(count) : words.leaveTitle(name, count),
    intro: lines.join('\n'),
    cancelLabel: words.leaveContinue,
    options: [
      {
        label: words.leaveAlso,
        sub: another ? words.leaveAlsoSubMany : words.leaveAlsoSub(name),
        onPress: () => takeAll(lanes),
      },
      { label: words.leaveKeep, sub: words.leaveKeepSub, onPress: finish },
    ],
  };
}
