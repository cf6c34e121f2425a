/*
 * Holds the texts of the pages around help and settings: questions and answers, the article about
 * the app, notices, language and data sync. Each page has a Chinese table and an English one typed
 * from it. Most entries are fixed; the few functions only place a count, a date or a name into a
 * sentence. Two tables nest button texts under keys for the kind of target, and those keys are
 * codes, not words to translate.
 */
import { type Texts } from './texts';

/**
 * The keys of linkDefault must stay the same in both languages; only the texts beside them are
 * translated. Some differ in wording, too: scan_inventory speaks of taking stock in Chinese and of
 * adding books in English.
 */
export const faqPageZh = {
  title: '常见问题',
  searchPlaceholder: '搜一搜，比如「套装」「邀请」',
  all: '全部',
  allQuestions: '全部问题',
  // Zero would read as “搜到 0 条”; the friendlier words for an empty result are in noMatch.
  searchCount: (count: number) => `搜到 ${count} 条`,
  noMatch: '没搜到。换个说法试试，或者直接告诉我们',
  none: '这里还没有问题',
  loadFailed: '没连上，稍后再试',
  gone: '这条问题已经不在了',
  related: '相关问题',
  notFound: '没找到答案？',
  stillStuck: '还是没解决？',
  feedback: '问题反馈',
  voteAsk: '这条解决你的问题了吗？',
  voteYes: '解决了',
  voteNo: '没解决',
  voteThanks: '谢谢，已记下',
  voteSorry: '抱歉没帮上。说说卡在哪儿？',
  voteFail: '没记上，稍后再试',
  linkDefault: {
    reports: '去问题反馈',
    family: '打开家庭页',
    scan_read: '去扫码阅读',
    scan_inventory: '去盘点藏书',
    scan_checkin: '去连续打卡',
    import: '去导入藏书',
    discover_lists: '去发现书单',
    wishlist: '打开想读清单',
    milestones: '看看徽章册',
    data_sync: '打开数据与同步',
    language: '打开语言设置',
  },
};

export const faqPageEn: Texts<typeof faqPageZh> = {
  title: 'FAQ',
  searchPlaceholder: 'Search, e.g. "box set" or "invite"',
  all: 'All',
  allQuestions: 'All questions',
  // “found” fits one and many alike, so no plural is needed here.
  searchCount: (count) => `${count} found`,
  noMatch: 'Nothing found. Try other words, or just tell us',
  none: 'No questions here yet',
  loadFailed: "Couldn't connect. Try again later",
  gone: 'This question is no longer here',
  related: 'Related',
  notFound: "Didn't find it?",
  stillStuck: 'Still stuck?',
  feedback: 'Send feedback',
  voteAsk: 'Did this answer your question?',
  voteYes: 'Yes',
  voteNo: 'No',
  voteThanks: 'Thanks for letting us know',
  voteSorry: "Sorry it didn't help. What's missing?",
  voteFail: "Couldn't save that. Try again later",
  linkDefault: {
    reports: 'Send feedback',
    family: 'Open family',
    scan_read: 'Scan to read',
    scan_inventory: 'Add books',
    scan_checkin: 'Log reads',
    import: 'Import books',
    discover_lists: 'Discover lists',
    wishlist: 'Open wishlist',
    milestones: 'See badges',
    data_sync: 'Open data & sync',
    language: 'Open language',
  },
};

/**
 * The line about the account exists twice: mpSubNamed needs the account's name, and mpSub does
 * without it.
 */
export const aboutPageZh = {
  kicker: '关于蓝鹊小屋',
  readMinutes: (minutes: number) => `约 ${minutes} 分钟读完`,
  loadFailed: '没连上，稍后再试',
  gone: '这篇文章暂时下线了',
  mpTitle: '在公众号读这篇',
  mpSub: '公众号里还有它后来的故事。',
  mpSubNamed: (account: string) => `「${account}」里还有它后来的故事。`,
  mpOpen: '打开文章',
  openFail: '打不开这篇文章',
  toTop: '回到顶部',
};

export const aboutPageEn: Texts<typeof aboutPageZh> = {
  kicker: 'About Wrenfold',
  // “min” does not change with the number, so 1 and 5 both read well.
  readMinutes: (minutes) => `${minutes} min read`,
  loadFailed: "Couldn't connect. Try again later",
  gone: 'This article is offline for now',
  mpTitle: 'Read it on WeChat',
  mpSub: 'There is more of the story on our WeChat account.',
  mpSubNamed: (account) => `There is more of the story on "${account}".`,
  mpOpen: 'Open article',
  openFail: "Couldn't open the article",
  toTop: 'Back to top',
};

/**
 * defaultButton is keyed by what a notice leads to. A new kind of target needs a text in both
 * languages.
 */
export const messagesZh = {
  pinTag: '公告',
  // The date is a finished text and goes in unchanged, so it must already be written in the
  // reader's language.
  pinUntil: (date: string) => `公告 · ${date} 截止`,
  defaultButton: {
    article: '看全文',
    web: '打开看看',
    book: '看看这本书',
    list: '看书单',
    faq: '看这条问答',
    faqList: '看常见问题',
    about: '关于蓝鹊小屋',
    page: '去看看',
  },
};

export const messagesEn: Texts<typeof messagesZh> = {
  pinTag: 'Notice',
  pinUntil: (date) => `Notice · until ${date}`,
  defaultButton: {
    article: 'Read more',
    web: 'Open',
    book: 'See the book',
    list: 'See the list',
    faq: 'Read the answer',
    faqList: 'See FAQ',
    about: 'About Wrenfold',
    page: 'Take a look',
  },
};

/**
 * The title and the first section carry the word “Language” even in Chinese, so that someone who
 * reads no Chinese can still find the setting. The line break in footer is part of the text and
 * parts two statements.
 */
export const languagePageZh = {
  title: '语言 Language',
  uiSection: '界面语言 Language',
  uiCaption: '按钮、标题等固定文案，以及详情页里 AI 写的简介和评估',
  coreadSection: '阅读语言',
  coreadCaption: '阅读模式技巧卡里念给孩子听的那句话用什么语言；给家长看的说明始终跟界面语言',
  autoSub: '英文原版书用英文问，中文书用中文问（推荐）',
  footer: '还没有译文的内容显示原文。\n书名与作者始终显示原版，不翻译。',
};

/**
 * The section names are written in capitals in the text itself. Here, as on the sync page, a new
 * section has to be typed the same way to match.
 */
export const languagePageEn: Texts<typeof languagePageZh> = {
  title: 'Language',
  uiSection: 'INTERFACE LANGUAGE',
  uiCaption: 'Buttons, titles and fixed copy, plus AI summaries and evaluations on book pages',
  coreadSection: 'READING LANGUAGE',
  coreadCaption:
    'Language of the line you read to your child in each reading-mode tip; the guidance around it always follows the interface language',
  autoSub: 'English books get English prompts, Chinese books Chinese (recommended)',
  footer:
    'Anything not yet translated shows in its original language.\nTitles and authors are never translated.',
};

export const syncPageZh = {
  title: '数据同步',
  statusSection: '同步状态',
  localSection: '本机数据',
};

/**
 * “THIS PHONE” is narrower than the Chinese, which speaks of the local device.
 */
export const syncPageEn: Texts<typeof syncPageZh> = {
  title: 'Data sync',
  statusSection: 'SYNC STATUS',
  localSection: 'THIS PHONE',
};
