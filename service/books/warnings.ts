import { type ContentNote, type InsightTranslation } from '@/lib/insight';

import { type Insight } from '../catalogue/books';

/** A note about a book's content, such as a parent's warning, with its English texts. */
export type Warning = { note: ContentNote; en: Texts };

type Texts = NonNullable<InsightTranslation['content_notes']>[number];

const englishOf = ({ translations }: Insight): Texts[] => translations?.en?.content_notes ?? [];

/** All notes about a book's content, not only the warnings that parents have sent. */
export function notesIn(insight: Insight): Warning[] {
  const english = englishOf(insight);
  return (insight.content_notes ?? []).map((note, at) => ({ note, en: english[at] ?? {} }));
}

export const warningsIn = (insight: Insight): Warning[] =>
  notesIn(insight).filter(({ note }) => note.source === 'parent_report');

/**
 * Adds warnings to an evaluation, except those whose tag it has a note for already. The English texts
 * belong to the notes by their position, so a note without any gets an empty entry.
 */
export function withWarnings(insight: Insight, warnings: Warning[]): Insight {
  const known = insight.content_notes ?? [];
  const fresh = warnings.filter(({ note }) => !known.some(({ tag }) => tag === note.tag));
  if (fresh.length === 0) return insight;
  const english = englishOf(insight);
  const en = {
    ...insight.translations?.en,
    content_notes: [...known.map((_, at) => english[at] ?? {}), ...fresh.map((one) => one.en)],
  };
  return {
    ...insight,
    content_notes: [...known, ...fresh.map(({ note }) => note)],
    translations: { ...insight.translations, en },
  };
}
