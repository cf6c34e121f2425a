/** Said around what somebody asks for, and in titles about anything. */
const IDLE = new Set(
  `about all and are at be best big book books can children do first for from good have her his how in is it
  its kids learn learning like little love more my new no not of on one our out read reading stories story
  that the their this time to up us we what when where who why with you your
  一个 一点 什么 你们 关于 喜欢 为什么 了解 孩子 学习 宝宝 小朋友 怎么 我们 故事 更多 爱上 知道 系列 绘本 自己 认识 阅读`.split(
    /\s+/,
  ),
);

const ENGLISH = /\p{Script=Latin}+/gu;

/** "Foxes" are more than one "fox", and "babies" than one "baby". */
const isPlural = (many: string, one: string) =>
  one.length > 2 && [`${one}s`, `${one}es`, one.replace(/y$/, 'ies')].includes(many);

/** Whether a title, in its search form, tells of a book about the word. Chinese runs on there. */
export function titleSays(title: string, word: string): boolean {
  if (IDLE.has(word)) return false;
  const [asked] = word.match(ENGLISH) ?? [];
  if (!asked) return title.includes(word);
  return (title.match(ENGLISH) ?? []).some(
    (said) => said === asked || isPlural(said, asked) || isPlural(asked, said),
  );
}
