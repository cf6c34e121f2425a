import { type ReadingLevel } from '@/api/books';
import { type BookInsight } from '@/lib/insight';
import { textWidth } from '@/lib/text-width';
import {
  LEVEL_SYSTEMS,
  type LevelingStrings,
  type LevelSystem,
  type LevelTopic,
} from '@/strings/reading-levels';

/** One level of a book. `topic` names the system that it belongs to. */
export interface LevelCell {
  topic: LevelTopic;
  label: string;
  value: string;
}

const isSystem = (value: unknown): value is LevelSystem =>
  (LEVEL_SYSTEMS as readonly unknown[]).includes(value);

export const topicName = (topic: LevelTopic, t: LevelingStrings): string =>
  isSystem(topic)
    ? t.native[topic].label
    : {
        lexile: 'Lexile',
        atos: 'ATOS',
        grl: 'GRL',
        dra: 'DRA',
        ar_interest_level: t.arInterestLabel,
      }[topic];

export const topicText = (topic: LevelTopic, t: LevelingStrings): string =>
  isSystem(topic) ? t.native[topic].help : t.descriptions[topic];

/** The levels printed on the book, such as RAZ, then those of its evaluation, such as Lexile. */
export function levelCells(
  leveling: BookInsight['leveling'],
  levels: ReadingLevel[],
  t: LevelingStrings,
): LevelCell[] {
  const cell = (topic: LevelTopic, value: unknown): LevelCell[] =>
    (typeof value === 'string' && value) || typeof value === 'number'
      ? [{ topic, label: topicName(topic, t), value: String(value) }]
      : [];
  return [
    ...levels.flatMap(({ system, value }) => (isSystem(system) ? cell(system, value) : [])),
    ...(['lexile', 'atos', 'grl', 'ar_interest_level'] as const).flatMap((topic) =>
      cell(topic, leveling?.[topic]),
    ),
  ];
}

const WIDEST_SOURCE = 44;

/** As many sources as fit on the line; the first one stays in any case. */
export function shortenProvenance(text: string, etc: string): string {
  const parts = text
    .split(/[,、;；]/)
    .map((part) => part.trim())
    .filter(Boolean);
  const [first] = parts;
  if (!first) return text.trim();
  let width = textWidth(first);
  let kept = 1;
  for (const part of parts.slice(1)) {
    width += 2 + textWidth(part);
    if (width > WIDEST_SOURCE) break;
    kept += 1;
  }
  return parts.slice(0, kept).join(', ') + (kept < parts.length ? etc : '');
}

/** Where the levels come from. */
export function levelSources(
  leveling: BookInsight['leveling'],
  levels: ReadingLevel[],
  t: LevelingStrings,
): string {
  const measured = leveling?.provenance;
  const origins = new Set(levels.map(({ origin }) => origin ?? ''));
  return [
    typeof measured === 'string' && shortenProvenance(measured, t.etc),
    ...[...origins].map((origin) => (Object.hasOwn(t.origins, origin) ? t.origins[origin] : '')),
  ]
    .filter(Boolean)
    .join(' · ');
}
