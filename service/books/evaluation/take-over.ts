import { type ContentNote } from '@/lib/insight';
import { normAuthor, sameAuthor } from '@/lib/same-work';

import { type Insight } from '../../catalogue/books';
import { type Service } from '../../core/service';
import { type Book } from '../catalogue';
import { isNumber } from '../same-title';
import { warningsIn, withWarnings } from '../warnings';
import { toldOf } from './question';
import { type Judgement } from './read-answer';

/** Also one that is kept back. */
export const evaluationIn = ({ insight, waiting }: Book): Insight | null =>
  JSON.parse(insight ?? waiting ?? 'null');

/** Translated notes are matched by place. Who knows little of a book can't say that there is nothing else. */
function withNotes(insight: Insight, stays: (note: ContentNote) => boolean): Insight {
  const { content_notes: notes, translations } = insight;
  if (!notes) return insight;
  const en = translations?.en;
  const kept = notes.filter(stays);
  return {
    ...insight,
    content_notes: kept.length === 0 && insight.evidence_level === 'thin' ? null : kept,
    translations: {
      ...translations,
      en: { ...en, content_notes: en?.content_notes?.filter((_, at) => stays(notes[at]!)) },
    },
  };
}

const isWarning = ({ source }: ContentNote) => source === 'parent_report';

/** A new evaluation leaves the family's own warnings as they are. */
export function keepWarnings(insight: Insight, before: Insight | null): Insight {
  const warnings = before ? warningsIn(before) : [];
  const isWarned = ({ tag }: ContentNote) => warnings.some(({ note }) => note.tag === tag);
  return withWarnings(
    withNotes(insight, (note) => !isWarned(note)),
    warnings,
  );
}

/** Of a work that was evaluated as another book, unless that rests on what another family has said or shown. */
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
       AND COALESCE(insight, waiting) ->> 'evidence_level' <> 'none'`,
    ...[book.title_key, book.id, book.family_id],
  );
  for (const other of others) {
    const insight = evaluationIn(other)!;
    const isOwn = other.family_id === book.family_id;
    if (insight.evidence_level === 'pages' && !isOwn) continue;
    const isTrusted = isOwn || other.family_id === null;
    if (!(isTrusted && isSameWork(other)) && toldOf(service, other) !== told) continue;
    const copied = insight.copied || other.isbn !== book.isbn;
    const clean = isOwn ? insight : withNotes(insight, (note) => !isWarning(note));
    return {
      audience: other.audience === 'adult' ? 'adult' : 'kids',
      insight: { ...clean, copied },
    };
  }
  return null;
}
