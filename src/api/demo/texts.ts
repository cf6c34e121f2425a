/**
 * What the demo family is called and what its parents wrote. The focuses of a goal are stored in
 * Chinese, whatever the app's language.
 */
const zh = {
  girl: '小满',
  boy: '小树',
  mom: '妈妈',
  dad: '爸爸',
  lender: '区图书馆少儿馆',
  // The name is a parameter because each language attaches it in its own way.
  bedtimeList: (name: string) => `${name}的睡前书`,
  winterList: (name: string) => `${name}的寒假书单`,
  focuses: ['情绪管理', '睡前安抚'],
  schoolFocuses: ['识字与词汇积累', '专注力培养'],
  // Takes the ability's label, already in the user's language, as `demoPlan` looks it up.
  planTheme: (ability: string) => `这一周多读读「${ability}」`,
  planEndTheme: '这一周把手上的书读完',
  note: '刚读完就要再来一遍，一直指着图里的小东西说给我听。下次换孩子来讲这个故事。',
  schoolNote: '一口气自己读了三章，吃晚饭的时候还在讲。问想和书里的谁做朋友，认真想了好久。',
  planTips:
    '先别问学到了什么，说说你自己的感受，比如「看到这里，我有点舍不得翻页」。孩子往往会接着说下去。',
  schoolPlanTips: '孩子自己读完一本，不用考内容，问问想和书里的谁做朋友，往往能聊上好一阵。',
};

/**
 * Derived from the Chinese texts, so a text added there has to be added in English too before the
 * code compiles.
 */
export type DemoTexts = typeof zh;

/**
 * Both focus lists are the very arrays of `zh`, not copies: changing one in place would change it
 * for both languages.
 */
const en: DemoTexts = {
  girl: 'Mia',
  boy: 'Leo',
  mom: 'Mom',
  dad: 'Dad',
  lender: 'Public library · Kids',
  bedtimeList: (name) => `${name}'s bedtime books`,
  winterList: (name) => `${name}'s winter break list`,
  focuses: zh.focuses,
  schoolFocuses: zh.schoolFocuses,
  // The label goes in as it is: "Focus" would give "A week of Focus".
  planTheme: (ability) => `A week of ${ability}`,
  planEndTheme: 'A week to finish what you started',
  note: 'Asked for it again at once and kept pointing things out in the pictures. Next time it’s the little one’s turn to tell the story.',
  schoolNote:
    'Read three chapters alone in one go and was still talking about them at dinner. I asked who in the book would make a good friend: that took a long think.',
  planTips:
    'Instead of asking what your child learned, share a feeling of your own first, like “I didn’t want to turn this page.” Children usually pick up the thread.',
  schoolPlanTips:
    'When your child finishes a book alone, skip the quiz and ask who in it would make a good friend. That usually starts a long talk.',
};

/**
 * Only exactly `en` gives English; any other value, even `en-US`, gives the Chinese texts.
 */
export const demoTexts = (lang: string): DemoTexts => (lang === 'en' ? en : zh);
