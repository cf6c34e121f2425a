/*
 * Holds the texts of the first steps in the app, from nickname and photo through the child's
 * birthday and relation to a grown-up's help with a child's own device, plus the labels of a date
 * wheel. They come in pairs, a Chinese table and an English one typed from it through Texts, which
 * is why the English functions can leave out their parameter types. A new text starts in the
 * Chinese table and then needs its English partner.
 */
import { MONTHS } from './format';
import type { Texts } from './texts';

/**
 * A nickname is meant to be put together from nickAdjs, nickJoiner and nickNouns, so all three
 * belong to one language and should change together.
 */
export const welcomeZh = {
  meTitle: '怎么称呼你？',
  meSub: '家人会在打卡记录里看到你的名字和头像',
  nameLabel: '你的昵称',
  namePh: '输入昵称',
  randomName: '随机',
  nickAdjs: [
    '爱读书的',
    '讲故事的',
    '夜读的',
    '藏书满架的',
    '翻书很快的',
    '爱提问的',
    '陪读中的',
    '书架前的',
  ],
  nickNouns: ['小书虫', '小灯泡', '小蜗牛', '小狐狸', '小企鹅', '小海豚', '小松鼠', '小星星'],
  nickJoiner: '',
  nameNeeded: '先填个昵称，或者点「随机」',
  avatarOptional: '添加头像（可选）',
  avatarTapChange: '点击更换',
  next: '下一步',
  kidTitle: '家里的小读者',
  kidSub: '按孩子的年龄挑书、排阅读计划',
  birthdayLabel: '生日',
  birthdayPick: '选择生日',
  birthdayDone: '好了',
  addAnother: '再添加一个孩子',
  relationTitle: (name: string) => `你是${name}的？`,
  relationAnon: '你是孩子的？',
  relationOther: '其他',
  relationCustomPh: '如：姑姑、舅舅',
  start: '开始使用',
  later: '以后再说',
};

/**
 * The nicknames are not translated place by place: index 2 of nickNouns is a snail in Chinese and
 * a fox here. An index kept from one language therefore names something else in the other.
 */
export const welcomeEn: Texts<typeof welcomeZh> = {
  meTitle: 'What should we call you?',
  meSub: 'Your family sees this name and photo on check-ins',
  nameLabel: 'Your nickname',
  namePh: 'Enter a nickname',
  randomName: 'Random',
  nickAdjs: [
    'Bookish',
    'Storytime',
    'Night-owl',
    'Page-turning',
    'Curious',
    'Cozy',
    'Whispering',
    'Starry',
  ],
  nickNouns: ['Bookworm', 'Firefly', 'Fox', 'Penguin', 'Squirrel', 'Dolphin', 'Starling', 'Snail'],
  nickJoiner: ' ',
  nameNeeded: 'Add a nickname first, or tap Random',
  avatarOptional: 'Add a photo (optional)',
  avatarTapChange: 'Tap to change',
  next: 'Next',
  kidTitle: 'Your little reader',
  kidSub: 'Books and plans picked for their age',
  birthdayLabel: 'Birthday',
  birthdayPick: 'Pick a date',
  birthdayDone: 'Done',
  addAnother: 'Add another child',
  // The name goes in as it is, with no fallback. For a child without a name there is relationAnon.
  relationTitle: (name) => `You are ${name}’s…?`,
  relationAnon: 'You are the child’s…?',
  relationOther: 'Other',
  relationCustomPh: 'e.g. Aunt, Uncle',
  start: 'Get started',
  later: 'Later',
};

/**
 * The length of the code is written out in both steps and codeLabel, so a change to it has to
 * reach both, in each language.
 */
export const kidEntryZh = {
  title: '请家长帮你开通',
  sub: '家长在自己的手机上开好，这台设备就能用了。',
  steps: ['把链接发给家长', '家长开好后，会告诉你 6 位数字', '把数字填在下面'],
  codeLabel: '家长给你的 6 位数字',
  wrong: '选错了',
  send: '发给家长',
  sendTitle: '发给家长',
  sendBody: '家长在旁边就扫一下，不在旁边就发链接。',
  sendLink: '发送链接',
  sendMessage: '我想在自己的设备上用蓝鹊小屋，要请你帮我开通：',
};

export const kidEntryEn: Texts<typeof kidEntryZh> = {
  title: 'Ask a grown-up to set this up',
  sub: 'Once a grown-up sets it up on their phone, this device is ready to use.',
  steps: ['Send the link to a grown-up', 'They’ll give you a 6-digit code', 'Type the code below'],
  codeLabel: 'Your 6-digit code',
  wrong: 'Wrong choice',
  send: 'Send to a grown-up',
  sendTitle: 'Send to a grown-up',
  sendBody: 'If they’re nearby, they can scan this. If not, send the link.',
  sendLink: 'Send link',
  sendMessage: 'I’d like to use Wrenfold on my own device. Could you set it up for me?',
};

export const dateWheelZh = {
  year: (n: number) => `${n}年`,
  month: (n: number) => `${n}月`,
  day: (n: number) => `${n}日`,
};

export const dateWheelEn: Texts<typeof dateWheelZh> = {
  year: (n) => `${n}`,
  // Months count from 1, while MONTHS counts from 0: 1 gives “Jan” and 12 gives “Dec”. A number
  // outside that range finds nothing and is shown as a number, so 13 gives “13”.
  month: (n) => MONTHS[n - 1] ?? `${n}`,
  day: (n) => `${n}`,
};
