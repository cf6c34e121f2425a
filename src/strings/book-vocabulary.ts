/*
 * Supplies the display words for a book's language, the abilities it is scored on and its genre,
 * each as a Chinese table and an English one with the same keys. The keys are what the two
 * languages share, so a lookup by one key gives the matching word in either. The English tables
 * take their type from the Chinese ones, which makes the Chinese side the place to start when a
 * key is added. Nothing in the types ties one Chinese table to another: the two ability tables,
 * like the two genre tables, have equal key lists only because they are kept alike by hand.
 */
import { type Texts } from './texts';

/**
 * `zh` and `en` are languages of a book here, not of the interface: langBadgeZh.en is '英文' and
 * langBadgeEn.zh is 'Chinese'. `bilingual`, `wordless` and `other` share the key list, so one
 * lookup also covers books that have no single named language.
 */
export const langBadgeZh = {
  zh: '中文',
  en: '英文',
  bilingual: '中英双语',
  wordless: '无字书',
  es: '西班牙语',
  fr: '法语',
  de: '德语',
  it: '意大利语',
  pt: '葡萄牙语',
  nl: '荷兰语',
  ja: '日语',
  ko: '韩语',
  ru: '俄语',
  other: '其他语种',
};

export const langBadgeEn: Texts<typeof langBadgeZh> = {
  zh: 'Chinese',
  en: 'English',
  bilingual: 'Bilingual',
  wordless: 'Wordless',
  es: 'Spanish',
  fr: 'French',
  de: 'German',
  it: 'Italian',
  pt: 'Portuguese',
  nl: 'Dutch',
  ja: 'Japanese',
  ko: 'Korean',
  ru: 'Russian',
  other: 'Other language',
};

/**
 * These six keys must also be present in abilityDescriptionsZh, which is typed on its own and
 * would not report a label without a description.
 */
export const abilityLabelsZh = {
  language: '语言',
  social: '社会',
  science: '科学',
  art: '艺术',
  health: '健康',
  learning: '学习品质',
};

export const abilityLabelsEn: Texts<typeof abilityLabelsZh> = {
  language: 'Language',
  social: 'Social',
  science: 'Science',
  art: 'Art',
  health: 'Health',
  learning: 'Learning',
};

/**
 * Each text says what makes a book score high, so it has to be reworded when the scoring it
 * describes changes. `learning` names a different framework from the other five, which is why its
 * text opens differently.
 */
export const abilityDescriptionsZh = {
  language:
    '《指南》语言领域：倾听与表达、阅读与书写准备。词汇丰富、句式有变化、押韵重复、叙事完整的书得分高。',
  social:
    '《指南》社会领域：人际交往与社会适应。讲情绪认知、同理心、友谊、分离焦虑、家庭关系、分享与规则的书得分高。',
  science:
    '《指南》科学领域：科学探究 + 数学认知。讲因果、分类、排序、数量与空间、动植物、天文、机械原理的书得分高。',
  art: '《指南》艺术领域：感受与欣赏、表现与创造。插画风格独特、构图讲究、色彩有表现力、想象力丰富的书得分高。',
  health:
    '《指南》健康领域：身心状况、生活习惯与生活能力、安全自护。讲刷牙睡觉、自己吃饭穿衣、情绪安抚、安全常识的书得分高。',
  learning:
    'Head Start ELOF 的「学习品质」：好奇心与主动性、专注与坚持、想象与创造、面对困难的态度。主角反复尝试、遇到挫折不放弃的书得分高。',
};

/**
 * The five domain texts leave out the title of the Chinese guide and name only the domain, while
 * `learning` keeps its Head Start ELOF reference. The wording may differ, but each pair must
 * promise the same grounds for a high score.
 */
