/*
 * Supplies the Chinese and English wording for a book's reading log, from the totals and the
 * prompt for a new entry to the messages about reading plans. Two entries compute something:
 * shortDate shortens a date and leaves out the current year, and goalLabel translates preset goals
 * into English. Both fall back to the text they were given when they do not recognise it.
 */
import { GOAL_PRESET_EN, SCHOOL_GOAL_PRESET_EN } from '@/constants/goals';

import { own } from './format';
import { type Texts } from './texts';

/**
 * Reads the date from the text itself, not through Date, so no time zone can shift the day:
 * '2019-03-05T23:30:00Z' gives [2019, 3, 5]. Month and day need two digits each. slice(1) drops
 * the full match and keeps the three groups.
 */
const day = (date: string) => /^(\d{4})-(\d{2})-(\d{2})/.exec(date)?.slice(1).map(Number);

/**
 * Asks the clock on each call, so a running app changes over at New Year. It uses the device's
 * local year.
 */
const isThisYear = (year: number | undefined) => year === new Date().getFullYear();

function shortDateZh(date: string) {
  const [year, month, dayOfMonth] = day(date) ?? [];
  // An unreadable date is cut to ten characters, the length of a plain yyyy-mm-dd date.
  if (!year) return date.slice(0, 10);
  return `${isThisYear(year) ? '' : `${year}年`}${month}月${dayOfMonth}日`;
}

function shortDateEn(date: string) {
  const [year, month, dayOfMonth] = day(date) ?? [];
  if (!year) return date.slice(0, 10);
  return `${month}/${dayOfMonth}${isThisYear(year) ? '' : `/${year}`}`;
}

export const bookReadingZh = {
  logsTitle: '阅读记录',
  readTimes: '读过',
  totalMin: '总时长',
  times: '次',
  minutes: '分钟',
  neverRead: '还没打过卡',
  lastReadLabel: '上次读',
  lastReadLabelIn: (year: number) => `上次读 · ${year}年`,
  goalLabel: (focus: string) => focus,
  pendingCardHint: '等家庭管理员确认你的加入申请后，就能看到全家的书架、计划和记录了。',
  // The invitation to add a profile is shown just to those who may do so.
  noChildProfileHint: (canAdd: boolean) =>
    canAdd ? '还没有孩子档案，点击下方按钮添加' : '还没有孩子档案',
  noChildActions: '添加孩子档案后，就能在这里打卡、排阅读计划',
  noLogActions: '没有打卡权限，阅读模式和打卡的入口收起来了',
  noChildActionLink: '去添加',
  permDeniedLog: '管理员没有开放「阅读打卡」权限',
  logPromptTitle: '记录一次阅读',
  logPromptDesc: '这次读了多少分钟？可以留空',
  minutesPh: '分钟数',
  durationPreset: (minutes: number) => `${minutes} 分钟`,
  durationCustom: '自己填',
  logPromptPage: '读到第几页',
  logPromptMode: '怎么读的',
  loggedToast: '已记录一次阅读',
  justLoggedBanner: '这次阅读已经记下了',
  undoneToast: '已撤销该次阅读',
  moreLogsHint: (count: number) => `还有 ${count} 条，在「记录」页可以看全部和编辑`,
  // A missing, null or empty name selects the wording without a child, here and in the two texts
  // below.
  pickAddedToast: (name?: string | null) =>
    name ? `已加入${name}的阅读计划，下次生成时一定会排上` : '已加入阅读计划',
  pickAddedMerged: (count: number, name?: string | null) =>
    name ? `已把 ${count} 本书加入${name}的计划` : `已把 ${count} 本书加入阅读计划`,
  pickRemovedToast: (name?: string | null) =>
    name ? `已从${name}的阅读计划移除` : '已从阅读计划移除',
  shortDate: shortDateZh,
  pickChild: '选一个孩子',
  manageChildren: '管理孩子档案',
};

/**
 * times is empty because "Times read" already says what the number counts, while Chinese puts a
 * measure word after it.
 */
export const bookReadingEn: Texts<typeof bookReadingZh> = {
  logsTitle: 'Reading log',
  readTimes: 'Times read',
  totalMin: 'Total time',
  times: '',
  minutes: 'min',
  neverRead: 'Not logged yet',
  lastReadLabel: 'Last read',
  lastReadLabelIn: (year) => `Last read · ${year}`,
  // The goal is stored as its Chinese text, which Chinese shows directly and English looks up in
  // two preset tables, the general one first. A goal typed by a parent is in neither and is shown
  // as written. Indexing the tables directly would find inherited members for a goal such as
  // 'toString'.
  goalLabel: (focus) => own(GOAL_PRESET_EN, focus) ?? own(SCHOOL_GOAL_PRESET_EN, focus) ?? focus,
  pendingCardHint:
    "Once a family admin approves your request, you'll see the family's shelf, plans and logs.",
  noChildProfileHint: (canAdd) =>
    canAdd ? 'No child profile yet. Tap below to add one.' : 'No child profile yet',
  noChildActions: 'Add a child profile to check in and build reading plans here',
  noLogActions: 'Check-in is off for you, so reading mode and check-in are tucked away',
  noChildActionLink: 'Add',
  permDeniedLog: 'Reading check-in is turned off for you by a family admin',
  logPromptTitle: 'Log a reading',
  logPromptDesc: 'How many minutes? You can leave it blank',
  minutesPh: 'Minutes',
  durationPreset: (minutes) => `${minutes} min`,
  durationCustom: 'Custom',
  logPromptPage: 'Page reached',
  logPromptMode: 'How',
  loggedToast: 'Reading logged',
  justLoggedBanner: 'This reading is logged',
  undoneToast: 'Reading undone',
  moreLogsHint: (count) => `${count} more — see and edit them all in Logs`,
  pickAddedToast: (name) =>
    name ? `Added to ${name}'s plan — it will be included next time` : 'Added to the plan',
  pickAddedMerged: (count, name) =>
    name ? `${count} books added to ${name}'s plan` : `${count} books added to the plan`,
  pickRemovedToast: (name) => (name ? `Removed from ${name}'s plan` : 'Removed from the plan'),
  shortDate: shortDateEn,
  pickChild: 'Pick a child',
  manageChildren: 'Manage child profiles',
};
