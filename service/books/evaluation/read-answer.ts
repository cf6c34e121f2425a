import { ABILITY_KEYS, ABILITY_MAX } from '@/constants/abilities';
import { CONTENT_HOWS, CONTENT_SCOPES, isContentTag } from '@/constants/content-notes';
import { isGenreKey } from '@/constants/genres';
import { TEXT_LANGUAGES } from '@/constants/text-languages';
import { lettersOf } from '@/lib/same-work';

import { type Insight, insightOf } from '../../catalogue/books';
import { type Evaluation, type Note, type Said } from '../../catalogue/entry';
import { plainText } from '../../core/plain-text';
import { type SaidOfWork } from '../outside/open-library';
import { awardsIn } from './awards';
import { type InSeries } from './series';

type Json = Record<string, unknown>;

export type Judgement = {
  audience: 'kids' | 'adult' | null;
  insight: Insight;
  series: InSeries | null;
};

const LONGEST_SUMMARY = 700;
const LONGEST_THEME = 30;
const LONGEST_SERIES = 80;
/** A card has room for four lines. */
const LONGEST_CARD = { zh: 70, en: 150 };
const OLDEST = 18;
const MOST = { genres: 3, themes: 5, notes: 6, cards: 6 };

const recordOf = (value: unknown): Json =>
  typeof value === 'object' && value !== null ? (value as Json) : {};
export const recordsIn = (value: unknown) => (Array.isArray(value) ? value.map(recordOf) : []);
const oneOf = <T>(values: readonly T[], value: unknown) => values.find((one) => one === value);

/** Where one language is missing, the other has to do. */
function saidIn(value: unknown, longest?: number): Said | undefined {
  const [zh, en] = ['zh', 'en'].map((lang) => plainText(recordOf(value)[lang], longest));
  return zh || en ? [zh ?? en!, en ?? zh!] : undefined;
}

/**
 * The ages in an answer. Some models go up to 99 or write numbers as text; others count in months,
 * which can't be used.
 */
function agesIn(value: unknown): [number, number] | undefined {
  const { from, to } = recordOf(value);
  const [min, max] = [from, to]
    .map((age) => Math.round(Number(String(age) || NaN)))
    .sort((a, b) => a - b);
  return min >= 0 && min < OLDEST && max >= min ? [min, Math.min(max, OLDEST)] : undefined;
}

const themesIn = (value: unknown) =>
  recordsIn(value)
    .flatMap((theme) => {
      const said = saidIn(theme);
      return said && said.every(({ length }) => length <= LONGEST_THEME) ? [said] : [];
    })
    .slice(0, MOST.themes);

const abilitiesIn = (value: unknown): Evaluation['abilities'] =>
  Object.fromEntries(
    recordsIn(value).flatMap((ability) => {
      const key = oneOf(ABILITY_KEYS, ability.key);
      const score = Number(ability.score);
      const said = saidIn(ability);
      const isScore = Number.isInteger(score) && score > 0 && score <= ABILITY_MAX;
      return key && said && isScore ? [[key, [score, ...said]]] : [];
    }),
  );

const notesIn = (value: unknown, source: Note['source']): Note[] =>
  recordsIn(value)
    .flatMap((note) => {
      const { tag } = note;
      const evidence = saidIn(note);
      if (!isContentTag(tag) || !evidence) return [];
      const how = oneOf(CONTENT_HOWS, note.how) ?? null;
      return [{ tag, how, scope: oneOf(CONTENT_SCOPES, note.scope) ?? null, evidence, source }];
    })
    .slice(0, MOST.notes);

/** What some models write in place of a series if there is none. */
const NO_SERIES =
  /^(|none|no|null|nil|na|unknown|not(a|ina|partof.*|applicable)|standalone|无|没有|不属于.*|未知|单本|单行本)$/;

/** The app itself writes "The … series" and "《…》系列" around the name. */
export function seriesIn(value: unknown): InSeries | null {
  const { name, number } = recordOf(value);
  const bare = (plainText(name, LONGEST_SERIES) ?? '')
    .replace(/[《》]|^the\s|(?:\bseries|系列|丛书)》?$/gi, '')
    .trim();
  const no = Number(number);
  const isNumber = Number.isInteger(no) && no > 0;
  return NO_SERIES.test(lettersOf(bare)) ? null : { name: bare, no: isNumber ? no : null };
}

const LANGS = ['zh', 'en'] as const;
/** The app puts its own quotation marks around what the parent says to the child. */
const QUOTED = /^["“「『]([^"“”「」『』]+)["”」』]$/;

/**
 * What a parent can do and say at the photographed pages. A card that is too long, or lacks a text in one
 * of the languages, is left out.
 */
const cardsIn = (value: unknown): Evaluation['prompts'] =>
  recordsIn(value)
    .map(({ hint, words }) => {
      const textIn = (text: unknown, lang: (typeof LANGS)[number]) =>
        plainText(recordOf(text)[lang])?.replace(QUOTED, '$1') ?? '';
      return [
        { zh: textIn(hint, 'zh'), en: textIn(hint, 'en') },
        { zh: textIn(words, 'zh'), en: textIn(words, 'en'), quote: true as const },
      ];
    })
    .filter((parts) =>
      LANGS.every((lang) => {
        const texts = parts.map((part) => part[lang]);
        return texts.every(Boolean) && texts.join('').length <= LONGEST_CARD[lang];
      }),
    )
    .slice(0, MOST.cards)
    .map((parts, at) => ({ page: at + 1, parts }));

/**
 * Reads what the model says about a book; null when the answer can't be used. One field that is
 * wrong doesn't spoil the others. No notes in an answer mean "nothing to warn of" if others have
 * written about the book or its pages were seen, and "unknown" if not.
 */
export function readAnswer(
  answer: Json | null,
  { subjects, excerpts }: SaidOfWork,
  hasPages = false,
): Judgement | null {
  if (typeof answer?.known !== 'boolean') return null;
  const audience = oneOf(['kids', 'adult'] as const, answer.audience) ?? null;
  const acclaim = awardsIn(subjects);
  const about = { lang: oneOf(TEXT_LANGUAGES, answer.language), acclaim };
  const isKnown = answer.known;
  const isSourced = subjects.length + excerpts.length > 0;
  const notes = notesIn(answer.notes, hasPages ? 'pages' : 'ai');
  const said: Evaluation = isKnown
    ? {
        ...about,
        summary: saidIn(answer.summary, LONGEST_SUMMARY) ?? ['', ''],
        listen: audience === 'adult' ? undefined : agesIn(answer.read_aloud),
        alone: audience === 'adult' ? undefined : agesIn(answer.read_alone),
        genres: [...new Set([answer.genres].flat().filter(isGenreKey))].slice(0, MOST.genres),
        themes: themesIn(answer.themes),
        abilities: abilitiesIn(answer.abilities),
        notes,
        unchecked: notes.length > 0 || isSourced || hasPages ? undefined : true,
        prompts: hasPages ? cardsIn(answer.cards) : undefined,
      }
    : { ...about, summary: ['', ''], unchecked: true };
  const evidence = hasPages ? 'pages' : isSourced ? 'sourced' : 'thin';
  return {
    audience,
    // Of many books, a model knows the series, but not what happens in them.
    series: seriesIn(answer.series),
    insight: {
      ...insightOf(said),
      acclaim: acclaim.length > 0 ? 3 : 0,
      evidence_level: isKnown ? evidence : 'none',
    },
  };
}
