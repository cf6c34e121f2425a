/**
 * What picture books mean by words that can be said in several ways, or for which the dictionary
 * puts something else first. Each stands with the beginning of its usual explanation there.
 */
const WORDS = `
  长 long, 还 still, 都 all, 数 to count, 教 to teach, 哦 oh (interjection indicating that,
  没 (negative, 好 good, 得 to have to, 号 ordinal, 切 to cut, 背 the back, 倒 to fall,
  藏 to conceal, 种 to plant, 累 tired, 盛 to hold, 干 to do, 塞 to plug, 剥 to shell, 削 to peel,
  打 to hit, 被 used to indicate passive, 困 sleepy, 别 don't, 才 then and, 太 too, 更 more,
  给 to give, 角 horn, 冲 to rush, 卷 to roll, 吓 to frighten, 挑 to choose, 薄 thin, 待 to stay,
  闻 to smell, 站 to stand, 热 hot, 裤 trousers, 钱 money, 话 spoken words, 怪 odd, 朝 towards,
  丑 ugly, 把 (used to put, 沙 sand, 端 to hold, 摔 to fall, 修 to repair, 缝 to sew, 闪 a flash,
  滚 to roll, 关 to close, 让 to let, 跟 with, 孵 to hatch, 扎 to tie, 系 to button up, 影 shadow,
  节 seasonal festival, 头 head, 里 inside, 唉 alas, 望 to gaze, 当 to be, 为 because, 哪 which,
  丢 to throw, 尝 to taste, 猪 pig, 老 old, 兔子 rabbit, 木头 log, 故事 narrative, 妻子 wife,
  老公 (coll.) husband, 便便 poo, 好玩 amusing`;

const usual = new Map(
  WORDS.split(/,\s+/).map((text) => {
    const [word = '', ...meaning] = text.trim().split(' ');
    return [word, meaning.join(' ')];
  }),
);

export const isUsual = (word: string, explanation: string): boolean =>
  usual.has(word) && explanation.startsWith(usual.get(word)!);
