import { strings, type UiStrings } from '@/strings';

/** Why a book has no name or evaluation: the service writes these texts into `ai_error`. */
const SERVICE_TEXTS = {
  notFound: '没查到书目信息，请拍封面或手动录入',
  notBook: '这不像图书的条码，可以拍封面或手动录入',
  proposal: 'AI 找到一个可能的书名，等你确认',
  failed: '分析时出错了，可以再试一次',
};

export type AiError = keyof typeof SERVICE_TEXTS;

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
