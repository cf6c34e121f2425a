/**
 * Systems that tell how hard a book is to read, and the texts that explain them to parents. These
 * texts have a table of their own, since nothing else in the app speaks of such systems.
 */
export const LEVEL_SYSTEMS = [
  'ort',
  'bigcat',
  'band',
  'raz',
  'heinemann',
  'readgrow',
  'dkreaders',
] as const;
/**
 * Indexing the tuple with `number` gives the union 'ort' | 'bigcat' | … | 'dkreaders'. That works
 * because `as const` keeps the literals; without it the type would widen to string. A new system
 * is added to the array and the type follows, but its label and help under `native` have to be
 * written by hand, since that object's type is inferred on its own and isn't compared with this
 * union.
 */
export type LevelSystem = (typeof LEVEL_SYSTEMS)[number];

/**
 * These ids are the keys of `descriptions`, where a measure has one explaining text and no label
 * of its own. ar_interest_level is the odd one out: it rates which grades the subject suits, not
 * how hard the words are, and its display name is the separate `arInterestLabel`.
 */
export const LEVEL_MEASURES = ['lexile', 'atos', 'grl', 'dra', 'ar_interest_level'] as const;
/**
 * Not exported, so importers meet these ids through LevelTopic or derive the type again from
 * LEVEL_MEASURES.
 */
type LevelMeasure = (typeof LEVEL_MEASURES)[number];

/**
 * Anything that can be explained to a parent. The two lists share no id, so a topic belongs to
 * exactly one of them, and that decides where its text lies: 'raz' is explained by
 * `native.raz.help`, 'grl' by `descriptions.grl`. An id added to both lists would make that choice
 * ambiguous.
 */
export type LevelTopic = LevelSystem | LevelMeasure;

/**
 * This object also defines the shape that the English table must have, so two values are cast to
 * widen their types. `colorNames` may be null, which the English uses, and `origins` takes any
 * string as key, so looking up an unknown origin type-checks but yields undefined. Arrays are
 * inferred without a length: the compiler won't notice a row in `lexileCodes` or `interestMap`
 * with fewer cells than its headers, or a column missing from the ten `conversionHeaders`.
 * Positions carry the meaning there, so change both languages together.
 */
