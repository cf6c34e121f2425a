/*
 * Words the work on a set's list of volumes: the notice that a list was found, the sheet where the
 * family corrects and confirms it, and the report that the list is wrong. Each of these has a
 * Chinese object and an English one typed by it, so keys and arguments stay equal. Counts matter
 * more in English, where several entries switch between singular and plural, while the Chinese
 * wording mostly just takes the number. Titles go through `qtitle` in Chinese and between straight
 * quotation marks in English.
 */
import { qtitle } from './format';
import { type Texts } from './texts';

export const listingSheetZh = {
  // For a set whose volumes weren't listed before. `rowAdd` is for volumes that are missing from
  // an existing list, so its count covers only the new ones.
  rowSplit: (count: number) => `认出了 ${count} 册的分册清单`,
  rowAdd: (count: number) => `认出了 ${count} 册还没有的分册`,
  rowAi: (count: number) => `AI 查到了 ${count} 册`,
  rowGo: '去确认',
};

export const listingSheetEn: Texts<typeof listingSheetZh> = {
  rowSplit: (count) => `Found a list of ${count} volumes`,
  // The singular has its number written out and covers whatever isn't above 1, so this must be
  // called with at least 1. The same goes for `rowAi`.
  rowAdd: (count) =>
    count > 1 ? `Found ${count} volumes not listed yet` : 'Found 1 volume not listed yet',
  rowAi: (count) => (count > 1 ? `Found ${count} volumes online` : 'Found 1 volume online'),
  rowGo: 'Review',
};

/**
 * `splitTitle` and `splitTitleCount` head the sheet for a first list, without and with a known
 * total, and `addTitle` heads the one that completes a list. The three `intro` texts differ by
 * where the list came from and whether it has names.
 */
export const volumeSheetZh = {
  splitTitle: '这套书有哪几册',
  splitTitleCount: (count: number) => `这套书有哪几册（全 ${count} 册）`,
  addTitle: '补上缺的几册',
  introPhoto: '照片上读出来的。对着手里那套看一眼，读错的直接改。',
  introAi: 'AI 联网查到的。对着手里那套看一眼，不对的直接改。',
  introAiNoNames: '查到了一共几册，没查到每册叫什么。知道名字的填上。',
  existing: (count: number) => `已有的 ${count} 册不变`,
  rowPh: '册名',
  addRow: '加一册',
  footer: '只写知道名字的册。确认后这几册会开始分析。',
  needTwo: '至少填两册',
  needOne: '至少填一册',
  yes: '就是这些',
  discard: '不用这份',
  doneSplit: (count: number) => `拆成了 ${count} 册`,
  doneAdded: (count: number) => `补上了 ${count} 册`,
  // `analyzing` may be smaller than the number of volumes added. At 0 nothing is being analyzed
  // and the title stands alone, without the colon.
  doneDetail: (title: string, analyzing: number) =>
    analyzing ? `${qtitle(title)}：${analyzing} 册正在分析` : qtitle(title),
  aiTask: '正在搜索分册',
  aiFound: 'AI 查到了这套书的分册',
  aiFail: '没查到这套书的分册',
  // `reason` is put in as it is, so it has to be wording in the user's language already.
  aiFailDetail: (title: string, reason: string) => `${qtitle(title)}：${reason}`,
  aiNoNames: '没查到每册叫什么',
  // `count` may be missing, null or 0, and each of them leaves out the clause about the total.
  // With 8 the text first says that only the total of 8 was found, then suggests a photo or typing
  // the names; without it, only the suggestion remains.
  aiNoNamesDetail: (title: string, count?: number | null) =>
    `${qtitle(title)}：${count ? `只查到一共 ${count} 册，` : ''}可以拍分册清单或者自己填册名`,
};

export const volumeSheetEn: Texts<typeof volumeSheetZh> = {
  splitTitle: 'Which volumes are in this set',
  splitTitleCount: (count) => `Which volumes are in this set (${count} in all)`,
  addTitle: 'Add the missing volumes',
  introPhoto:
    'Read from your photo. Check it against the set in your hands and fix anything misread.',
  introAi: 'Found online by AI. Check it against the set in your hands and fix anything wrong.',
  introAiNoNames:
    'Found how many volumes there are, but not their titles. Fill in the ones you know.',
  // The whole sentence changes with the number, as verb and pronoun must agree: "volumes … stay as
  // they are" against "volume … stays as it is".
  existing: (count) =>
    count > 1
      ? `The ${count} volumes already here stay as they are`
      : 'The volume already here stays as it is',
  rowPh: 'Title',
  addRow: 'Add a volume',
  footer: 'Only list volumes you know the title of. They start analyzing once you confirm.',
  needTwo: 'Fill in at least two',
  needOne: 'Fill in at least one',
  yes: 'Looks right',
  discard: 'Discard this list',
  doneSplit: (count) => `Split into ${count} volumes`,
  doneAdded: (count) => (count > 1 ? `Added ${count} volumes` : 'Added 1 volume'),
  // With 3 this gives the title, then "analyzing 3 volumes"; with 1 it ends in "1 volume"; with 0
  // only the quoted title is left.
  doneDetail: (title, analyzing) =>
    analyzing
      ? `"${title}": analyzing ${analyzing} ${analyzing > 1 ? 'volumes' : 'volume'}`
      : `"${title}"`,
  aiTask: 'Searching for the volumes',
  aiFound: 'Found the volumes in this set online',
  aiFail: "Couldn't find the volumes",
  aiFailDetail: (title, reason) => `"${title}": ${reason}`,
  aiNoNames: "Couldn't find the volume titles",
  // Written as two full sentences, because in English the suggestion starts a new sentence after a
  // known total but follows the colon directly without one.
  aiNoNamesDetail: (title, count) =>
    count
      ? `"${title}": only found that it has ${count} volumes. Photograph the volume list or type the titles in`
      : `"${title}": photograph the volume list or type the titles in`,
};

