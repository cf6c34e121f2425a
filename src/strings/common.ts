/*
 * Provides the short words used across the interface: button labels, quotation marks, separators,
 * tab names and the brand line. Punctuation is part of the vocabulary, so code that joins texts
 * can take `quoted`, `listSep` and `colon` from here and get the right marks for the language.
 */
import { PENDING_TITLE } from '@/lib/book-title';

import { bookPageEn } from './book-page';
import { qtitle } from './format';
import { type Texts } from './texts';

export const commonZh = {
  cancel: '取消',
  ok: '确定',
  save: '保存',
  submit: '提交',
  del: '删除',
  edit: '编辑',
  done: '完成',
  back: '返回',
  quoted: (text: string) => `「${text}」`,
  bookTitle: qtitle,
  listSep: '、',
  colon: '：',
  scrollMore: '向下滑动查看更多',
};

export const commonEn: Texts<typeof commonZh> = {
  cancel: 'Cancel',
  ok: 'OK',
  save: 'Save',
  submit: 'Submit',
  del: 'Delete',
  edit: 'Edit',
  done: 'Done',
  back: 'Back',
  // Curly quotes take the place of the Chinese corner brackets; the text itself is not changed.
  quoted: (text) => `“${text}”`,
  // A book still without a title carries PENDING_TITLE as its title. Printed as it is, that
  // placeholder would land in an English sentence, so it is exchanged for the pending badge's text
  // first. The comparison is exact: a title that merely contains the placeholder is shown
  // unchanged.
  bookTitle: (title) => `“${title === PENDING_TITLE ? bookPageEn.badgePending : title}”`,
  listSep: ', ',
  colon: ': ',
  scrollMore: 'Scroll for more',
};

export const tabsZh = {
  shelf: '阅读',
  plan: '挑书',
  logs: '记录',
  settings: '设置',
};

export const tabsEn: Texts<typeof tabsZh> = {
  shelf: 'Read',
  plan: 'Picks',
  logs: 'Log',
  settings: 'Settings',
};

export const brandZh = {
  slogan: '翻开刚刚好的那本书',
  copyright: (year: number) => `© ${year} Wrenfold`,
};

export const brandEn: Texts<typeof brandZh> = {
  slogan: 'Know your kid. Know your shelf.',
  copyright: (year) => `© ${year} Wrenfold`,
};
