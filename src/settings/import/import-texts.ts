import { errorText } from '@/api/errors';
import { type UiStrings } from '@/strings';

type ImportTexts = UiStrings['importPage'];

const entry = (texts: Record<string, string>, key: string): string | undefined =>
  Object.hasOwn(texts, key) ? texts[key] : undefined;

/**
 * The text for an error of the import. For a problem with the file, the service only sends a key.
 */
export function importErrorText(t: ImportTexts, error: unknown): string {
  const key = error instanceof Error ? error.message : String(error);
  return entry(t.errors, key) ?? errorText(error);
}

export const reasonText = (t: ImportTexts, reason: string | null): string =>
  entry(t.reasons, reason ?? '') ?? '';
