/*
 * Words the questions and results around putting books on the shelf: a single book that isn't
 * there yet, a photo of a set, several books of a series, and chosen volumes of a set. Chinese and
 * English come in pairs, the English typed by the Chinese, so a new entry has to be added to both.
 * Chinese texts pass book titles through `qtitle`, and English ones write quotation marks around
 * them. The functions only fill in what they are given; counting and choosing the entry that fits
 * is up to the caller.
 */
import { qtitle } from './format';
import { type Texts } from './texts';

export const shelfAskZh = {
  title: '这本书不在书架上',
  sub: '要加入书架吗？',
  add: '加入书架',
  notNow: '不加入',
  borrowed: '这本是借来的？',
  lenderTitle: '从哪借的？',
  back: '返回',
  // The lender's name is put in as it is, without `qtitle`, since it isn't a book title.
  addedBorrowed: (lender: string) => `已加入书架 · 借自${lender}`,
  setAskTitle: '加入书架？',
  inSet: (title: string) => `${qtitle(title)}是这一套里的一册`,
  // For a book that belongs to several sets. The number of sets isn't said, so the title is the
  // only argument; `inSet` is the wording for exactly one.
  inSets: (title: string) => `${qtitle(title)}收在这几套里`,
  whichSetTitle: '这本算在哪一套？',
  close: '关闭',
  countHere: '算这一套',
  current: '现在',
  // `held` is the number of volumes at home. At 0 that half is dropped instead of saying that
  // there are none: 6 and 2 give "6 册 · 家里有 2 册", 6 and 0 give just "6 册".
  rowMeta: (volumes: number, held: number) =>
    held ? `${volumes} 册 · 家里有 ${held} 册` : `${volumes} 册`,
  wholeSet: '整套上架',
  onlyThis: '我家只有这一本',
  inOneSet: '这本是这一套里的一册',
  inSomeSets: '这本收在这几套里',
};

export const shelfAskEn: Texts<typeof shelfAskZh> = {
  title: 'This book isn’t on your shelf',
  sub: 'Add it to the shelf?',
  add: 'Add to shelf',
  notNow: 'Not now',
  borrowed: 'Borrowed this one?',
  lenderTitle: 'Borrowed from where?',
  back: 'Back',
  addedBorrowed: (lender) => `Added to shelf · borrowed from ${lender}`,
  setAskTitle: 'Add to shelf?',
  inSet: (title) => `“${title}” is one book in this set`,
  inSets: (title) => `“${title}” is in more than one set`,
  whichSetTitle: 'Which set does this one go with?',
  close: 'Close',
  countHere: 'This set',
  current: 'Current',
  rowMeta: (volumes, held) =>
    held ? `${volumes} books · ${held} at home` : volumes === 1 ? '1 book' : `${volumes} books`,
  wholeSet: 'Whole set',
  onlyThis: 'We only have this one',
  inOneSet: 'This book is part of a set',
  inSomeSets: 'This book is in more than one set',
};

/**
 * The keys under `failReason` are codes, not wording. `Texts` also reaches into nested objects, so
 * a reason added here must be added to the English object before it compiles.
 */
export const setPhotoZh = {
  task: '正在看套装的照片',
  adopted: (title: string) => `认出来了：${qtitle(title)}`,
  open: '照片收到了，核对之后更新这一套',
  openDetail: (title: string) => `照片上是${qtitle(title)}`,
  // For a photo that shows one book where the whole set was wanted. `singleDetail` goes with it
  // and says which side to photograph instead.
  single: (title: string) => `这张是${qtitle(title)}这一本的`,
  singleDetail: '整套的要拍印着每一册书名的那一面',
  unknown: '没看出是哪一套',
  unknownDetail: '拍盒子背面或版权页上印着每一册书名的那一面',
  fail: '照片没读出来',
  failReason: {
    read_failed: '过一会儿再试',
    shots_gone: '重新拍一次',
    not_a_book: '拍的不像是书',
    unsuitable: '这几张用不了',
    unclear: '字没看清，光线好一点、离近一点再拍',
    unread: '这个服务读不了照片上的字，重拍也一样',
  },
};

