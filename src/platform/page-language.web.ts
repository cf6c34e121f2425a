/**
 * Screen readers choose their voice by the page's language. By it, browsers choose the shapes of
 * Chinese characters and whether to offer a translation.
 */
export const setPageLanguage = (lang: string): void =>
  void (document.documentElement.lang = lang === 'zh' ? 'zh-CN' : lang);
