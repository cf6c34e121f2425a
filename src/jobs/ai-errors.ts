import { strings, type UiStrings } from '@/strings';

/** What the service writes into `ai_error`. */
const SERVICE_TEXTS = strings('zh').aiErrors;

type AiError = keyof typeof SERVICE_TEXTS;

export const isAiError = (text: string | null | undefined, error: AiError): boolean =>
  text?.trim() === SERVICE_TEXTS[error];

/**
 * The service's text in the user's language. A text that isn't in the list is left unchanged if the
 * app is in Chinese, and replaced by a general one in other languages.
 */
export function aiErrorText(text: string, t: UiStrings): string {
  const known = (Object.keys(SERVICE_TEXTS) as AiError[]).find((error) => isAiError(text, error));
  if (known) return t.aiErrors[known];
  return t === strings('zh') ? text : t.aiErrors.generic;
}
