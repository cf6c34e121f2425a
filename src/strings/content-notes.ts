/*
 * Contains the texts about risk notes on a book: the state of a check, where a note came from, the
 * help page, the form for adding a note, and the messages while checks run and when they end.
 * Separate tables name the categories, describe them, and give the answers on how and how widely
 * something appears. These are linked only by their keys: a category key finds its name in one
 * table and its description in another.
 */
import { qtitle } from './format';
import { type Texts } from './texts';

/**
 * `unknown`, `unknownThin`, `clear` and `clearPages` must stay distinct: not checked, checked with
 * too little to go on, nothing found in public sources, and nothing found on the photographed
 * pages only. Merging them would claim more than was looked at.
 */
export const contentNotesZh = {
  title: '风险提示',
  caption: '家长可能想先知道的内容：吓人的画面、死亡、霸凌',
  unknown: '这本书还没查过',
  unknownThin: '查过了，但公开资料太少，没法判断',
  thinShoot: '拍几页内页，让 AI 进一步判断',
  thinReading: '正在读内页，读完会重新判断',
  supplement: '现在查',
  supplementing: '查询中…',
  clear: '公开书评和其他家长的报告里，没找到需要注意的内容。',
  clearPages: '拍到的几页里没有需要注意的内容，其他页没看过。',
  // Takes a readable label, not a source key. from(sourceLabel.publisher) gives '来自出版社', while
  // passing 'publisher' itself would put the key on the screen.
  from: (label: string) => `来自${label}`,
  sourceLabel: {
    review: '读者书评',
    publisher: '出版社',
    parent_report: '家长报告',
    pages: '内页',
    ai: '人工智能',
  },
  verdict: {
    clear: '未见提示',
    // Chinese needs no plural form, so the number is simply put in front. An empty result has its
    // own text in `clear`.
    notify: (count: number) => `${count} 条提示`,
  },
  addLink: '补充一条',
  help: {
    title: '怎么看风险提示',
    statusHead: '右上角的状态',
    statusClear: '查过了，公开资料里没找到',
    statusNotify: 'N 条提示',
    statusNotifyDesc: '有值得先知道的内容，一条条列出来',
    tagsHead: '九个类别',
    disclaimerPrefix: '风险提示来自公开书评和其他家长的报告。可能有部分风险暂未列出，可以',
    disclaimerLink: '点击这里补充',
    disclaimerSuffix: '。',
    ok: '知道了',
  },
  report: {
    title: '补充一条风险提示',
    desc: '书里有什么，是读之前最好先知道的？',
    whichTag: '属于哪一类',
    whereHead: '在书里哪儿',
    howHead: '画出来了吗',
    scopeHead: '占多少篇幅',
    optional: '选填',
    needTag: '先选一个类别',
    wherePh: '比如：第 12 页、快结尾的地方',
    moreHead: '再说两句',
    remarkPh: '书里是怎么写、怎么画的',
    photoBtn: '拍那页',
    photoAdded: '已拍',
    photoHint: '照片只用来核对，不会公开。',
  },
  task: (count: number) => `正在查 ${count} 本的风险提示`,
  // qtitle adds the title marks, so the title is passed in bare; one that already has them would
  // be marked twice.
  done: (title: string) => `${qtitle(title)}的风险提示查好了`,
  doneDetail: (count: number) => `找到 ${count} 条提示`,
  doneNone: '公开资料里没找到需要注意的内容',
  gaveUp: (title: string) => `${qtitle(title)}的风险提示还没查回来`,
  quota: '这个小时的额度用完了，晚点再试',
  alreadyToast: '这本书已经查过了',
  runningToast: '这本书正在重新分析，完成后风险提示会一起更新',
};

/**
 * The disclaimer is one sentence in three pieces, with the middle one as the link. The space after
 * the dash in `disclaimerPrefix` therefore belongs to the sentence; without it the link would
 * stick to the dash.
 */
