import { languageOfTitle } from '@/lib/book-language';
import { type ContentNote } from '@/lib/insight';
import { normAuthor, sameAuthor } from '@/lib/same-work';

import { type Insight } from '../../catalogue/books';
import { type Service } from '../../core/service';
import { type Book } from '../catalogue';
import { isNumber } from '../same-title';
import { warningsIn, withWarnings } from '../warnings';
import { toldOf } from './question';
import { type Judgement } from './read-answer';

/** The evaluation of a book, also one that is kept back. */
export const evaluationIn = ({ insight, waiting }: Book): Insight | null =>
  JSON.parse(insight ?? waiting ?? 'null');

/** Whether the evaluation rests on a family's own warnings, or on pages that it has photographed. */
export const isPrivate = (insight: Insight): boolean =>
  insight.evidence_level === 'pages' || warningsIn(insight).length > 0;

/**
 * Puts the family's own warnings into a new evaluation, in place of its notes with the same tags.
 * The translated notes stand in the same order, so each is left out along with its original.
 */
export function keepWarnings(insight: Insight, before: Insight | null): Insight {
  const { content_notes: notes, translations } = insight;
  const warnings = before ? warningsIn(before) : [];
  if (!notes || warnings.length === 0) return withWarnings(insight, warnings);
  const isNew = ({ tag }: ContentNote) => !warnings.some(({ note }) => note.tag === tag);
  const en = translations?.en;
  const others = {
    ...insight,
    content_notes: notes.filter(isNew),
    translations: {
      ...translations,
      en: { ...en, content_notes: en?.content_notes?.filter((_, at) => isNew(notes[at]!)) },
    },
  };
  return withWarnings(others, warnings);
}

/**
 * Whether two books of one title seem to be different texts, such as a novel and the picture book made
 * from it, or a translation. Where only the pages could tell them apart, a book isn't taken to be for
 * adults because the other one is.
 */
function isOtherText(one: Book, other: Book): boolean {
  const [lang, otherLang] = [languageOfTitle(one), languageOfTitle(other)];
  if (lang && otherLang && lang !== otherLang) return true;
  const [pages, otherPages] = [one.pages, other.pages];
  if (!pages || !otherPages) return other.audience === 'adult';
  return Math.max(pages, otherPages) > 2 * Math.min(pages, otherPages);
}

/**
 * The evaluation of another book that is the same work, such as another edition. An evaluation that
 * rests on what another family has said or photographed isn't taken over.
 */
export function evaluatedElsewhere(service: Service, book: Book): Judgement | null {
  const told = toldOf(service, book);
  const isSameWork = (other: Book & { is_alias: number }) =>
    other.merged_into === book.id ||
    other.is_alias === 1 ||
    (!isNumber(book.title) &&
      (other.kind === 'set') === (book.kind === 'set') &&
      sameAuthor(normAuthor(book.author), normAuthor(other.author)));
  const aliases = 'SELECT client_id FROM book_aliases WHERE book_id = ?2 AND family_id = ?3';
  const others = service.db.all<Book & { is_alias: number }>(
    `SELECT *, id IN (${aliases}) AS is_alias FROM books
     WHERE (title_key = ?1 OR merged_into = ?2 OR id IN (${aliases})) AND id <> ?2
       AND COALESCE(insight, waiting) ->> 'about' = title
       AND COALESCE(insight, waiting) ->> 'evidence_level' <> 'none'
     ORDER BY family_id IS ?3 DESC`,
    ...[book.title_key, book.id, book.family_id],
  );
  for (const other of others) {
    const insight = evaluationIn(other)!;
    const isOwn = other.family_id === book.family_id;
    // It isn't enough to leave out the other family's warning: it has replaced a note, which would
    // then be missing.
    if ((isPrivate(insight) && !isOwn) || isOtherText(book, other)) continue;
    const isTrusted = isOwn || other.family_id === null;
    if (!(isTrusted && isSameWork(other)) && toldOf(service, other) !== told) continue;
    const copied = insight.copied || other.isbn !== book.isbn;
    return {
      audience: other.audience === 'adult' ? 'adult' : 'kids',
      insight: { ...insight, copied },
      series: other.series ? { name: other.series, no: other.series_no } : null,
    };
  }
  return null;
}