const zh = {
  title: '自主阅读分级',
  sourceLabel: '来源：',
  etc: ' 等',
  helpTitle: '这些数字是什么意思？',
  onThisBook: '这本书的分级',
  thisBook: '这本书：',
  intro: [
    '这些数字说的是：孩子自己读这本书有多难，用来判断现在能不能把书交给他自己读。',
    '听和自己读是两回事，孩子听得懂的书要早好几年。亲子共读请看上面的「共读」年龄。分级也不说一本书好不好。',
  ],
  descriptions: {
    lexile:
      '蓝思值，一个数字加 L，越大越难，大约从 0L 到 1600L 以上。它只算词和句子的长短，不看图。\n有些前面带两个字母，标出这本书的特别之处。',
    atos: 'AR 阅读等级，写成「年级.月份」，3.5 就是美国三年级过了一半。和蓝思一样，只看文字。',
    ar_interest_level:
      '内容适合哪些年级的孩子，和字词难不难无关。讲战争的书，字词再简单也可能是 MG。要和难度一起看。',
    dra: '美国学校用的阅读评估等级，从 A、1 到 80，越大越难。由老师听孩子朗读、再提问来评定。',
    grl: 'F&P 指导性阅读等级，A 到 Z，A 最容易。一本一本由人来定，图和排版也算在内，所以比蓝思更适合绘本，但评过的书少得多。海尼曼书上印的 Level 就是这套字母。',
  },
  native: {
    ort: {
      label: '牛津树 Level',
      help: '牛津大学出版社给牛津阅读树定的级别，1 到 20。第 1 级没有字，1+ 开始有字。写成「1/1+」说明还不知道是哪一级。',
    },
    bigcat: {
      label: '大猫 Band',
      help: '柯林斯大猫分级，0 到 18，其中 1 和 2 又分 A、B。0 到 11 和 Book Band 的颜色一一对应。',
    },
    band: {
      label: 'Book Band',
      help: '英国学校通用的颜色分级：粉、红、黄、蓝、绿……就是书上贴的那个色标，各家出版社再把自己的级别对上去。',
    },
    raz: {
      label: 'RAZ',
      help: 'Reading A-Z 的级别：aa、A 到 Z，再到 Z1、Z2。字母看着像 GRL，J 以前也大致对得上，往后 RAZ 分得更细：三年级在 RAZ 是 Q–T，在 GRL 是 N–P。',
    },
    heinemann: {
      label: '海尼曼 Level',
      help: '海尼曼每本书封底印的「Level X」就是 GRL 字母，所以和 GRL 用同一列。盒子上的 GK、G1、G2 是套装名，一盒里有好几个级别。',
    },
    readgrow: {
      label: 'Read and Grow',
      help: 'BookLife 的自然拼读读物，1 到 5 级，每级再用字母细分（1A 到 1F）。每个词都能用学过的拼读规则读出来，新的发音有下划线。',
    },
    dkreaders: {
      label: 'DK Readers',
      help: 'DK 的非虚构分级读物，老版 DK Readers 和新版 DK Super Readers 用同一套级别：Pre-Level，然后 1 到 4 级，数字越大字越多、句子越长。',
    },
  },
  bandMap: {
    title: '颜色对照',
    headers: ['颜色', '牛津树', '大猫'],
    note: '同一个颜色，大猫通常比牛津树难一点，所以下表的 Book Band 一列只是大概；具体到一本书，以牛津树或大猫那一列为准。11 级以后，两家的颜色就不一样了。',
    colorNames: [
      '淡紫',
      '粉',
      '红',
      '黄',
      '蓝',
      '绿',
      '橙',
      '青绿',
      '紫',
      '金',
      '白',
      '青柠',
      '灰',
      '深蓝',
      '深红',
    ] as string[] | null,
  },
  lexileCodes: {
    title: '前面的字母',
    headers: ['字母', '意思'],
    rows: [
      ['BR', '初学阅读，比 0L 还容易。BR 后面的数字越大越容易：BR300L 比 BR100L 容易'],
      ['AD', '适合大人读给孩子听，大多数绘本都是'],
      ['NC', '字词比同龄的书难，适合读得早、读得好的孩子'],
      ['HL', '字词容易、内容偏大，给读得吃力的大孩子'],
      ['GN', '漫画或图像小说'],
      ['IG', '图解百科一类，随手翻着查'],
      ['NP', '诗歌、剧本、菜谱等，没法测'],
    ],
  },
  interestMap: {
    title: '分别是什么意思',
    headers: ['兴趣级别', '年级', '大约'],
    rows: [
      ['LG', '幼儿园到三年级', '5–9 岁'],
      ['MG', '四到八年级', '9–14 岁'],
      ['MG+', '六到八年级', '11–14 岁'],
      ['UG', '九到十二年级', '14–18 岁'],
    ],
  },
  origins: {
    publisher: '出版社书目',
    community: '家长社区',
    catalog: '图书网站',
    admin: '我们核对过',
  } as Record<string, string>,
  arInterestLabel: '兴趣级别',
  conversionTitle: '各种分级大致怎么对应',
  scrollHint: '左右滑动看更多列',
  conversionHeaders: [
    '年级',
    'ATOS',
    '蓝思',
    'GRL / 海尼曼',
    'RAZ',
    'DRA',
    '牛津树',
    '大猫',
    'Book Band（约）',
    '兴趣级别',
  ],
  grades: ['幼儿园', '一年级', '二年级', '三年级', '四年级', '五年级', '六年级以上'],
  caveat: [
    '这张表只能看个大概：蓝思和 ATOS 只算字词和句长，GRL 和出版社的级别是人一本一本看出来的，图和排版也算在内。',
    '年级是美国的年级。最后一列说的是内容适合哪些年级，不是难度。',
  ],
  example:
    '有一本很有名的绘本，测出来是 740L，差不多四年级，却常常读给幼儿园的孩子听——因为故事大半在图里，而蓝思看不见图。',
};

/**
 * Taken from the Chinese object, so a new text goes in there first, and the compiler then reports
 * the English table until it has the key too. Strings are widened, so what is checked is keys and
 * kinds of value, not wording.
 */
export type LevelingStrings = typeof zh;

/**
 * The annotation makes a missing or surplus key an error. Order and length of the arrays are not
 * covered by it, so `rows`, `grades` and `conversionHeaders` have to stay in the Chinese order by
 * hand. `sourceLabel` and `thisBook` end in a space and `etc` begins with a comma, because English
 * needs them between the joined pieces; trimming them would run the words together. `colorNames`
 * is null here, so code that reads it has to handle null before indexing.
 */
