/** Screen readers choose their voice by it, and browsers their glyphs and their offer to translate. */
export const setPageLanguage = (lang: string): void =>
  void (document.documentElement.lang = lang === 'zh' ? 'zh-CN' : lang);
