/**
 * Screen readers choose their voice by the page's language. Browsers also use it to choose the
 * shapes of Chinese characters, and to decide whether to offer a translation.
 */
export const setPageLanguage = (lang: string): void =>
  void (document.documentElement.lang = lang === 'zh' ? 'zh-CN' : lang);