export const contentNotesEn: Texts<typeof contentNotesZh> = {
  title: 'Risk notes',
  caption: 'Things parents may want to know first: scary art, death, bullying',
  unknown: 'Not checked yet',
  unknownThin: 'Checked, but too little is published to tell',
  thinShoot: 'Photograph a few pages for a closer look',
  thinReading: 'Reading your pages — it will be re-checked',
  supplement: 'Check now',
  supplementing: 'Checking…',
  clear: 'Nothing flagged in public reviews or parent reports.',
  clearPages: 'Nothing on the photographed pages. The others weren’t checked.',
  from: (label) => `Source: ${label}`,
  sourceLabel: {
    review: 'Reader reviews',
    publisher: 'Publisher',
    parent_report: 'Parent reports',
    pages: 'Inside pages',
    ai: 'AI',
  },
  verdict: {
    clear: 'None found',
    // The 's' is added above 1: one gives '1 note' and three give '3 notes'.
    notify: (count) => `${count} note${count > 1 ? 's' : ''}`,
  },
  addLink: 'Add a note',
  help: {
    title: 'Reading risk notes',
    statusHead: 'The status in the corner',
    statusClear: 'Checked — nothing found in public sources',
    statusNotify: 'N notes',
    statusNotifyDesc: 'Something worth knowing first, listed one by one',
    tagsHead: 'The nine categories',
    disclaimerPrefix:
      'Risk notes come from public reviews and other parents’ reports. Some risks may not be listed yet — ',
    disclaimerLink: 'add one here',
    disclaimerSuffix: '.',
    ok: 'Got it',
  },
  report: {
    title: 'Add a risk note',
    desc: 'Read something that is better known beforehand? Say where it is.',
    whichTag: 'Which category',
    whereHead: 'Where in the book',
    howHead: 'Illustrated?',
    scopeHead: 'How much of the book',
    optional: 'optional',
    needTag: 'Pick a category first',
    wherePh: 'Chapter 7 / the ending / page 12',
    moreHead: 'Anything else',
    remarkPh: 'How your child reacted, or which part stood out',
    photoBtn: 'Photo of the page',
    photoAdded: 'Added',
    photoHint: 'Used only for checking. Never shown to others.',
  },
  // Here the count is of books being checked, not of notes found, so 2 gives 'Checking risk notes
  // for 2 books'.
  task: (count) => `Checking risk notes for ${count} book${count > 1 ? 's' : ''}`,
  // The quotation marks are part of the template, so the title is passed without any.
  done: (title) => `Risk notes for "${title}" are in`,
  doneDetail: (count) => `${count} note${count > 1 ? 's' : ''} found`,
  doneNone: 'Nothing flagged in public reviews',
  // Says that the result is still outstanding, not that the book is clear, which keeps it apart
  // from `doneNone`.
  gaveUp: (title) => `The risk-note check for "${title}" hasn't come back yet`,
  quota: 'This hour’s allowance is used up — try again later',
  alreadyToast: 'This book has already been checked',
  runningToast: 'This book is being re-analyzed — risk notes will update when it’s done',
};

/**
 * The help page announces nine categories in `tagsHead`, in both languages, and there are nine
 * keys here. Adding or removing one means changing that heading and the descriptions in
 * contentTagDescZh too.
 */
export const contentTagsZh = {
  scary: '恐怖与惊吓',
  violence: '暴力与伤害',
  death_loss: '死亡与丧失',
  sexual_romance: '性与情感',
  language: '污言秽语',
  hard_reality: '现实创伤',
  risky_behavior: '危险行为',
  values: '价值观争议',
  accuracy: '知识点存疑',
};

export const contentTagsEn: Texts<typeof contentTagsZh> = {
  scary: 'Scary & frightening',
  violence: 'Violence & injury',
  death_loss: 'Death & loss',
  sexual_romance: 'Sex & romance',
  language: 'Strong language',
  hard_reality: 'Real-world trauma',
  risky_behavior: 'Risky behavior',
  values: 'Contested values',
  accuracy: 'Questionable facts',
};

/**
 * Must have the same keys as contentTagsZh, though the types don't enforce it. `accuracy` also
 * draws a limit: statements simplified for children do not count as wrong.
 */
export const contentTagDescZh = {
  scary: '吓人的插图、怪物、悬疑气氛',
  violence: '打斗、受伤、武器',
  death_loss: '亲人或宠物离世、分离',
  sexual_romance: '亲吻、早恋、身体与生育话题',
  language: '脏话、骂人的话',
  hard_reality: '战争、灾难、虐待、重病',
  risky_behavior: '孩子可能模仿的危险举动，如玩火、离家',
  values: '家长看法不一的话题，如性别角色、宗教',
  accuracy: '讲错了、已过时，或把还没定论的说成定论；为孩子简化的说法不算',
};

/**
 * `language` means swearing and name-calling here, unlike the ability of the same key in the book
 * vocabulary, so the two tables cannot stand in for each other.
 */
export const contentTagDescEn: Texts<typeof contentTagDescZh> = {
  scary: 'Scary illustrations, monsters, a tense mood',
  violence: 'Fighting, injury, weapons',
  death_loss: 'A relative or pet dying, separation',
  sexual_romance: 'Kissing, early romance, bodies and where babies come from',
  language: 'Swearing, name-calling',
  hard_reality: 'War, disaster, abuse, serious illness',
  risky_behavior: 'Dangerous things a child might copy, like playing with fire or running away',
  values: 'Topics parents disagree on, like gender roles or religion',
  accuracy:
    'Facts that are wrong, outdated, or still debated but stated as settled. Simplifying for kids doesn’t count',
};

/**
 * The two possible answers to the form's `howHead` question, whether the content is drawn or only
 * told in words.
 */
export const contentHowZh = {
  illustrated: '有插图',
  text_only: '只有文字',
};

export const contentHowEn: Texts<typeof contentHowZh> = {
  illustrated: 'Illustrated',
  text_only: 'Text only',
};

/**
 * Answers to the form's `scopeHead` question: a single place in the book, or something that runs
 * through all of it.
 */
export const contentScopeZh = {
  single_scene: '只是一处',
  recurring: '贯穿全书',
};

export const contentScopeEn: Texts<typeof contentScopeZh> = {
  single_scene: 'One scene',
  recurring: 'Throughout',
};