const en: LevelingStrings = {
  title: 'Independent reading levels',
  sourceLabel: 'Source: ',
  etc: ', etc.',
  helpTitle: 'What are these numbers?',
  onThisBook: 'On this book',
  thisBook: 'This book: ',
  intro: [
    'These numbers say how hard the book is for a child to read alone. Use them to judge whether to hand it over now.',
    'Listening is different: children follow books years earlier, so for reading together go by the read-aloud age above. None of these numbers says whether a book is good.',
  ],
  descriptions: {
    lexile:
      'A number followed by L. Higher is harder, from about 0L to 1600L and up. It counts only words and sentence length, not pictures.\nSome measures carry two letters in front that mark something particular about the book.',
    atos: 'The AR reading level, written as grade.month: 3.5 is halfway through US third grade. Text only, like Lexile.',
    ar_interest_level:
      'Which grades the subject suits, however easy or hard the words are. A book about war may be MG even when its words are easy. Read it together with the difficulty.',
    dra: 'A reading assessment used in US schools, from A and 1 up to 80. Higher is harder. A teacher sets it by listening to the child read aloud and asking questions.',
    grl: 'The F&P levels, A to Z, with A the easiest. People set them book by book and count pictures and layout too, so they suit picture books better than Lexile, but they cover far fewer books. The Level printed on Heinemann books uses these letters.',
  },
  native: {
    ort: {
      label: 'Oxford Level',
      help: 'Oxford University Press’s levels for Oxford Reading Tree, 1 to 20. Level 1 has no words; words start at 1+. “1/1+” means that it isn’t known yet which of the two the book is.',
    },
    bigcat: {
      label: 'Big Cat Band',
      help: 'Collins’s Big Cat bands, 0 to 18; bands 1 and 2 are split into A and B. Bands 0 to 11 match the Book Band colours one to one.',
    },
    band: {
      label: 'Book Band',
      help: 'The colour levels of UK schools: pink, red, yellow, blue, green and so on. It is the colour sticker on the book, and publishers map their own levels onto it.',
    },
    raz: {
      label: 'RAZ',
      help: 'Reading A-Z levels: aa, A to Z, then Z1 and Z2. The letters look like GRL and roughly line up until J. After that RAZ is finer: third grade is Q–T in RAZ, but N–P in GRL.',
    },
    heinemann: {
      label: 'Heinemann Level',
      help: 'The “Level X” on the back of each Heinemann book is a GRL letter, so it shares the GRL column. GK, G1 and G2 on the boxes are names of sets; each box holds several levels.',
    },
    readgrow: {
      label: 'Read and Grow',
      help: 'BookLife’s phonics readers in levels 1 to 5, each split further by letter (1A to 1F). Every word can be sounded out with the phonics taught so far, and new sounds are underlined.',
    },
    dkreaders: {
      label: 'DK Readers',
      help: 'DK’s levelled non-fiction. The older DK Readers and the newer DK Super Readers share their levels: Pre-Level, then 1 to 4, with more text and longer sentences as the number grows.',
    },
  },
  bandMap: {
    title: 'Colour chart',
    headers: ['Colour', 'Oxford', 'Big Cat'],
    note: 'The same colour is usually a little harder at Big Cat than at Oxford, so the Book Band column of the conversion table is rough. For a given book follow the Oxford or Big Cat column. After level 11 the two use different colours.',
    colorNames: null,
  },
  lexileCodes: {
    title: 'The letters in front',
    headers: ['Code', 'Meaning'],
    rows: [
      [
        'BR',
        'Beginning reader, easier than 0L. A bigger number after BR is easier: BR300L is easier than BR100L',
      ],
      ['AD', 'Adult directed: meant to be read aloud by an adult, as most picture books are'],
      ['NC', 'Harder words than most books for that age, for early strong readers'],
      ['HL', 'High-low: easy words, with a subject for older children who struggle'],
      ['GN', 'Graphic novel or comic'],
      ['IG', 'Illustrated guide: reference books to dip into'],
      ['NP', 'Non-prose such as poems, plays and recipes, which cannot be measured'],
    ],
  },
  interestMap: {
    title: 'What each one means',
    headers: ['Interest level', 'Grades', 'About'],
    rows: [
      ['LG', 'K–3', 'ages 5–9'],
      ['MG', '4–8', 'ages 9–14'],
      ['MG+', '6–8', 'ages 11–14'],
      ['UG', '9–12', 'ages 14–18'],
    ],
  },
  origins: {
    publisher: 'publisher catalogue',
    community: 'parent community',
    catalog: 'book sites',
    admin: 'verified by our team',
  },
  arInterestLabel: 'Interest level',
  conversionTitle: 'How the levels roughly line up',
  scrollHint: 'Swipe the table sideways to see more',
  conversionHeaders: [
    'Grade',
    'ATOS',
    'Lexile',
    'GRL / Heinemann',
    'RAZ',
    'DRA',
    'Oxford',
    'Big Cat',
    'Book Band (approx.)',
    'Interest level',
  ],
  grades: ['Kindergarten', 'Grade 1', 'Grade 2', 'Grade 3', 'Grade 4', 'Grade 5', 'Grade 6+'],
  caveat: [
    'The table is only a rough guide: Lexile and ATOS count only words and sentence length, while GRL and the publishers’ schemes are set by people looking at each book, pictures and layout included.',
    'Grades are US grades. The last column is about which grades the subject suits, not about difficulty.',
  ],
  example:
    'One famous picture book measures 740L, about fourth grade, yet it is read aloud to kindergarteners, because most of its story is in the pictures, which Lexile cannot see.',
};

/**
 * Just the exact string 'en' selects English. Everything else falls back to Chinese, including '',
 * 'EN' and a regional tag such as 'en-US', so a caller holding a longer tag has to shorten it
 * first. The result is the shared table itself, not a copy: repeated calls return the same object,
 * which makes it cheap to call and stable to compare, but a change made to it would show up for
 * every other user of that language.
 */
export const levelingStrings = (lang: string): LevelingStrings => (lang === 'en' ? en : zh);
