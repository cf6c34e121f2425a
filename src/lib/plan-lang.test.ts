/*
 * Checks how a choice of languages travels between its stored forms and the setting of the
 * screens. Tables of cases give raw input to `cleanLangMix`, and the older share with a mix to
 * `planLangOf`. The last two tables build their setting with `planLangOf`, so they also depend on
 * how it cleans a mix.
 */
import { cleanLangMix, planLangOf, planLangToGoals, planSplitCounts } from './plan-lang';

test.each<[unknown, unknown]>([
  [
    '{"mix":[["zh",60],["en",40]]}',
    {
      mix: [
        ['zh', 60],
        ['en', 40],
      ],
    },
  ],
  [{ mix: [['zh', 100]] }, null],
  [
    {
      mix: [
        ['zh', 55],
        ['en', 45],
      ],
    },
    null,
  ],
  [
    {
      mix: [
        ['zh', 100],
        ['en', 0],
      ],
    },
    null,
  ],
  [
    {
      mix: [
        ['zh', 50],
        ['zh', 50],
      ],
    },
    null,
  ],
  [
    {
      mix: [
        ['zh', 50],
        ['bilingual', 50],
      ],
    },
    null,
  ],
  [{ only: ['en', 'tlh', 'en'] }, { only: ['en'] }],
  [
    {
      only: ['tlh'],
      mix: [
        ['zh', 60],
        ['en', 40],
      ],
    },
    null,
  ],
  ['{broken', null],
  [7, null],
])('the stored mix %j', (stored, clean) => {
  expect(cleanLangMix(stored)).toEqual(clean);
});

// A valid mix outranks the share, so 30 with only `ja` gives `ja` alone. Shares outside 0 to 100
// count as the nearer end: 120 means English only.
test.each([
  [30, null, { mode: 'mix', langs: ['zh', 'en'], shares: { zh: 70, en: 30 } }],
  [0, null, { mode: 'only', langs: ['zh'], shares: {} }],
  [120, null, { mode: 'only', langs: ['en'], shares: {} }],
  [null, null, { mode: 'any', langs: [], shares: {} }],
  [30, { only: ['ja'] }, { mode: 'only', langs: ['ja'], shares: {} }],
])('share %s with mix %j', (share, mix, setting) => {
  expect(planLangOf(share, mix)).toEqual(setting);
});

test.each([
  [
    {
      mix: [
        ['en', 40],
        ['zh', 60],
      ],
    },
    40,
  ],
  [
    {
      mix: [
        ['zh', 50],
        ['ja', 50],
      ],
    },
    null,
  ],
  [
    {
      mix: [
        ['zh', 50],
        ['en', 30],
        ['ja', 20],
      ],
    },
    null,
  ],
  [{ only: ['en'] }, 100],
  [{ only: ['zh'] }, 0],
  [{ only: ['zh', 'en'] }, null],
])('the older share of %j', (mix, share) => {
  expect(planLangToGoals(planLangOf(null, mix))).toEqual({ lang_mix: mix, en_share: share });
});

// Five sessions at 50 to 50 are 2.5 each: both round down to 2, and the one left over goes to
// `en`, because the leading `zh` comes last between equal remainders.
test.each([
  [5, { zh: 50, en: 50 }, { zh: 2, en: 3 }],
  [7, { zh: 70, en: 30 }, { zh: 5, en: 2 }],
  [3, { zh: 30, en: 30, fr: 40 }, { zh: 1, en: 1, fr: 1 }],
  [0, { zh: 50, en: 50 }, { zh: 0, en: 0 }],
])('%i sessions over %j', (total, shares, counts) => {
  expect(planSplitCounts(total, planLangOf(null, { mix: Object.entries(shares) }))).toEqual(counts);
});
