/**
 * The providers where most people have their mail. If two are equally close to what was typed, the
 * first one is suggested.
 */
const DOMAINS = [
  'qq.com',
  '163.com',
  '126.com',
  'foxmail.com',
  'sina.com',
  'sina.cn',
  'yeah.net',
  '139.com',
  '189.cn',
  'sohu.com',
  'gmail.com',
  'outlook.com',
  'hotmail.com',
  'icloud.com',
  'yahoo.com',
  'live.com',
  'me.com',
];

/**
 * How many typing mistakes lie between two words. Each is a letter that is missing, wrong or too
 * much, or two letters that are swapped.
 */
export function distance(one: string, other: string): number {
  let beforeLast: number[] = [];
  let last = Array.from({ length: other.length + 1 }, (_, at) => at);
  for (let i = 1; i <= one.length; i++) {
    const row = [i];
    for (let j = 1; j <= other.length; j++) {
      const isSame = one[i - 1] === other[j - 1];
      let least = Math.min(last[j]! + 1, row[j - 1]! + 1, last[j - 1]! + (isSame ? 0 : 1));
      const isSwapped =
        i > 1 && j > 1 && one[i - 1] === other[j - 2] && one[i - 2] === other[j - 1];
      if (isSwapped) least = Math.min(least, beforeLast[j - 2]! + 1);
      row.push(least);
    }
    beforeLast = last;
    last = row;
  }
  return last[other.length]!;
}

/** The address that was probably meant. */
export function suggestEmail(text: string): string | null {
  const at = text.lastIndexOf('@');
  if (at < 1) return null;
  const typed = text
    .slice(at + 1)
    .trim()
    .toLowerCase();
  if (typed.length < 4 || DOMAINS.includes(typed)) return null;
  const steps = DOMAINS.map((domain) => distance(typed, domain));
  const least = Math.min(...steps);
  const closest = DOMAINS[steps.indexOf(least)]!;
  return least <= (closest.length <= 7 ? 1 : 2) ? `${text.slice(0, at)}@${closest}` : null;
}
