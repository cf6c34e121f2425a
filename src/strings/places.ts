/*
 * Holds the texts for recording where books are kept: marking a spot on a photo, managing shelves
 * and lenders, and choosing a spot before scanning. Each Chinese table has an English partner that
 * takes its parameter types from it. Functions put names and counts into sentences, and joined
 * builds the lines whose parts may be missing. Most texts about deletion say what becomes of the
 * books, so they must keep in step with what deleting really does.
 */
import { joined } from './format';
import { type Texts } from './texts';

export const locationEditorZh = {
  annotateHint: '标注位置（可不标）',
  toolArrow: '箭头',
  toolBox: '方框',
  toolText: '文字',
  toolUndo: '撤销',
  textPlaceholder: '写点什么，比如「绘本在这层」',
  textConfirm: '放到图上',
  nameTitle: '给你的书架命名',
  marked: '已标注',
  namePlaceholder: '如：客厅书柜 · 第二层左侧',
  retake: '重拍',
  remark: '重新标注',
};

export const locationEditorEn: Texts<typeof locationEditorZh> = {
  annotateHint: 'Mark the spot (optional)',
  toolArrow: 'Arrow',
  toolBox: 'Box',
  toolText: 'Text',
  toolUndo: 'Undo',
  textPlaceholder: 'Say something, e.g. "picture books here"',
  textConfirm: 'Place it',
  nameTitle: 'Name your shelf',
  marked: 'Marked',
  namePlaceholder: 'e.g. Living room shelf · 2nd row, left',
  retake: 'Retake',
  remark: 'Mark again',
};

/**
 * Each deletion has a text for before and one for after: removeHomeSub says what will happen,
 * removedHomeDetail what has happened, and the same holds for lenders. They should be changed in
 * pairs.
 */
export const locationsPageZh = {
  title: '书架位置',
  homeSection: '家里的位置',
  lenderSection: '借阅处',
  emptyHome: '还没记过位置。盘点时拍一张位置照，这里就有了',
  emptyLender: '还没记过借阅处。盘点时点「这批是借来的」，这里就有了',
  readOnly: '盘点权限关着，这里只能看',
  renameSub: '家里每台手机都会跟着改',
  remove: '删除',
  // A missing count and 0 both lead to the text for an empty shelf.
  removeHomeSub: (count?: number) =>
    count ? `这里的 ${count} 本书会变成「未记录位置」，书和打卡都不会删` : '这里还没有书',
  // The count means borrowed books that are still at home. Books already returned are not in it,
  // and both texts say that their records stay.
  removeLenderSub: (count?: number) =>
    count
      ? `${count} 本在家的书会变成没记借阅处，还过的记录不受影响`
      : '没有在家的书，还过的记录不受影响',
  removeAsk: (name: string) => `删除「${name}」？`,
  addHome: '新增书柜',
  addHomeSub: '拍一张书柜的照片，之后在照片上框出具体位置',
  editSpots: '在照片上标位置',
  addLender: '新增借阅地点',
  addLenderSub: '图书馆、绘本馆、同学或朋友，只要一个名字',
  removedHomeDetail: (count?: number) =>
    count ? `这里的 ${count} 本书现在是「未记录位置」` : '这里本来没有书',
  removedLenderDetail: (count?: number) =>
    count ? `${count} 本在家的书不再显示借自这里` : '没有在家的书受影响',
  askLabel: '盘点时问书放在哪',
  askOnSub: '开始盘点时先选书柜或借阅处',
  askOffSub: '直接开始扫；要记的时候点扫码页上的位置卡',
  deviceOnly: '只改这台手机',
  // Both numbers are shown even when they are 0, unlike in lenderMeta.
  homeMeta: (shelves: number, books: number) => `${shelves} 个 · ${books} 本`,
  // With nothing at home the comparison gives false and joined drops that part: 2 and 0 give “2
  // 处”, while 2 and 3 give “2 处 · 在家 3 本”.
  lenderMeta: (lenders: number, atHome: number) =>
    joined([`${lenders} 处`, atHome > 0 && `在家 ${atHome} 本`]),
  // The order matters in all the merge texts: first the shelf that disappears, then the one that
  // takes it in. Both are strings, so the compiler would not notice a swap.
  mergeAsk: (from: string, into: string) => `把「${from}」并进「${into}」？`,
  // The index is the number the photo gets on the shelf that takes it in. It is printed as given,
  // so the caller counts from 1: a second photo needs 2, not 1.
  mergeSub: (from: string, into: string, index: number) =>
    `「${from}」这张照片会变成「${into}」的第 ${index} 张，照片上的位置和书都跟着过去`,
  mergeInto: '并进另一个书柜…',
  mergeIntoSub: '这张照片变成那个书柜的又一张',
  rename: '改名',
  renameTitle: '新名字',
  renamePh: '位置名',
  add: '添加位置',
  addLenderTitle: '借阅处的名字',
  settings: '位置设置',
  merge: '合并',
  mergePickTitle: '并进哪个书柜？',
  expand: '展开',
  collapse: '收起',
  addedHome: (name: string) => `已添加位置「${name}」`,
  addedLender: (name: string) => `已添加借阅处「${name}」`,
  // The old name comes first. Here too a swap would compile and tell the opposite.
  renamedToast: (old: string, name: string) => `「${old}」已改名为「${name}」`,
  removedToast: (name: string) => `已删除「${name}」`,
  mergedToast: (from: string, into: string) => `「${from}」已并进「${into}」`,
};

