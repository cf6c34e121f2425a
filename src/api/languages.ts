import { kvGet, kvSet } from '@/store/kv';
import { setCurrentUiLang, strings, type UiStrings } from '@/strings';

export type UiLang = 'zh' | 'en';
/** The language of the line in a tip that is read to the child; `auto` is the book's own. */
export type ContentLang = UiLang | 'auto';

interface LangPrefs {
  uiLang: UiLang;
  contentLang: ContentLang;
}

/** Reads the stored languages, and switches the app's texts to the chosen one. */
export async function getLangPrefs(): Promise<LangPrefs> {
  const [ui, content] = await Promise.all([kvGet('ui_lang'), kvGet('content_lang')]);
  const uiLang = ui === 'en' ? 'en' : 'zh';
  setCurrentUiLang(uiLang);
  return { uiLang, contentLang: content === 'en' || content === 'zh' ? content : 'auto' };
}

export async function setUiLang(lang: UiLang): Promise<void> {
  await kvSet('ui_lang', lang);
  setCurrentUiLang(lang);
}

export const setContentLang = (lang: ContentLang): Promise<void> => kvSet('content_lang', lang);

/** The app's texts in the user's language, for code that belongs to no screen, such as notices. */
export async function userStrings(): Promise<UiStrings> {
  const prefs = await getLangPrefs().catch(() => null);
  return strings(prefs?.uiLang);
}
