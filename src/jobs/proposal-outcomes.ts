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

/** "Pages 32 · Text language French" */
function valuesLine(values: Value[], { reportModal }: UiStrings): string {
  const fields: Record<string, string> = reportModal.fields;
  const langs: Record<string, string> = reportModal.langValues;
  return values
    .map(({ field, value }) => {
      const text = String(value ?? '');
      const shown = field === 'language_of_text' && Object.hasOwn(langs, text) ? langs[text] : text;
      return Object.hasOwn(fields, field) ? `${fields[field]} ${shown}` : shown;
    })
    .join(' · ');
}

const joined = (...parts: (string | false | undefined)[]) => parts.filter(Boolean).join(' · ');

/** Some of it is corrected now, or all. */
function describeAdopted(
  title: string,
  adopted: Value[],
  isAll: boolean,
  t: UiStrings,
  before?: string,
): ProposalOutcome {
  const { reportOutbox: says } = t;
  return {
    receipt: {
      title: (isAll ? says.done : says.partial)(title, adopted.length),
      detail: joined(before, valuesLine(adopted, t), !isAll && says.partialTail),
      tone: 'success',
      route: '/contributions',
    },
    changesBook: true,
  };
}

export function describeProposals(
  { bookTitle, proposalIds }: CheckedProposals,
  found: ProposalItem[],
  t: UiStrings,
): ProposalOutcome {
  const adopted = found.filter(({ status }) => status === 'adopted');
  if (adopted.length > 0) {
    return describeAdopted(bookTitle, adopted, adopted.length === proposalIds.length, t);
  }
  const { none, noneDetail: detail } = t.reportOutbox;
  const receipt = { title: none(bookTitle), detail, route: '/contributions' };
  return { receipt, changesBook: false };
}

export function describeScan(
  { bookId, bookTitle }: CheckedProposals,
  { outcome, items = [], filled_isbn: isbn }: ProposalScan,
  t: UiStrings,
): ProposalOutcome {
  const { reportOutbox: says } = t;
  const isbnLine = isbn ? says.scanIsbnLine(isbn) : undefined;
  if (outcome === 'changed') {
    const adopted = items
      .filter(({ status }) => status === 'adopted')
      .map(({ field, value }) => ({ field, value: String(value ?? '') }));
    return describeAdopted(bookTitle, adopted, adopted.length === items.length, t, isbnLine);
  }
  const book = `/book/${bookId}`;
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
      return end(says.scanUnreadable, says.scanUnreadDetail);
    default:
      return end(says.scanFailed, says.scanFailedDetail);
  }
}