/**
 * The words differ by number, as English needs. Where the count may be missing, it is checked
 * first, so the plural is chosen only for a count of 1 or more.
 */
export const locationsPageEn: Texts<typeof locationsPageZh> = {
  title: 'Shelf spots',
  homeSection: 'At home',
  lenderSection: 'Lenders',
  emptyHome: 'No spots yet. Take a shelf photo while cataloguing and it shows up here',
  emptyLender:
    'No lenders yet. Tap “This batch is borrowed” while cataloguing and it shows up here',
  readOnly: 'Cataloguing is switched off for you, so this page is read-only',
  renameSub: 'Changes on every phone in the family',
  remove: 'Delete',
  removeHomeSub: (count) =>
    count
      ? `${count} ${count === 1 ? 'book' : 'books'} here will show as “no location”; nothing else is deleted`
      : 'No books here yet',
  // With 1 this begins “1 borrowed book at home”, with 2 “2 borrowed books at home”.
  removeLenderSub: (count) =>
    count
      ? `${count} ${count === 1 ? 'borrowed book' : 'borrowed books'} at home will lose the lender; returned records are untouched`
      : 'No borrowed books at home; returned records are untouched',
  removeAsk: (name) => `Delete “${name}”?`,
  addHome: 'New shelf',
  addHomeSub: 'Photograph a shelf, then box the exact spots on the photo',
  editSpots: 'Mark spots on the photo',
  addLender: 'New lender',
  addLenderSub: 'A library, a classmate or a friend — just a name',
  removedHomeDetail: (count) =>
    count
      ? `${count} ${count === 1 ? 'book' : 'books'} here now show as “no location”`
      : 'There were no books here',
  removedLenderDetail: (count) =>
    count
      ? `${count} ${count === 1 ? 'borrowed book' : 'borrowed books'} at home no longer show this lender`
      : 'No borrowed books affected',
  askLabel: 'Ask where books go when cataloguing',
  askOnSub: 'Pick a shelf or a lender before you start scanning',
  askOffSub:
    'Start scanning straight away; tap the spot card on the scan screen when you want to file a batch',
  deviceOnly: 'Only on this phone',
  // The plural is written out because counted only adds an “s”, which would give “shelfs”.
  homeMeta: (shelves, books) =>
    `${shelves} ${shelves === 1 ? 'shelf' : 'shelves'} · ${books} ${books === 1 ? 'book' : 'books'}`,
  // The first part is always there, so the line is never empty; the second appears from one book
  // at home.
  lenderMeta: (lenders, atHome) =>
    joined([
      `${lenders} ${lenders === 1 ? 'lender' : 'lenders'}`,
      atHome > 0 && `${atHome} at home`,
    ]),
  mergeAsk: (from, into) => `Merge “${from}” into “${into}”?`,
  mergeSub: (from, into, index) =>
    `The photo of “${from}” becomes photo ${index} of “${into}”; its spots and books move with it`,
  mergeInto: 'Merge into another shelf…',
  mergeIntoSub: 'This photo becomes one more photo of that shelf',
  rename: 'Rename',
  renameTitle: 'New name',
  renamePh: 'Spot name',
  add: 'Add a spot',
  addLenderTitle: 'Lender name',
  settings: 'Spot settings',
  merge: 'Merge',
  mergePickTitle: 'Merge into which shelf?',
  expand: 'Expand',
  collapse: 'Collapse',
  addedHome: (name) => `Added spot “${name}”`,
  addedLender: (name) => `Added lender “${name}”`,
  renamedToast: (old, name) => `Renamed “${old}” to “${name}”`,
  removedToast: (name) => `Deleted “${name}”`,
  mergedToast: (from, into) => `Merged “${from}” into “${into}”`,
};