export const abilityDescriptionsEn: Texts<typeof abilityDescriptionsZh> = {
  language:
    'Language domain: listening, speaking, and early literacy. Books score high for rich vocabulary, varied sentence patterns, rhyme and repetition, and a complete narrative.',
  social:
    'Social domain: relationships and social adjustment. Books about emotions, empathy, friendship, separation anxiety, family, sharing and rules score high.',
  science:
    'Science domain: scientific inquiry plus early maths. Books about cause and effect, sorting, sequencing, quantity and space, animals and plants, astronomy or how things work score high.',
  art: 'Art domain: appreciating and creating. Books with a distinctive illustration style, considered composition, expressive colour and strong imagination score high.',
  health:
    'Health domain: physical and emotional wellbeing, daily habits and self-care, safety. Books about brushing teeth, bedtime, dressing and feeding oneself, calming down, or staying safe score high.',
  learning:
    'Approaches to Learning (Head Start ELOF): curiosity and initiative, focus and persistence, imagination and creativity, and how one handles difficulty. Books whose character keeps trying after setbacks score high.',
};

/**
 * `science` is a key in the ability tables too, with another meaning: here it gives '科普百科', there
 * '科学'. A genre key must therefore be looked up in a genre table only.
 */
export const genresZh = {
  growth: '生活成长',
  school: '校园故事',
  fantasy: '童话奇幻',
  scifi: '科幻',
  mystery: '侦探悬疑',
  adventure: '冒险探险',
  humor: '幽默搞笑',
  animal: '动物故事',
  myth_folk: '神话民间与经典',
  poetry: '诗歌童谣',
  comics: '漫画与图像小说',
  science: '科普百科',
  concept: '认知启蒙',
  history: '历史与文化',
  biography: '人物传记',
  society: '社会与思辨',
  arts: '艺术与创作',
};

export const genresEn: Texts<typeof genresZh> = {
  growth: 'Everyday life & growing up',
  school: 'School stories',
  fantasy: 'Fairy tales & fantasy',
  scifi: 'Science fiction',
  mystery: 'Mystery & detective',
  adventure: 'Adventure',
  humor: 'Humour',
  animal: 'Animal stories',
  myth_folk: 'Myths, folktales & classics',
  poetry: 'Poetry & rhymes',
  comics: 'Comics & graphic novels',
  science: 'Science & nature',
  concept: 'Early concepts',
  history: 'History & culture',
  biography: 'Biography',
  society: 'Society & big ideas',
  arts: 'Arts & making',
};

/**
 * The same 17 keys as genresZh with shorter words. In Chinese only `myth_folk`, `comics`,
 * `history`, `society` and `arts` differ from the long form, for example '漫画与图像小说' becomes '漫画'.
 * The type is independent of genresZh, so a genre added to one has to be added to the other as
 * well.
 */
export const genresShortZh = {
  growth: '生活成长',
  school: '校园故事',
  fantasy: '童话奇幻',
  scifi: '科幻',
  mystery: '侦探悬疑',
  adventure: '冒险探险',
  humor: '幽默搞笑',
  animal: '动物故事',
  myth_folk: '神话经典',
  poetry: '诗歌童谣',
  comics: '漫画',
  science: '科普百科',
  concept: '认知启蒙',
  history: '历史文化',
  biography: '人物传记',
  society: '社会思辨',
  arts: '艺术创作',
};

/**
 * Typed from the short Chinese table, not from genresEn. Most entries cut the long name down, as
 * 'Mystery & detective' to 'Mystery', while 'Adventure', 'Humour' and 'Biography' are the same in
 * both.
 */
export const genresShortEn: Texts<typeof genresShortZh> = {
  growth: 'Daily life',
  school: 'School',
  fantasy: 'Fantasy',
  scifi: 'Sci-fi',
  mystery: 'Mystery',
  adventure: 'Adventure',
  humor: 'Humour',
  animal: 'Animals',
  myth_folk: 'Myths',
  poetry: 'Poetry',
  comics: 'Comics',
  science: 'Science',
  concept: 'Concepts',
  history: 'History',
  biography: 'Biography',
  society: 'Society',
  arts: 'Arts',
};
