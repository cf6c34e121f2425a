/*
 * Guards the FAQ against renamed buttons: each name that an answer puts in quotes must be among
 * the app's texts in the same language.
 */
import { strings } from '@/strings';

import { FAQ } from '../../../service/content/faq';

const textsIn = (texts: object): string[] =>
  Object.values(texts).flatMap((text) => {
    if (typeof text === 'string') return text;
    return typeof text === 'object' ? textsIn(text) : [];
  });

test.each([
  ['zh', /「(.+?)」/g],
  ['en', /“(.+?)”/g],
] as const)('the app has every button that an answer names: %s', (lang, quoted) => {
  const t = strings(lang);
  // `textsIn` skips texts that are functions, so this one is called by hand to get its wording
  // into the set.
  const names = new Set([...textsIn(t), t.home.chipBorrowed(0)]);
  const answers = FAQ.map(({ [lang]: [, , answer] }) => answer).join();
  const named = [...answers.matchAll(quoted)].map(([, name]) => name!.replace('’', "'"));
  expect(named.filter((name) => !names.has(name))).toEqual([]);
});
