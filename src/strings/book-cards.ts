/*
 * Supplies the Chinese and English wording for the cards about a book: missing analysis, books for
 * adults, series, storage place, feedback from parents, weekly reading goals and the family's own
 * copy. The Chinese object of each pair fixes the keys and parameters that the English one must
 * follow. Several texts are fragments meant to be combined, so spaces, separators and letter case
 * are part of the wording. In lines built from optional parts, joined puts the pieces together.
 */
import { joined, qtitle } from './format';
import { type Texts } from './texts';

export const notAnalyzedCardZh = {
  title: '还没有 AI 评估',
  body: '分析后会有适读年龄、能力评估和共读建议。',
  action: '开始分析',
  sheetSub: '选一种分析方式',
  pagesLabel: '拍几页正文再分析',
  pagesSub: '书在手边就拍 4~10 页，评得更准',
  webLabel: '直接联网分析',
  webSub: '搜公开书评和资料，一两分钟',
};

export const notAnalyzedCardEn: Texts<typeof notAnalyzedCardZh> = {
  title: 'No AI evaluation yet',
  body: 'Analyse it to get a reading age, developmental profile and shared-reading prompts.',
  action: 'Analyse',
  sheetSub: 'Choose how to analyse it',
  pagesLabel: 'Snap a few pages first',
  pagesSub: 'Book in hand? Take 4–10 pages for a sharper evaluation',
  webLabel: 'Analyse from online sources',
  webSub: 'Searches public reviews and info, a minute or two',
};

export const adultCardZh = {
  title: '像是给大人读的书',
  body: '所以没做儿童阅读评估。孩子要读的话，可以照样评估。',
  action: '照样评估',
};

export const adultCardEn: Texts<typeof adultCardZh> = {
  title: 'Looks like a book for grown-ups',
  body: "So we skipped the children's reading evaluation. If your child is reading it, you can still evaluate it.",
  action: 'Evaluate anyway',
};

export const seriesCardZh = {
  title: (series: string) => `${qtitle(series)}系列`,
  // The arguments are not in the order in which they are shown: the catalog count comes last but
  // is printed first. All three are numbers, so the compiler cannot notice a swap. In English,
  // sub(3, 2, 12) gives "12 in our catalog · 3 at home · 2 read".
  sub: (atHome: number, read: number, inCatalog: number) =>
    `库里收录 ${inCatalog} 本 · 家里有 ${atHome} 本 · 读过 ${read} 本`,
  // For a series whose full length is known. The total comes first here, unlike in sub, where the
  // catalog count is last. When position is missing, null or 0, the && passes that value on in
  // place of a text, so joined has to cope with an entry that is not a string.
  subFull: (total: number, atHome: number, read: number, position?: number | null) =>
    joined([
      position && `这是第 ${position} 本`,
      `全套 ${total} 本`,
      `家里有 ${atHome} 本`,
      `读过 ${read} 本`,
    ]),
  pos: (n: number) => `第 ${n} 本`,
  notInCatalog: '库里还没有',
  read: '读过',
  more: (count: number) => `看全部 ${count} 本`,
  // The count is what is still left to load, whereas more takes the size of the whole list.
  loadAll: (count: number) => `更多（还有 ${count} 本）`,
};

export const seriesCardEn: Texts<typeof seriesCardZh> = {
  title: (series) => `The ${series} series`,
  sub: (atHome, read, inCatalog) =>
    `${inCatalog} in our catalog · ${atHome} at home · ${read} read`,
  subFull: (total, atHome, read, position) =>
    joined([
      position && `Book ${position}`,
      `${total} in the series`,
      `${atHome} at home`,
      `${read} read`,
    ]),
  pos: (n) => `Book ${n}`,
  notInCatalog: 'Not in our catalog yet',
  read: 'Read',
  more: (count) => `See all ${count}`,
  loadAll: (count) => `More (${count} left)`,
};

