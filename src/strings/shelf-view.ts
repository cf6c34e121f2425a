/*
 * Words the panel that arranges the shelf, the card of a set and the switch for a single set, in
 * Chinese and in English. Many entries come in a pair, one for sets folded into a card and one for
 * sets spread out book by book, and the caller picks the half that fits the current setting.
 * Several functions treat a count of 0 as a case of its own and return an invitation or a plain
 * statement instead of a number.
 */
import { joined } from './format';
import { type Texts } from './texts';

export const shelfViewZh = {
  button: '书架怎么摆',
  title: '书架怎么摆',
  order: '顺序',
  layout: '样子',
  sets: '套装',
  orderRecent: '最近放上来',
  orderTitle: '书名 A–Z',
  orderShuffle: '随手翻翻',
  layoutGrid: '封面墙',
  layoutList: '列表',
  setsFold: '收成一张卡',
  setsSpread: '一本本摆开',
  // With 0 this is an invitation to choose some sets; with 2 it reports "单独摆开 2 套".
  overridesSpread: (count: number) => (count ? `单独摆开 ${count} 套` : '单独摆开几套'),
  overridesFold: (count: number) => (count ? `单独收起 ${count} 套` : '单独收起几套'),
  pickTitleSpread: '单独摆开哪几套',
  pickTitleFold: '单独收起哪几套',
  // With `changed` at 0, the second item is the number 0 and not a text. This relies on `joined`
  // to take such an item and leave it out.
  pickCount: (sets: number, changed: number) =>
    joined([`书架上的套装 · ${sets}`, changed && `设过 ${changed} 套`]),
  clearAll: '全部关掉',
  inShelf: (count: number) => `在架 ${count} 册`,
  shuffled: '随手翻翻',
  reshuffle: '换一批',
  volBadge: (n: number) => `第 ${n} 册`,
  detailSwitch: '在书架上一本本摆开',
  detailOthersFold: '书架上其他套装是收起的',
  detailOthersSpread: '书架上其他套装是摆开的',
  detailMatch: '改回一样',
  expand: '展开这一套',
  collapse: '收起这一套',
  // 0 becomes "没读过" rather than "读过 0 次".
  readCount: (count: number) => (count ? `读过 ${count} 次` : '没读过'),
  letterIndex: '按首字母跳',
};

export const shelfViewEn: Texts<typeof shelfViewZh> = {
  button: 'Arrange shelf',
  title: 'Arrange shelf',
  order: 'Order',
  layout: 'View',
  sets: 'Box sets',
  orderRecent: 'Recently added',
  orderTitle: 'Title A–Z',
  orderShuffle: 'Shuffle',
  layoutGrid: 'Covers',
  layoutList: 'List',
  setsFold: 'One card a set',
  setsSpread: 'Every book',
  // 0 is tested first, so the inner choice only separates 1 from more: "1 set shown book by book",
  // "3 sets shown book by book".
  overridesSpread: (count) =>
    !count
      ? 'Show some sets book by book'
      : `${count} ${count === 1 ? 'set' : 'sets'} shown book by book`,
  overridesFold: (count) =>
    !count
      ? 'Keep some sets as one card'
      : `${count} ${count === 1 ? 'set' : 'sets'} kept as one card`,
  pickTitleSpread: 'Show book by book',
  pickTitleFold: 'Keep as one card',
  pickCount: (sets, changed) =>
    joined([
      `${sets} ${sets === 1 ? 'set' : 'sets'} on the shelf`,
      changed && `${changed} changed`,
    ]),
  clearAll: 'Turn all off',
  inShelf: (count) => `${count} on the shelf`,
  shuffled: 'Shuffled',
  reshuffle: 'Shuffle again',
  volBadge: (n) => `Vol. ${n}`,
  detailSwitch: 'Show each book on the shelf',
  detailOthersFold: 'Other sets are kept as one card',
  detailOthersSpread: 'Other sets are shown book by book',
  detailMatch: 'Match them',
  expand: 'Expand this set',
  collapse: 'Collapse this set',
  readCount: (count) => (count ? `Read ${count}×` : 'Not read yet'),
  letterIndex: 'Jump to letter',
};
