import { type ContentNote, type InsightTranslation } from '@/lib/insight';

import { type Insight } from '../catalogue/books';

/** What a parent warns of in a book, with its texts for those who read English. */
export type Warning = { note: ContentNote; en: Texts };

type Texts = NonNullable<InsightTranslation['content_notes']>[number];

const englishOf = ({ translations }: Insight): Texts[] => translations?.en?.content_notes ?? [];

/** All that parents may want to know before, whoever has noted it. */
export function notesIn(insight: Insight): Warning[] {
  const english = englishOf(insight);
  return (insight.content_notes ?? []).map((note, at) => ({ note, en: english[at] ?? {} }));
}

export const warningsIn = (insight: Insight): Warning[] =>
  notesIn(insight).filter(({ note }) => note.source === 'parent_report');

/** An evaluation says each thing once. Its translated texts are matched by place. */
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
