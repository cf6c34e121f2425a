/*
 * Supplies the Chinese and English wording for notifications and for work that runs in the
 * background: the channel names, the nightly reminder, analysis results and cover uploads. Each
 * group is a pair: the Chinese object sets the keys and the function parameters, and the English
 * one is typed against it through Texts, so a new text starts in the Chinese object and then gets
 * its partner. Fixed wording is a plain string. Wording that needs a title, count or time is a
 * function that just builds text and keeps no state.
 */
import { qtitle } from './format';
import { type Texts } from './texts';

export const notifyChannelZh = {
  name: '后台任务结果',
  description: '认出书名、分析完成等在后台做完的事',
};

export const notifyChannelEn: Texts<typeof notifyChannelZh> = {
  name: 'Background results',
  description: 'Books recognised, analyses finished and other background work',
};

export const reminderZh = {
  row: '每晚提醒',
  off: '关',
  title: '今晚读什么？',
  channelName: '每晚提醒',
  channelDescription: '每晚提醒一次读书',
  // The time goes in exactly as given, so it must arrive already formatted: '20:30' gives "Remind
  // you at 20:30 each night?" in English.
  ask: (time: string) => `每晚 ${time} 提醒一下？`,
  askHint: '时间在设置里能改',
  askYes: '好',
  askNo: '不用',
  enabled: (time: string) => `每晚 ${time} 提醒你`,
  permissionOff: '通知没有打开，可以到设置里再开',
  blocked: '通知没有打开',
  openSystem: '去系统设置',
};

export const reminderEn: Texts<typeof reminderZh> = {
  row: 'Nightly reminder',
  off: 'Off',
  title: "What's tonight's book?",
  channelName: 'Nightly reminder',
  channelDescription: 'A reading reminder once a night',
  ask: (time) => `Remind you at ${time} each night?`,
  askHint: 'You can change the time in Settings',
  askYes: 'Yes',
  askNo: 'No thanks',
  enabled: (time) => `We'll remind you at ${time} each night`,
  permissionOff: 'Notifications are off. You can turn them on in Settings',
  blocked: 'Notifications are off',
  openSystem: 'Open system settings',
};

/**
 * The texts come as a headline and a detail line. The detail starts with listen or ready, and fit,
 * young, youngAtHome or old can be added straight after it, because each begins with its own ' ·
 * '. In English, listen(4, 6) followed by fit('Mia', '5 yr') reads "Read aloud 4–6 · Mia is 5 yr —
 * a good fit". The restricted texts take no title, in keeping with their promise to hide the
 * book's details.
 */
export const analysisWatchZh = {
  title: (title: string) => `${qtitle(title)}分析好了`,
  listen: (from: number, to: number) => `建议共读 ${from}–${to} 岁`,
  ready: '分析结果已就绪',
  fit: (child: string, age: string) => ` · ${child} ${age}，正合适`,
  young: (child: string, age: string) => ` · ${child} ${age}偏小一点，可以先收进想读`,
  // Differs from young in its advice: it does not suggest saving the book to the list, just
  // waiting.
  youngAtHome: (child: string, age: string) => ` · ${child} ${age}偏小一点，不急着读`,
  old: (child: string) => ` · 对 ${child} 来说偏简单了`,
  failed: (title: string) => `${qtitle(title)}没能分析完`,
  failedDetail: (reason: string) => `${reason}，点开可以再试一次`,
  gaveUp: (title: string) => `${qtitle(title)}还没分析完`,
  gaveUpDetail: '等太久了，点开看看——那儿可以手动再试一次',
  laterDetail: '晚些时候可能会自动分析好，也可以点开再试一次',
  adult: (title: string) => `${qtitle(title)}像是给大人读的书`,
  adultDetail: '没做儿童阅读评估 · 点开可以照样评估',
  restricted: '有一本书判成了不合适的内容',
  restrictedDetail: '不展示这本书的信息',
};

export const analysisWatchEn: Texts<typeof analysisWatchZh> = {
  title: (title) => `“${title}” is ready`,
  listen: (from, to) => `Read aloud ${from}–${to}`,
  ready: 'The analysis is ready',
  fit: (child, age) => ` · ${child} is ${age} — a good fit`,
  young: (child, age) => ` · ${child} is ${age} — a bit early, save it to the list`,
  youngAtHome: (child, age) => ` · ${child} is ${age} — a bit early, it can wait`,
  old: (child) => ` · likely too easy for ${child}`,
  failed: (title) => `"${title}" could not be analysed`,
  failedDetail: (reason) => `${reason} — open it to try again`,
  gaveUp: (title) => `"${title}" is still not analysed`,
  gaveUpDetail: 'This took too long — open it and you can retry from there',
  laterDetail: 'It may still come by itself later — or open it to try again',
  adult: (title) => `"${title}" looks like a book for grown-ups`,
  adultDetail: "No children's reading evaluation · open it to evaluate anyway",
  restricted: 'A book was marked as unsuitable content',
  restrictedDetail: "This book's details are hidden",
};

export const coverUploadZh = {
  // The number appears from two covers up; a count of 1 gets the wording without a number.
  task: (count: number) => (count > 1 ? `正在上传 ${count} 张封面` : '正在上传封面'),
  done: '封面已更新',
  doneDetail: (title: string) => `${qtitle(title)}的新封面已经用上了`,
  mismatchDetail: (title: string) =>
    `这张看着不像${qtitle(title)}的封面，传错了可以在书详情里换一张或恢复默认`,
  fail: '封面没传上去',
  // The error is shown to the user word for word after the title, so it must already be readable
  // text in the right language.
  failDetail: (title: string, error: string) => `${qtitle(title)}：${error}`,
  rejected: '似乎不是这本书的封面',
  rejectedSet: '这张图片没有用上',
  processFail: '图片处理失败，换一张试试',
};

export const coverUploadEn: Texts<typeof coverUploadZh> = {
  task: (count) => (count > 1 ? `Uploading ${count} covers` : 'Uploading cover'),
  done: 'Cover updated',
  doneDetail: (title) => `"${title}" now shows its new cover`,
  mismatchDetail: (title) =>
    `This doesn't look like the cover of "${title}". Picked the wrong one? Change it or restore the default from the book page`,
  fail: "Cover didn't upload",
  failDetail: (title, error) => `"${title}": ${error}`,
  rejected: "That doesn't look like this book's cover",
  rejectedSet: 'That picture wasn’t used',
  processFail: 'Could not process that image — try another one',
};