/**
 * These texts treat a place on three levels: the whole shelf, its photos, and the spots boxed on a
 * photo. Deleting a spot or a photo moves its books up to the whole shelf, whereas deleting a
 * shelf leaves them without a location.
 */
export const shelfSpotsZh = {
  // The number is printed as given, so the first spot needs 1.
  spotN: (n: number) => `位置 ${n}`,
  // The index counts from 1 as well: 2 and 3 mean the second of three photos.
  photoOf: (index: number, total: number) => `第 ${index} / ${total} 张`,
  namePh: '给这一处起个名（可不填）',
  // An unknown count reads like an empty spot, as 0 and undefined are both falsy.
  hasBooks: (count?: number) => (count ? `这里已有 ${count} 本` : '这里还没有书'),
  remove: '删除',
  removeAsk: (name: string) => `删除「${name}」？`,
  removeSub: (count?: number) =>
    count ? `这里的 ${count} 本书会回到整个书柜（这张照片），书和打卡都不会删` : '这里还没有书',
  removedToast: (name: string) => `已删除「${name}」`,
  shelfGone: '这个书柜已经不在了',
  addPhoto: '再拍一张',
  removePhoto: '删除这张照片',
  // The boxes go in either case, so both texts say so; only the part about books depends on the
  // count.
  removePhotoSub: (count?: number) =>
    count ? `照片上的框一起删掉，这里的 ${count} 本书回到整个书柜` : '照片上的框一起删掉',
  readOnly: '盘点权限关着，这里只能看',
  changeSpot: '换一处',
  // A single photo is not worth a mention, so photos appear from 2 on and spots from 1. The last
  // part always has a text, which keeps the line from being empty: 1, 0, 0 give “还没有书”, and 2, 3,
  // 5 give “2 张照片 · 3 处 · 5 本”.
  rowMeta: (photos: number, spots: number, books: number) =>
    joined([
      photos > 1 && `${photos} 张照片`,
      spots > 0 && `${spots} 处`,
      books ? `${books} 本` : '还没有书',
    ]),
  lastUsed: '上次',
  wholePlace: '记到整个位置',
  wholePlaceLink: '不细分，记到整个位置',
  // The place follows without a space or quotation marks, as finished text.
  pickAt: (place: string) => `记到${place}`,
  pickAtScan: (place: string) => `记到${place}，开始扫`,
  coachTitle: '拖一下，框出书放在哪',
  pickPrompt: '请选择位置',
  tapHint: '轻点可放置同样大小的框',
  nameHint: '比如「左边那摞」「第二层」（可不填）',
  nameDone: '起好了',
  sheetSub: '选一个拍过的位置，扫进来的书都记在这里',
  sheetSubEmpty: '拍一张书柜或某一层，扫进来的书都记在那里',
  sheetSubEmptyChild: '家里还没记过书柜位置，直接扫就好',
  manage: '书架管理',
  newPlace: '新增位置',
  notBoxed: '未框选具体位置',
  borrowed: '这批是借来的',
  skipScan: '跳过，直接扫',
  askOffLink: '书的位置不固定？以后盘点不问',
  skipNote: '跳过的书之后可以在详情里补记位置',
  photosBadge: (count: number) => `${count} 张`,
  batchTo: '本批记到',
  batchFrom: '本批借自',
  // Unlike hasBooks, this has no words of its own for 0 and would show “已扫 0 本”.
  scannedN: (count: number) => `已扫 ${count} 本`,
  noPlace: '本批还没记位置',
  notePlace: '记一下',
};

