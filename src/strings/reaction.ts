/*
 * Supplies the wording for noting how a book went down with a child or adult, in Chinese and
 * English. The Chinese table of a pair comes first, and its inferred type, passed through Texts,
 * types the English one. Entries are plain strings or functions that set a name, date or count
 * into a sentence. No language is chosen here: both tables are exported and the importer picks.
 */
import type { Texts } from './texts';

export const reactionZh = {
  // `||` lets an empty name fall back too: '' and null both give 孩子读完的反应是？.
  askTitle: (child?: string | null) => `${child || '孩子'}读完的反应是？`,
  askSub: '点一下就好，记下 TA 喜欢什么',
  askTitleSelf: '你觉得这本怎么样？',
  askLikeChild: '你喜欢这本书吗？',
  whyChild: '为什么？可以选好几个',
  notLikeChild: '不喜欢',
  askSubSelf: '点一下就好',
  loved: '很喜欢',
  neutral: '一般',
  notInterested: '不感兴趣',
  privacy: '只以匿名数字进入统计，不会带你家任何信息',
  skip: '跳过，回到书架',
  expand: '说说为什么',
  inlineOptional: '选填',
  whyLabel: '为什么？',
  whyMulti: '可多选',
  notePh: '补一句评价…',
  done: '完成',
  skipRating: '跳过',
  // The count shows from the second reading on: 1 gives 已记录, 2 gives 已记录 · 第 2 次读.
  loggedTitle: (count: number) => (count > 1 ? `已记录 · 第 ${count} 次读` : '已记录'),
  savedToast: '已更新反应',
  myUnset: '还没记',
};

export const reactionEn: Texts<typeof reactionZh> = {
  // With no name the whole sentence changes, where the Chinese puts in a general word for the
  // child.
  askTitle: (child) => (child ? `How did ${child} like it?` : 'How did it go?'),
  askSub: 'One tap notes what they enjoy',
  askTitleSelf: 'What did you think?',
  askLikeChild: 'Did you like this book?',
  whyChild: 'Why? Pick as many as you like',
  notLikeChild: "Didn't like it",
  askSubSelf: 'Just one tap',
  loved: 'Loved it',
  neutral: 'It was OK',
  notInterested: 'Not interested',
  privacy: 'Only anonymous numbers go into the stats — nothing about your family',
  skip: 'Skip, back to shelf',
  expand: 'Tell us why',
  inlineOptional: 'Optional',
  whyLabel: 'Why?',
  whyMulti: 'Pick any',
  notePh: 'Add a line of review…',
  done: 'Done',
  skipRating: 'Skip',
  loggedTitle: (count) => (count > 1 ? `Logged · read #${count}` : 'Logged'),
  savedToast: 'Reaction updated',
  myUnset: 'Not set',
};

export const reactionTagsZh = {
  reread: '主动要求再读一遍',
  art: '画面吸引人',
  asks: '一直在提问',
  hard: '文字偏难',
  distracted: '读到一半走神',
};

export const reactionTagsEn: Texts<typeof reactionTagsZh> = {
  reread: 'Asked to read it again',
  art: 'Loved the pictures',
  asks: 'Kept asking questions',
  hard: 'Text felt hard',
  distracted: 'Drifted off halfway',
};

/**
 * art, reread and hard are keys of reactionTagsZh as well, with other wording, so a key alone
 * doesn't tell which table to read.
 */
export const reactionTagsChildZh = {
  story: '故事好看',
  art: '画好看',
  reread: '想再读一遍',
  learned: '学到新东西',
  hard: '有点难',
  long: '有点长',
  boring: '有点无聊',
  scary: '有点吓人',
};

export const reactionTagsChildEn: Texts<typeof reactionTagsChildZh> = {
  story: 'Good story',
  art: 'Nice pictures',
  reread: 'Want to read it again',
  learned: 'Learned something new',
  hard: 'A bit hard',
  long: 'A bit long',
  boring: 'A bit boring',
  scary: 'A bit scary',
};

export const feelZh = {
  mineTitle: '我的感受',
  // Dates here are printed as passed in, so the caller formats them for the language.
  latest: (date: string) => `最近一次 · ${date}`,
  edit: '改一改',
  earlier: '以前的感受',
  childSaid: (child: string) => `${child}自己说的`,
  childSaidAt: (child: string, date: string) => `${child}自己说的 · ${date}`,
  childLock: (child: string) => `这是${child}在自己的平板上记的，只有${child}能改`,
  ours: (date: string, who?: string | null) => `你们记的 · ${date}${who ? ` · ${who}` : ''}`,
  // The order is who, date, the reverse of `ours`. Two plain strings passed the wrong way round
  // still compile. An empty or missing who leaves the bare date.
  loggedBy: (who: string | null | undefined, date: string) => (who ? `${who}记的 · ${date}` : date),
  history: (count: number) => `感受记录 · ${count} 条`,
};

export const feelEn: Texts<typeof feelZh> = {
  mineTitle: 'How I felt',
  latest: (date) => `Latest · ${date}`,
  edit: 'Change',
  earlier: 'Before',
  childSaid: (child) => `${child} said so`,
  childSaidAt: (child, date) => `${child} said so · ${date}`,
  childLock: (child) => `${child} logged this on their own tablet — only ${child} can change it`,
  ours: (date, who) => `You logged · ${date}${who ? ` · ${who}` : ''}`,
  loggedBy: (who, date) => (who ? `${who} · ${date}` : date),
  history: (count) => `Feelings over time · ${count}`,
};