/**
 * The set texts are for volumes kept in different places, and the vol texts for a set whose other
 * volumes have no place yet. Some of them are the same in Chinese but differ in English ("Move the
 * whole set here?" and "Whole set here?"), so the keys cannot be merged.
 */
export const locScopeZh = {
  setTitle: '整套都放这里？',
  setBody: (count: number) => `有 ${count} 册单独放在别处。`,
  setAll: '整套都放这里',
  setKeep: '那几册不动',
  volTitle: '整套都放这里？',
  volBody: '这套书的其他分册还没记位置。',
  volSelf: '只记这一册',
  volAll: '整套都放这里',
  // The count is the number of places. With one place or none there is no split to report, so the
  // text says instead that some volumes have no recorded place.
  splitLabel: (count: number) => (count > 1 ? `分在 ${count} 处` : '部分分册没记'),
  // One piece of a list that is put together with splitJoin, which holds each language's own
  // separator. In English, two places and a remainder can read "Shelf (3), Box (2), 1 not
  // recorded", the last piece coming from splitUnset.
  splitPart: (place: string, count: number) => `${place}（${count} 册）`,
  splitUnset: (count: number) => `${count} 册没记`,
  splitJoin: '、',
};

export const locScopeEn: Texts<typeof locScopeZh> = {
  setTitle: 'Move the whole set here?',
  setBody: (count) =>
    count === 1 ? '1 volume is kept somewhere else.' : `${count} volumes are kept somewhere else.`,
  setAll: 'Whole set',
  setKeep: 'Leave those',
  volTitle: 'Whole set here?',
  volBody: 'The other volumes in this set have no spot yet.',
  volSelf: 'Just this one',
  volAll: 'Whole set',
  splitLabel: (count) => (count > 1 ? `In ${count} spots` : 'Some not recorded'),
  splitPart: (place, count) => `${place} (${count})`,
  splitUnset: (count) => `${count} not recorded`,
  splitJoin: ', ',
};

export const ageRealZh = {
  toggleTitle: '来自家长的反馈',
  medianLine: '实际中位年龄',
  basedOn: (count: number) => `基于 ${count} 位用户的打卡记录`,
  helpTitle: '这部分数据是怎么来的',
  helpBody:
    '各家打卡的日期减去孩子的生日，按岁聚合。同一个孩子读很多遍也只算一个样本，取首读时的月龄。\n\n「很喜欢」/「一般」/「不感兴趣」的比例取每个孩子最近一次的选择——第一遍嫌闷、第三遍上瘾是绘本的常态。孩子自己在平板上说过的，以孩子说的为准。\n\n性别来自家长在孩子档案里选填的那一项，人数够了才能分开看。\n\n全部匿名，不包含任何家庭的具体记录。',
  // The group is a noun phrase such as the result of bandYear or bandAll. With bandYear(4) and 60,
  // the English text is "60% of kids aged 4–5 loved it", which is why the English bands start in
  // lower case.
  reactionLine: (group: string, percent: number) => `${group}里 ${percent}% 标了「很喜欢」`,
  // Names a band one year wide by its lower age, so 4 gives 4–5.
  bandYear: (age: number) => `${age}–${age + 1} 岁的孩子`,
  bandAll: '所有读过的孩子',
  genderAll: '全部',
  genderGirl: '女孩',
  genderBoy: '男孩',
  genderUnknown: (percent: number) => `未填 ${percent}%`,
  medianGirl: '女孩的中位年龄',
  medianBoy: '男孩的中位年龄',
  basedOnGirls: (count: number) => `其中 ${count} 位女孩`,
  basedOnBoys: (count: number) => `其中 ${count} 位男孩`,
};

