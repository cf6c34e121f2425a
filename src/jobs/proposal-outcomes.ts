import { type ProposalItem, type ProposalScan } from '@/api/contributions';
import { type UiStrings } from '@/strings';

import { type Receipt } from './receipts';

/** Corrections of a book that the service is checking. */
export interface CheckedProposals {
  /** Empty while the photos of the copyright page are read. */
  proposalIds: string[];
  bookId: string;
  bookTitle: string;
}

export interface ProposalOutcome {
  receipt: Receipt;
  /** The catalogue says something new about the book. */
  changesBook: boolean;
}

type Value = Pick<ProposalItem, 'field' | 'value'>;

/**
 * Null means that the field has no label: valuesLine then shows the value alone, and
 * describeProposals falls back to the raw field name.
 */
function nameOf(field: string, { reportModal }: UiStrings): string | null {
  const fields: Record<string, string> = reportModal.fields;
  // The own-property check keeps a field called "constructor", say, from finding what every plain
  // object inherits.
  return Object.hasOwn(fields, field) ? fields[field]! : null;
}

/** "Pages 32 · Text language French" */
function valuesLine(values: Value[], t: UiStrings): string {
  const langs: Record<string, string> = t.reportModal.langValues;
  return values
    .map(({ field, value }) => {
      const text = String(value ?? '');
      const shown = field === 'language_of_text' && Object.hasOwn(langs, text) ? langs[text] : text;
      const name = nameOf(field, t);
      return name ? `${name} ${shown}` : shown;
    })
    .join(' · ');
}

/**
 * Missing parts leave no stray separator: joined(undefined, 'Pages 32', 'rest') gives "Pages 32 ·
 * rest".
 */
const joined = (...parts: (string | false | undefined)[]) => parts.filter(Boolean).join(' · ');

const correctionOf = (bookId: string) => `/book/${bookId}?report=propose`;

/** Tells that the service has accepted some of the corrections, or all. */
function describeAdopted(
  { bookId, bookTitle }: CheckedProposals,
  adopted: Value[],
  isAll: boolean,
  t: UiStrings,
  { before, after }: { before?: string; after?: string } = {},
): ProposalOutcome {
  const { reportOutbox: says } = t;
  // If one of two corrections is accepted, the title is the partial one, unless `after` already
  // explains the other. With `after`, the title is the plain one for the accepted count, and the
  // route leads back to the correction.
  const isReviewed = !isAll && !after;
  return {
    receipt: {
      title: (isReviewed ? says.partial : says.done)(bookTitle, adopted.length),
      detail: joined(before, valuesLine(adopted, t), isReviewed ? says.partialTail : after),
      tone: 'success',
      route: after ? correctionOf(bookId) : '/contributions',
    },
    changesBook: true,
  };
}

/** Why a value wasn't read from the photos, and how the user can go on. */
function wayOn({ ai_verdict }: ProposalItem, { reportOutbox: says }: UiStrings): string {
  // A proposal without a verdict ends in the default too.
  switch (ai_verdict?.unread) {
    case 'busy':
      return says.scanFailedDetail;
    case 'used_up':
      return says.usedUpDetail;
    case 'unread':
      return says.scanUnreadDetail;
    case 'other_book':
      return says.scanOtherBookDetail;
    default:
      return says.notOnPhoto;
  }
}

export function describeProposals(
  watch: CheckedProposals,
  found: ProposalItem[],
  t: UiStrings,
): ProposalOutcome {
  const { bookId, bookTitle, proposalIds } = watch;
  const { reportOutbox: says } = t;
  const adopted = found.filter(({ status }) => status === 'adopted');
  // Proposals that are still open are in neither list. They show only in the count that decides
  // whether all were accepted.
  const unread = found.filter(({ status }) => status === 'rejected');
  const fields = t.analytics.joinNames(unread.map(({ field }) => nameOf(field, t) ?? field));
  // The first unread field speaks for all of them: only its reason is told, though every unread
  // field is named.
  const why = unread[0] && wayOn(unread[0], t);
  if (adopted.length > 0) {
    const after = why && says.notReadRest(fields, why);
    // Compared with the ids that are watched, not with `found`, so a correction that the service
    // no longer lists still counts as missing.
    return describeAdopted(watch, adopted, adopted.length === proposalIds.length, t, { after });
  }
  const receipt = why
    ? { title: says.notRead(bookTitle, fields), detail: why, route: correctionOf(bookId) }
    : { title: says.none(bookTitle), detail: says.noneDetail, route: '/contributions' };
  return { receipt, changesBook: false };
}

export function describeScan(
  watch: CheckedProposals,
  { outcome, items = [], filled_isbn: isbn }: ProposalScan,
  t: UiStrings,
): ProposalOutcome {
  const { bookId, bookTitle } = watch;
  const { reportOutbox: says } = t;
  // A filled ISBN comes apart from `items`, so it is never part of the count of accepted values.
  const isbnLine = isbn ? says.scanIsbnLine(isbn) : undefined;
  if (outcome === 'changed') {
    const adopted = items
      .filter(({ status }) => status === 'adopted')
      .map(({ field, value }) => ({ field, value: String(value ?? '') }));
    // The measure here is the scan's own items, since `proposalIds` may be empty: 2 accepted of 3
    // gives the partial title with the number 2.
    return describeAdopted(watch, adopted, adopted.length === items.length, t, {
      before: isbnLine,
    });
  }
  const book = `/book/${bookId}`;
  // A filled ISBN sets `changesBook` even where the chosen text doesn't mention it.
  const end = (
    title: (book: string) => string,
    detail: string,
    { tone, route = book }: Pick<Receipt, 'tone' | 'route'> = {},
  ): ProposalOutcome => ({
    receipt: { title: title(bookTitle), detail, tone, route },
    changesBook: Boolean(isbn),
  });
  switch (outcome) {
    case 'held': {
      const route = '/contributions';
      // Without an ISBN nothing has changed yet; with one, the same outcome is told as a success.
      if (!isbnLine) return end(says.none, says.scanHeldDetail, { route });
      const detail = joined(isbnLine, says.scanHeldRest);
      return end(says.scanIsbnFilled, detail, { tone: 'success', route });
    }
    case 'no_diff':
      return isbnLine
        ? end(says.scanIsbnFilled, isbnLine, { tone: 'success' })
        : end(says.scanSame, says.scanSameDetail, { tone: 'success' });
    case 'other_book':
      return end(says.scanOtherBook, says.scanOtherBookDetail);
    case 'unreadable':
      return end(says.scanUnreadable, says.scanUnreadableDetail);
    case 'unread':
      return end(says.scanUnreadable, says.scanUnreadDetail, { route: correctionOf(bookId) });
    case 'used_up':
      return end(says.scanFailed, says.usedUpDetail, { route: correctionOf(bookId) });
    // A scan without an outcome, which is what readScan returns when it gives up, ends here.
    default:
      return end(says.scanFailed, says.scanFailedDetail);
  }
}
