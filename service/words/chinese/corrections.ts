/**
 * What picture books mean by words that can be said in several ways, or for which the dictionary
 * puts something else first. Each stands with the beginning of its usual explanation there.
 */
const WORDS = `
  还 still, 都 all, 数 to count, 教 to teach, 得 to have to, 切 to cut, 种 to plant, 累 tired, 盛 to hold,
  干 to do, 塞 to plug, 剥 to shell, 削 to peel, 打 to hit, 被 used to indicate passive, 困 sleepy,
  别 don't, 才 then and, 太 too, 更 more, 给 to give, 角 horn, 冲 to rush, 挑 to choose, 薄 thin,
  待 to stay, 闻 to smell, 站 to stand, 热 hot, 裤 trousers, 钱 money, 话 spoken words, 怪 odd, 朝 towards,
  丑 ugly, 把 (used to put, 沙 sand, 端 to hold, 摔 to fall, 修 to repair, 缝 to sew, 闪 a flash,
  滚 to roll, 关 to close, 让 to let, 跟 with, 孵 to hatch, 扎 to tie, 系 to button up, 影 shadow,
  节 seasonal festival, 里 inside, 唉 alas, 望 to gaze, 为 for, 哪 which, 丢 to throw, 猪 pig, 老 old,
  弹 to pluck, 哄 to coax, 撒 to scatter, 咽 to swallow, 划 to row, 儿 child, 游 to swim, 咸 salt,
  回 to go back, 蒸 (of cooking) to steam, 钻 to get into, 刚 just, 喔 (onom.) cry, 剪 to cut, 双 pair,
  顶 top, 层 layer, 间 room, 总 in every case, 记 to remember, 盖 to cover, 钟 clock, 便 equivalent to,
  差 to fall short, 闷 stuffy, 挨 close to, 生 life, 量 to measure, 转 to revolve, 几 how many,
  亲 to kiss, 灰 gray, 带 to take along, 成 to become, 将 will, 接 to catch, 拧 to twist,
  响 to make a sound, 蚂 ant, 折 to fold, 派 (loanword) pie, 化 to melt, 兔子 rabbit, 木头 log,
  老公 (coll.) husband, 呱呱 (onom.) sound made by frogs, 汪汪 woof, 一边 doing while, 哗啦 (onom.), 常 often`;

/**
 * Characters that mean something else beside certain neighbours, as patterns: 长 is "long", but "to
 * grow" in 长高 and 长满.
 */
const BESIDE = `
  长[高出满胖成得着在了] to grow
  倒[进出满掉给]|倒在.{1,2}里|倒了?[一两半水茶牛果] to pour
  倒在(?!.{1,2}里) to fall
  倒[挂立着] to invert
  转[过身头弯向] to change direction
  [一二两三四几排]行(?!人) (bound form) row
  [晾晒擦吹烤烘]干|干了?([，。！]|$) dry
  [门窗墙石地树牙头帘]缝|缝里 seam
  扇[着了耳翅动风扇] to fan
  [吃煮碗]面([，。！]|$) noodles
  背[着起我你他她它] to carry
  背.?.?[诗课] to learn by heart
  不行|行[吗啊吧] all right
  得了?第|[^记觉懂]得了[一两三几个] to obtain
  [得不找]着 (after a verb)
  .不了|.得了([，。！？吗]|$) (used with 得
  好[问学动](?!题) to be fond of
  落在?.?后 to lag
  落在家 to leave behind
  弹[来去了到开起出回一两三几] to spring
  [多各]种 kind
  当(?=.+时) when
  结[满出]|结了(?!冰) (of a plant)
  [子墙屋街]角 corner
  对角 horn
  钻[进出到] to get into
  因为 because of
  还[书伞钱回] to return
  [小吹]号 horn
  和[泥面] to mix
  泡[在着了澡进茶] to soak
  [包饼果药肉]铺 shop
  扎[到进伤手针破]|刺扎 to prick
  挨[骂打饿了] to suffer
  重重地 heavy
  [^目]的(?!确) of;
  [^得不]了(?![解不]) (completed
  得出来|得[进动住] structural
  生日 to be born
  每.都 all
  数[到一了着]|[在着]数 to count
  [学教]会 can
  [一二两三四五六七八九十]号 ordinal number
  之间 between
  [滚跑跳游爬飞走穿]过 to cross
  露[在出了着] to show
  正[在要] just (at
  生[蛋下出]|生了(?![气病]) to give birth
  冠军 to be first
  [二两三四五六七八九十几]点([，。！钟了半]|$) (after a number) o'clock
  [抬仰]起 to raise
  开[着车船] to turn on
  点了?点?头 to nod
  [一两三几]道 classifier
  [晕想]吐|吐了([，。！]|$) to vomit
  [来去]接 to meet
  碰到 to touch
  [窗阳]台 platform
  朝[霞阳] morning
  冒着?[热白黑大气烟泡汗] to emit
  照.?相|张相 appearance
  调[大小高低] to adjust
  个会(?!儿) meeting
  没有 (negative
  挑[着起]|[肩一]挑 to carry
  [吃喝用]光 used up
  [远前地]方 place
  [穿戴]着 aspect particle
  [里外前后上下]面 side
  [累饿渴困冷热大小高矮胖瘦快慢急忙长短远近多好美甜酸辣香臭脏乱净静亮黑白红绿重轻疼痛湿圆硬乐兴气过齐]得 structural`;

/** A word or pattern, and the beginning of its explanation. */
function partsOf(line: string): [words: string, meaning: string] {
  const [words = '', ...meaning] = line.trim().split(' ');
  return [words, meaning.join(' ')];
}

const byWord = new Map(WORDS.split(/,\s+/).map(partsOf));
const beside = BESIDE.trim()
  .split('\n')
  .map(partsOf)
  .map(([words, meaning]) => ({ neighbours: new RegExp(words), meaning }));

export const isUsual = (word: string, explanation: string): boolean =>
  byWord.has(word) && explanation.startsWith(byWord.get(word)!);

/** Whether the neighbours of a character in a sentence give it this meaning. */
export const isToldBeside = (character: string, sentence: string, explanation: string): boolean =>
  beside.some(
    ({ neighbours, meaning }) =>
      explanation.startsWith(meaning) && neighbours.exec(sentence)?.[0].includes(character),
  );