export const setPhotoEn: Texts<typeof setPhotoZh> = {
  task: 'Reading your set photo',
  adopted: (title) => `Found it: "${title}"`,
  open: 'Photo received. We’ll update this set after checking',
  openDetail: (title) => `The photo shows "${title}"`,
  single: (title) => `That photo is of "${title}" only`,
  singleDetail: 'For the whole set, shoot the side that lists every book',
  unknown: 'Couldn’t tell which set this is',
  unknownDetail: 'Shoot the back of the box or the copyright page that lists every book',
  fail: 'Couldn’t read the photo',
  failReason: {
    read_failed: 'Try again in a moment',
    shots_gone: 'Take the photo again',
    not_a_book: 'That doesn’t look like a book',
    unsuitable: 'Those photos can’t be used',
    unclear: 'The text is hard to read. Try better light and get closer',
    unread: 'This service can’t read the text in photos, so new ones won’t help',
  },
};

export const seriesShelfZh = {
  entry: '批量上架',
  title: '批量上架',
  // `shelved` chooses the second half: 12 and 3 say that 3 are already on the shelf, while 12 and
  // 0 invite the family to tick what they have, as "0 already there" would help nobody.
  sub: (total: number, shelved: number) =>
    shelved
      ? `这个系列收录了 ${total} 本，${shelved} 本已在书架上`
      : `这个系列收录了 ${total} 本，勾上家里有的`,
  pickFirst: '先选几本',
  add: (count: number) => `放上书架 · ${count} 本`,
  // `count` is how many are still hidden, not how many the next step will show.
  more: (count: number) => `再显示一些（还有 ${count} 本）`,
  added: (count: number) => `已加入书架 · ${count} 本`,
  failed: (count: number) => `有 ${count} 本没放上去，稍后再试`,
};

export const seriesShelfEn: Texts<typeof seriesShelfZh> = {
  entry: 'Add several to shelf',
  title: 'Add several to shelf',
  // Avoids a noun after the number, so the same wording fits one book and many: "1 in this
  // series", "12 in this series".
  sub: (total, shelved) =>
    shelved
      ? `${total} in this series · ${shelved} already on your shelf`
      : `${total} in this series · tick the ones you have`,
  pickFirst: 'Pick some first',
  add: (count) => `Add ${count} to shelf`,
  more: (count) => `Show more (${count} left)`,
  added: (count) => `Added ${count} to shelf`,
  failed: (count) => `${count} couldn’t be added. Try again later`,
};

export const setShelfZh = {
  title: '放上书架',
  // `subPartial` asks the same question without a number, for use where the size of the set can't
  // be given.
  sub: (volumes: number) => `这套 ${volumes} 册，我家有哪几册？`,
  subPartial: '我家有哪几册？',
  titleMore: '补几册',
  // `count` is what is on the shelf already, not what is about to be added, whereas `addMore` and
  // `added` take the number of newly chosen volumes.
  subMore: (count: number) => `书架上已有 ${count} 册，又添了哪几册？`,
  selectAll: '全选',
  selectNone: '全不选',
  selectRest: '其余全选',
  onShelf: '已在书架上',
  markedNone: '标过「我家没有」',
  addWhole: '整套放上书架',
  addSome: (count: number) => `放上书架 · ${count} 册`,
  addMore: (count: number) => `加入书架 · ${count} 册`,
  pickFirst: '先选几册',
  added: (count: number) => `已加入书架 · ${count} 册`,
};

export const setShelfEn: Texts<typeof setShelfZh> = {
  title: 'Add to shelf',
  sub: (volumes) => `${volumes} volumes in this set. Which ones do you have?`,
  subPartial: 'Which ones do you have?',
  titleMore: 'Add volumes',
  subMore: (count) => `${count} already on your shelf. Which others do you have now?`,
  selectAll: 'Select all',
  selectNone: 'Select none',
  selectRest: 'Select the rest',
  onShelf: 'On shelf',
  markedNone: 'Marked as not owned',
  addWhole: 'Add the whole set',
  // Reads the same as `addMore` below. The two stay separate keys because the Chinese wording
  // differs between them, and `Texts` asks for both.
  addSome: (count) => `Add ${count} to shelf`,
  addMore: (count) => `Add ${count} to shelf`,
  pickFirst: 'Pick some first',
  added: (count) => `Added ${count} to shelf`,
};
