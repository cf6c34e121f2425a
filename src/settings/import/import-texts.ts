import { errorText } from '@/api/errors';
import { type UiStrings } from '@/strings';

type ImportTexts = UiStrings['importPage'];

const entry = (texts: Record<string, string>, key: string): string | undefined =>
  Object.hasOwn(texts, key) ? texts[key] : undefined;

/** The service names what is wrong with a file by a key. */
export function importErrorText(t: ImportTexts, error: unknown): string {
  const key = error instanceof Error ? error.message : String(error);
  return entry(t.errors, key) ?? errorText(error);
}

export const reasonText = (t: ImportTexts, reason: string | null): string =>
  entry(t.reasons, reason ?? '') ?? '';