export const shelfSpotsEn: Texts<typeof shelfSpotsZh> = {
  spotN: (n) => `Spot ${n}`,
  photoOf: (index, total) => `Photo ${index} of ${total}`,
  namePh: 'Name this spot (optional)',
  hasBooks: (count) =>
    count ? `${count} ${count === 1 ? 'book' : 'books'} here` : 'No books here yet',
  remove: 'Delete',
  removeAsk: (name) => `Delete “${name}”?`,
  // The text names the photo because the books stay on it; they lose only the box, not the shelf.
  removeSub: (count) =>
    count
      ? `${count} ${count === 1 ? 'book' : 'books'} here move back to the whole shelf (this photo); nothing is deleted`
      : 'No books here yet',
  removedToast: (name) => `Deleted “${name}”`,
  shelfGone: 'This shelf is no longer here',
  addPhoto: 'Add another photo',
  removePhoto: 'Delete this photo',
  removePhotoSub: (count) =>
    count
      ? `Its boxes go too; ${count} ${count === 1 ? 'book' : 'books'} here move back to the whole shelf`
      : 'Its boxes go too',
  readOnly: 'Cataloguing is switched off for you, so this is read-only',
  changeSpot: 'Change spot',
  // Follows the same rules as in Chinese, with a plural for each part: 2, 1, 1 give “2 photos · 1
  // spot · 1 book”. Photos need no singular, since a single one is left out.
  rowMeta: (photos, spots, books) =>
    joined([
      photos > 1 && `${photos} photos`,
      spots > 0 && `${spots} ${spots === 1 ? 'spot' : 'spots'}`,
      books ? `${books} ${books === 1 ? 'book' : 'books'}` : 'No books yet',
    ]),
  lastUsed: 'Last used',
  wholePlace: 'File to the whole place',
  wholePlaceLink: 'No need to be precise — file to the whole place',
  pickAt: (place) => `File to ${place}`,
  pickAtScan: (place) => `File to ${place} and scan`,
  coachTitle: 'Drag to box where the books are',
  pickPrompt: 'Choose a spot',
  tapHint: 'Tap to drop a box the same size',
  nameHint: 'E.g. “left pile”, “second shelf” (optional)',
  nameDone: 'Done naming',
  sheetSub: 'Pick a place you have photographed; everything you scan goes there',
  sheetSubEmpty: 'Photograph a shelf or one row; everything you scan goes there',
  sheetSubEmptyChild: 'No shelves saved at home yet — just start scanning',
  manage: 'Manage shelves',
  newPlace: 'Add a place',
  notBoxed: 'No spot boxed yet',
  borrowed: 'This batch is borrowed',
  skipScan: 'Skip, just scan',
  askOffLink: 'Books move around? Stop asking when cataloguing',
  skipNote: 'You can add a place later from each book',
  photosBadge: (count) => `${count} ${count === 1 ? 'photo' : 'photos'}`,
  batchTo: 'This batch goes to',
  batchFrom: 'This batch is from',
  // 0 takes the plural, “0 books scanned”, as English has it.
  scannedN: (count) => `${count} ${count === 1 ? 'book' : 'books'} scanned`,
  noPlace: 'No place for this batch',
  notePlace: 'Add one',
};