/**
 * `kinds` and `notePh` share the same five keys, so one kind of mistake selects both its label and
 * the hint for its note. `Texts` compares the two languages but not these two objects with each
 * other, so a new kind must be added to both by hand.
 */
export const volumeReportZh = {
  task: '正在核对分册',
  applied: (count: number) => `按你的证据补上了 ${count} 册`,
  toAdmin: '分册清单没有改',
  toAdminDetail: (title: string) => `${qtitle(title)}：自动和书目核对`,
  slow: '分册还在核对',
  merged: '补充的证据交上去了',
  menuSubOpen: '已报过 · 在等核对，可以补充证据',
  menuSubJudging: '已报过 · 正在核对',
  supplementTitle: '补充证据',
  // `kind` is shown to the user as it stands, so it takes a label such as `kinds.missing`, "少了几册",
  // and not the key.
  supplementDesc: (kind: string) =>
    `你家报过这套书「${kind}」，还在等核对。补的照片和说明会附在那一条上。`,
  supplementPrev: (note: string) => `上次写的：${note}`,
  supplementPh: '还想补充什么？（可留空）',
  sheetTitle: '分册信息有误？',
  sheetDesc: '选一下哪里不对，附上分册清单，会自动和书目核对。',
  kinds: {
    missing: '少了几册',
    extra: '多了几册',
    wrong_name: '册名不对',
    not_set: '不是一套',
    other: '别的',
  },
  photoHint: '拍盒子背面、版权页上的分册清单，或者电商页截图',
  shoot: '拍一张',
  pick: '从相册选',
  photoRemove: '删掉这张照片',
  photoFailed: '照片没拿到，再试一次',
  need: '拍一张，或者写一句哪里不对',
  notePh: {
    missing: '少了哪几册？写下册名（可留空）',
    extra: '哪几册是多出来的？（可留空）',
    wrong_name: '哪一册的名字不对，应该叫什么？（可留空）',
    not_set: '具体说说？（可留空）',
    other: '具体说说？（可留空）',
  },
};

export const volumeReportEn: Texts<typeof volumeReportZh> = {
  task: 'Checking the volumes',
  // Like the other counts with a written-out 1, this expects at least one added volume. `toAdmin`
  // is the wording for a list that wasn't changed.
  applied: (count) =>
    count > 1 ? `Added ${count} volumes from your evidence` : 'Added 1 volume from your evidence',
  toAdmin: 'The volume list stays as it is',
  toAdminDetail: (title) => `"${title}": compared with the catalogue automatically`,
  slow: 'Still checking the volumes',
  merged: 'Your extra evidence was added',
  menuSubOpen: 'Reported · waiting to be checked. You can add evidence',
  menuSubJudging: 'Reported · checking now',
  supplementTitle: 'Add evidence',
  // The label is quoted inside the sentence, so it should come from the `kinds` of the same
  // language; otherwise the two languages mix.
  supplementDesc: (kind) =>
    `Your family already reported this set ("${kind}") and it's waiting to be checked. Photos and notes you add go with that report.`,
  supplementPrev: (note) => `Last time: ${note}`,
  supplementPh: 'Anything to add? (optional)',
  sheetTitle: 'Volume list wrong?',
  sheetDesc:
    "Pick what's wrong and add the volume list. It's compared with the catalogue automatically.",
  kinds: {
    missing: 'Some missing',
    extra: 'Too many',
    wrong_name: 'Wrong titles',
    not_set: 'Not a set',
    other: 'Other',
  },
  photoHint: 'Snap the volume list on the box or copyright page, or a screenshot of a store page',
  shoot: 'Take a photo',
  pick: 'Choose from library',
  photoRemove: 'Remove this photo',
  photoFailed: "Couldn't get the photo, try again",
  need: "Add a photo, or say what's wrong",
  notePh: {
    missing: 'Which volumes are missing? Their titles (optional)',
    extra: "Which ones shouldn't be here? (optional)",
    wrong_name: 'Which title is wrong, and what should it be? (optional)',
    not_set: 'Tell us more (optional)',
    other: 'Tell us more (optional)',
  },
};
