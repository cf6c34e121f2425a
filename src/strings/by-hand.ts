/*
 * Pairs a Chinese and an English table in which the way forward is typing a title, scanning again
 * or asking a parent. Most entries are fixed strings; a few are functions that put an ISBN, a
 * search text or a child's name into the sentence. Keys ending in `ForChild` are the variants that
 * send the reader to a parent instead of asking for the title directly, so a change to one wording
 * usually concerns its partner too.
 */
import { type Texts } from './texts';

/** Texts for services that can't read photos or evaluate books: how users do it by hand. */
export const byHandZh = {
  type: '填书名',
  unknown: '没查到这本的书名',
  unknownForChild: '没查到这本的书名，可以请家长来填',
  pageHint: '没查到这本书的资料。照着书上填一下书名就好。',
  pageHintForChild: '没查到这本书的资料，书名可以请家长来填。',
  checkinHint: '没查到书名 · 记完这次，顺手填上',
  soughtHint: '书名还在查 · 记完这次，也可以自己填上',
  sheetSub: '按书名找一找，找不到就用你填的',
  sheetOther:
    '这串号不像图书条码（书是 978/979 开头，期刊是 977）——扫到的可能是玩具、食品。确实是一本书/刊物的话，搜书名就好。',
  sheetForChild: '没查到这本书的名字。可以先读着，书名请家长来填。',
  // The ISBN is inserted exactly as passed, without grouping or hyphens being added.
  parkedDetail: (isbn: string) => `书号 ${isbn} · 点开填书名`,
  missDetail: '只差一个书名，填一次就好',
  failedDetail: '填上书名就好，也可以晚点再扫一次',
  nonBookCode: '这个条码不是书号，认不出是哪本书',
  idleHint: '一直扫不出来？直接填书名也行',
  entryFallback: '扫不出条形码？填书名',
  ownCover: '按封面找自家的书',
  ownCoverCaption: '和你家书的封面比对',
  noneOfThese: '都不是，填书名',
  notThisType: '填书名，换成它',
  // The query is shown inside corner brackets as it was given; an empty one would leave an empty
  // pair of brackets.
  notFound: (query: string) => `没找到「${query}」`,
  titleDesc: '照着书上的书名填',
  correctDesc: '勾上不对的地方，填上正确的值。',
  volumesFooter: '只写知道名字的册。',
  // `||` rather than `??` is needed here, because an empty name must fall back as well as null or
  // undefined. emptyPlan('') and emptyPlan() both speak of '孩子', while emptyPlan('Mia') puts 'Mia'
  // in its place.
  emptyPlan: (name?: string | null) =>
    `按家里的藏书、学习目标和${name || '孩子'}读过什么，安排未来 7 天每天读什么。`,
  noIsbnHint: '没有书号的几本搬不过来，盘点时扫码 / 填书名就行',
  failedCardSubNoIsbn: '大多没有书号 · 盘点时扫码 / 填书名就行',
  failedCardSub: '盘点时扫一下条码，或者填书名',
};

/**
 * The functions below leave their parameters untyped, since the types come from the Chinese table
 * through `Texts`. Changing a signature there changes what these receive.
 */
export const byHandEn: Texts<typeof byHandZh> = {
  type: 'Type the title',
  unknown: 'No title found for this one',
  unknownForChild: 'No title found for this one. A parent can type its title',
  pageHint: "We couldn't find this book's details. Just copy its title from the cover.",
  pageHintForChild: "We couldn't find this book's details. A parent can type its title.",
  checkinHint: 'No title found · log this, then type its title',
  soughtHint: 'Still being looked up · log this, then type its title if you like',
  sheetSub: 'Search by title — if nothing fits, what you type will do',
  sheetOther:
    "This doesn't look like a book barcode (books start with 978/979, magazines with 977) — it may be a toy or some food. If it is a book or magazine, search for its title.",
  sheetForChild: 'No title found for this book. You can read it now, and a parent types its title.',
  parkedDetail: (isbn) => `ISBN ${isbn} · Tap to type its title`,
  missDetail: 'All it needs is its title — typing it once is enough',
  failedDetail: 'All it needs is its title, or scan it again later',
  nonBookCode: "This barcode isn't an ISBN, so it can't tell which book this is",
  idleHint: 'Barcode not scanning? Just type the title',
  entryFallback: 'Barcode will not scan? Type the title',
  ownCover: 'Find ours by cover',
  ownCoverCaption: "Compared with the covers of your family's books",
  noneOfThese: 'None of these — type the title',
  notThisType: 'Type the title to switch',
  notFound: (query) => `Nothing found for “${query}”`,
  titleDesc: 'Copy the title from the book',
  correctDesc: 'Tick what is wrong and enter the right value.',
  volumesFooter: 'Only list volumes you know the title of.',
  // Follows the same fallback as the Chinese text: a missing or empty name reads 'what your child
  // has read'.
  emptyPlan: (name) =>
    `The next 7 days are planned from your shelf, your goals and what ${name || 'your child'} has read.`,
  noIsbnHint:
    'Books without an ISBN can’t come over. Scan them or type their titles during a shelf check',
  failedCardSubNoIsbn: 'Mostly no ISBN · scan them or type the titles during a shelf check',
  failedCardSub: 'Scan them or type the titles during a shelf check',
};
