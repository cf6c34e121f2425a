import { type BookInsight, hasTranslation } from '@/lib/insight';
import { currentUiLang } from '@/strings';

/** A finished evaluation waits so long for its translation. */
const TRANSLATION_MS = 60_000;

/** Whether an evaluation that was first seen at `since` can be told of, translated or not. */
export const isReadable = (insight: BookInsight | null, since?: number): boolean =>
  hasTranslation(insight, currentUiLang()) ||
  (since !== undefined && Date.now() - since >= TRANSLATION_MS);
