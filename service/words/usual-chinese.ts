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
  节 seasonal festival, 里 inside, 唉 alas, 望 to gaze, 为 because, 哪 which, 丢 to throw, 猪 pig, 老 old,
  兔子 rabbit, 木头 log, 弹 to pluck, 哄 to coax, 撒 to scatter, 咽 to swallow, 划 to row, 儿 child,
  老公 (coll.) husband, 呱呱 (onom.) sound made by frogs, 汪汪 woof,
  游 to swim, 咸 salt, 回 to go back, 蒸 (of cooking) to steam, 钻 to get into, 刚 just, 喔 (onom.) cry,
  底 bottom, 剪 to cut, 双 pair, 顶 top, 层 layer, 间 room, 总 in every case, 记 to remember, 盖 to cover,
  钟 clock, 一边 doing while`;

const usual = new Map(
  WORDS.split(/,\s+/).map((text) => {
    const [word = '', ...meaning] = text.trim().split(' ');
    return [word, meaning.join(' ')];
  }),
);

/** Neighbours that give a character another meaning, though the dictionary has no word for both. */
const BESIDE: [neighbours: RegExp, meaning: string][] = [
  [/长[高出满胖成得着在]/, 'to grow'],
  [/倒[进出满掉给]|倒了?[一两半水茶牛果]/, 'to pour'],
  [/[一二两三四几排]行(?!人)/, '(bound form) row'],
  [/转[圈啊呀个来动得]|[旋打]转|地转(?!身)/, 'to revolve'],
  [/[晾晒擦吹烤烘]干|干了?([，。！]|$)/, 'dry'],
  [/[门窗墙石地树牙]缝/, 'seam'],
  [/扇[着了耳翅]/, 'to fan'],
  [/[吃煮碗]面/, 'noodles'],
  [/背[着起]/, 'to carry on the back'],
  [/不行|行[吗啊吧]/, 'all right'],
  [/得了?第/, 'to obtain'],
  [/[得不]着/, '(after a verb)'],
  [/.[得不]了/, '(used with 得'],
];

/** What a character means beside its neighbours in a sentence, if these tell. */
export const meaningBeside = (character: string, sentence: string): string | undefined =>
  BESIDE.find(([neighbours]) => neighbours.exec(sentence)?.[0].includes(character))?.[1];

export const isUsual = (word: string, explanation: string): boolean =>
  usual.has(word) && explanation.startsWith(usual.get(word)!);
