import { type BookInsight, hasTranslation } from '@/lib/insight';
import { currentUiLang } from '@/strings';

/** How long a finished evaluation waits for its translation before the user is told of it. */
const TRANSLATION_MS = 60_000;

/**
 * Whether the user can be told of an evaluation that was first seen at `since`: it is translated,
 * or has waited long enough for its translation.
 */
export const isReadable = (insight: BookInsight | null, since?: number): boolean =>
  hasTranslation(insight, currentUiLang()) ||
  (since !== undefined && Date.now() - since >= TRANSLATION_MS);