export const ageRealEn: Texts<typeof ageRealZh> = {
  toggleTitle: 'Feedback from parents',
  medianLine: 'Median age in practice',
  basedOn: (count) => `Based on ${count} logged reader${count > 1 ? 's' : ''}`,
  helpTitle: 'Where this data comes from',
  helpBody:
    "Each family's log date minus their child's birthday, bucketed by year. One child counts once no matter how many re-reads — we take the age at first read.\n\nThe loved / OK / not-interested split uses each child's most recent answer; loving a book on the third read is normal. When a child answered on their own tablet, their answer wins.\n\nGender is the optional field parents fill in on the child's profile; it can be split out once there are enough readers.\n\nFully anonymous, no individual records.",
  reactionLine: (group, percent) => `${percent}% of ${group} loved it`,
  bandYear: (age) => `kids aged ${age}–${age + 1}`,
  bandAll: 'all logged readers',
  genderAll: 'All',
  genderGirl: 'Girls',
  genderBoy: 'Boys',
  genderUnknown: (percent) => `Not set ${percent}%`,
  medianGirl: 'Median age, girls',
  medianBoy: 'Median age, boys',
  basedOnGirls: (count) => `${count} of them girls`,
  basedOnBoys: (count) => `${count} of them boys`,
};

/**
 * The week and ring texts carry the same numbers, done before goal, but are laid out differently.
 * The Chinese ring texts drop the spaces around the slash, and the English ones break into two
 * lines, so one cannot stand in for the other.
 */
export const readPageZh = {
  weekCount: (done: number, goal: number) => `本周读了 ${done} / ${goal} 次`,
  weekMinutes: (done: number, goal: number) => `本周 ${done} / ${goal} 分钟`,
  ringCount: (done: number, goal: number) => `本周读了 ${done}/${goal} 次`,
  ringMinutes: (done: number, goal: number) => `本周 ${done}/${goal} 分钟`,
  monthCount: (count: number) => `本月 ${count} 次`,
};

export const readPageEn: Texts<typeof readPageZh> = {
  weekCount: (done, goal) => `${done}/${goal} reads this week`,
  weekMinutes: (done, goal) => `${done}/${goal} min this week`,
  ringCount: (done, goal) => `${done}/${goal} reads\nthis week`,
  ringMinutes: (done, goal) => `${done}/${goal} min\nthis week`,
  monthCount: (count) => `${count} this month`,
};

/**
 * The keys of forms and formsLong are the same three, so one form value finds both its short and
 * its explained name. A new form needs an entry in both maps and in both languages.
 */
export const myCopyZh = {
  label: '我家这本',
  change: '改',
  follow: '按书目记录',
  sheetTitle: '我家这本是什么样的？',
  sheetDesc:
    '官方书目是一回事，你家那本可能是另一个版本。这里改的只影响你家看到的：共读页按它决定要不要出生词页。',
  formTitle: '正文',
  langTitle: '语种',
  forms: {
    printed: '有字',
    wordless: '无字书',
    added_text: '加字版',
  },
  formsLong: {
    printed: '有字（正文印在书上）',
    wordless: '无字书（只有图，没有正文）',
    added_text: '加字版（国内套装给无字书加印的正文）',
  },
  // Takes the finished name of the form, not its key. The language may be missing or null and is
  // handed to joined as it is.
  value: (form: string, language?: string | null) => joined([form, language]),
  overridden: '你家标的',
};

export const myCopyEn: Texts<typeof myCopyZh> = {
  label: 'Our copy',
  change: 'Edit',
  follow: 'Same as the catalogue',
  sheetTitle: 'What is your copy like?',
  sheetDesc:
    'The catalogue describes the official edition; your copy may differ. This only changes what your family sees — the reading page uses it to decide whether to show the words tab.',
  formTitle: 'Text',
  langTitle: 'Language',
  forms: {
    printed: 'With text',
    wordless: 'Wordless',
    added_text: 'Text added',
  },
  formsLong: {
    printed: 'With text (printed in the book)',
    wordless: 'Wordless (pictures only)',
    added_text: 'Text added (Chinese-market reprint of a wordless book)',
  },
  value: (form, language) => joined([form, language]),
  overridden: 'Set by your family',
};
