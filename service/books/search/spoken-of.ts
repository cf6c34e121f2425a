/**
 * Words that tell nothing about a subject: people say them around what they ask for, and titles
 * about anything have them.
 */
const IDLE = new Set(
  `about after all also am an and are as at be because been before being best big book books but by can children
  come comes could did do does for first from get gets go goes going good got had has have he her him his how if
  in into is it its just kids learn learning let like little love made make makes may me more must my new no not
  of off on one only or our out over read reading she should so some stories story than that the their them then
  there these they this those to too under until up us very was we went were what when where which who why will
  with would you your
  一个 一只 一点 一起 什么 他们 但是 你们 关于 可以 喜欢 因为 它们 没有 为什么 了解 孩子 学习 宝宝 小朋友 怎么 我们 所以 故事
  更多 爱上 知道 系列 绘本 自己 认识 这个 那个 阅读`.split(/\s+/),
);

export const isIdle = (word: string): boolean => IDLE.has(word);

const ENGLISH = /\p{Script=Latin}+/gu;

/** A word with its possible singulars and plurals: "fox" and "foxes", "baby" and "babies". */
function formsOf(word: string): string[] {
  if (word.length < 3) return [word];
  const many = [`${word}s`, `${word}es`, word.replace(/y$/, 'ies')];
  const one = [word.replace(/s$/, ''), word.replace(/es$/, ''), word.replace(/ies$/, 'y')];
  return [word, ...many, ...one.filter(({ length }) => length > 2)];
}

/**
 * Returns a function that finds which of these words a text mentions, such as a title or a summary.
 * Words and text are in their search form. English words count only as a whole, in singular or
 * plural. Chinese has no spaces between words, so there any place in the text counts.
 */
export function spokenOf(words: string[]): (text: string) => string[] {
  const asked = words
    .filter((word) => !isIdle(word))
    .map((word) => ({ word, forms: word.match(ENGLISH)?.slice(0, 1).flatMap(formsOf) }));
  return (text) => {
    const said = new Set(text.match(ENGLISH));
    return asked
      .filter(({ word, forms }) => forms?.some((form) => said.has(form)) ?? text.includes(word))
      .map(({ word }) => word);
  };
}
