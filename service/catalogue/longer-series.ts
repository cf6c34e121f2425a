/*
 * Gathers five series into one array of 20 entries, with the volumes of each series together and
 * in order. Each series has an object with its common fields, which its entries spread first and
 * then complete or override. Four series are written out entry by entry. The fifth, Pip and
 * Bramble, is a table of five short rows that map turns into entries, and these are spread into
 * the array between the bean and lantern books. A volume belongs to its series through the pair of
 * name and place, so the name must be spelled alike in all volumes.
 */
import { type Entry } from './entry';

/**
 * Pages and genres are left out because they differ in all or some of the four volumes: 168, 176,
 * 160 and 152 pages, and mystery in the first two books but not in the last two. Since pages is
 * required in Entry, forgetting it in a new volume is a compile error. Genres is optional, so a
 * volume without it would compile and simply have none. If genres were added here, a volume's own
 * list would replace it as a whole and not extend it.
 */
const lane = {
  author: '唐栗子　著／木十七　绘',
  publisher: '小灯塔出版社',
  lang: 'zh',
  price: '32.00',
  listen: [6, 10],
  alone: [8, 11],
} satisfies Partial<Entry>;

/**
 * Here the length and genres are the same for all four volumes, so an entry adds little more than
 * its place, key, number, title, date and texts. The other side of this is that a volume of
 * another length must write its own pages after the spread; otherwise it takes 48 without any
 * error. The arrays for ages and genres are shared by the four entries, not copied, so they must
 * not be changed in place. The mark unread on the fourth volume belongs to that book alone and
 * would reach all four if it stood here.
 */
const ant = {
  author: '顾一粟　文／何其晴　图',
  publisher: '纸飞机少儿',
  lang: 'zh',
  pages: 48,
  price: '39.80',
  listen: [4, 8],
  alone: [7, 10],
  genres: ['science', 'humor'],
} satisfies Partial<Entry>;

/**
 * The place of a volume is written twice in this series, once in the series pair and once inside
 * the title: place 2 goes with 星舰豆豆2：果冻行星. Nothing derives one from the other, so both have to
 * change together. The three volumes share 128 pages and the price; dates, themes, ratings and
 * notes stay with the single book. A note's source is optional: the one on the first volume gives
 * 'pages', while many notes in the other series have none.
 */
const bean = {
  author: '木十七',
  publisher: '纸飞机少儿',
  lang: 'zh',
  pages: 128,
  price: '35.00',
  listen: [6, 10],
  alone: [7, 11],
  genres: ['comics', 'scifi', 'humor'],
} satisfies Partial<Entry>;

/**
 * Used once, inside the map over the five rows. Rows are read by position, and as const gives each
 * column its own type; without it, a row would be an array of mixed values that doesn't fit Entry.
 * It also makes the pairs readonly, so summary and theme are rebuilt as new pairs. Date and votes
 * come from place: 3 gives 2022-05, 353 English votes (260 + 3 × 31) and 234 Chinese ones (300 − 3
 * × 22); 4 gives 2023-06. The month has a fixed leading zero, so the pattern holds up to place 7,
 * which gives 09.
 */
const pip = {
  author: 'Odie Quillfeather',
  publisher: 'Copper Kettle Books',
  lang: 'en',
  pages: 24,
  price: '£4.99',
  listen: [3, 6],
  alone: [5, 7],
  genres: ['animal', 'humor'],
} satisfies Partial<Entry>;

/**
 * Pages are missing here because the four volumes run from 144 to 160, and each has to give its
 * own. Levels also stay with the volumes: they differ from book to book, and as a nested object
 * they would be replaced whole, not filled up, by an entry that writes its own. The fourth volume
 * gives no grl, and since nothing is merged it simply has none. Genres come from here for all four
 * books, so a sadder or scarier scene, as in the third, is recorded in that book's notes and not
 * by another genre.
 */
const lantern = {
  author: 'Tamsin Burrowes',
  publisher: 'Thistledown Press',
  lang: 'en',
  price: '£6.99',
  listen: [7, 10],
  alone: [8, 12],
  genres: ['mystery', 'humor'],
} satisfies Partial<Entry>;

/** Series for children who want to know how it goes on. */
export const longerSeries: Entry[] = [
  {
    ...lane,
    series: ['月牙巷七号', 1],
    key: 'lane-neighbour',
    no: 1060011,
    title: '月牙巷七号的怪邻居',
    pages: 168,
    published: '2020-07',
    genres: ['growth', 'mystery', 'humor'],
    summary: [
      '七号楼搬来一个只在半夜晒被子的老太太。米朵和弟弟在楼梯间蹲守了三晚，破解的不是案子，是一个人为什么怕白天。',
      'An old lady who airs her blankets only at midnight moves into number seven. Miduo and her brother keep watch for three nights and solve no crime, but learn why someone is afraid of daytime.',
    ],
    themes: [
      ['邻里', 'Neighbours'],
      ['误解', 'Misunderstanding'],
    ],
    abilities: {
      social: [
        3,
        '三次猜测都错了，错在没有问过本人。',
        'Three guesses go wrong because nobody asked her.',
      ],
      language: [2, '对话多，适合分角色读。', 'Full of dialogue to read in parts.'],
      learning: [
        2,
        '线索记在本子上，孩子会跟着列。',
        'Clues go into a notebook; children start their own.',
      ],
    },
    acclaim: [['月亮湾儿童文学奖提名', 'Moon Bay Prize for Children’s Fiction, shortlist']],
    readers: [
      '三年级开始自己读没问题，有孩子一口气读完四本。',
      'Fine to read alone from nine; some finish all four at once.',
    ],
    rated: { zh: [8.9, 2230] },
  },
  {
    ...lane,
    series: ['月牙巷七号', 2],
    key: 'lane-stair',
    no: 1060028,
    title: '消失的第十三级台阶',
    pages: 176,
    published: '2021-01',
    genres: ['mystery', 'growth'],
    summary: [
      '昨天数是十三级，今天只有十二级。米朵量了又量，发现少掉的那一级，藏着整栋楼不愿提起的一场大水。',
      'Yesterday the stairs had thirteen steps, today twelve. Miduo measures again and again, and finds in the missing one a flood that nobody in the house speaks of.',
    ],
    themes: [
      ['记忆', 'Memory'],
      ['勇气', 'Courage'],
    ],
    abilities: {
      learning: [3, '测量、记录、推翻、再来。', 'Measure, note, discard, begin again.'],
      social: [2, '大人的沉默也有原因。', 'Grown-ups have reasons for their silence.'],
      science: [1, '老楼沉降的道理讲得清楚。', 'Explains clearly how old houses sink.'],
    },
    notes: [
      {
        tag: 'hard_reality',
        how: 'text_only',
        scope: 'single_scene',
        where: ['第九章', 'Chapter 9'],
        evidence: [
          '老人回忆洪水中失去的邻居，写得克制。',
          'An old man remembers neighbours lost in the flood; told with restraint.',
        ],
      },
      {
        tag: 'scary',
        how: 'text_only',
        scope: 'single_scene',
        where: ['第四章', 'Chapter 4'],
        evidence: ['停电的楼梯间有两页比较紧张。', 'Two tense pages in a dark stairwell.'],
      },
    ],
    rated: { zh: [9.0, 1410] },
  },
  {
    ...lane,
    series: ['月牙巷七号', 3],
    key: 'lane-postbox',
    no: 1060035,
    title: '会打喷嚏的邮筒',
    pages: 160,
    published: '2021-08',
    genres: ['fantasy', 'humor'],
    summary: [
      '巷口的老邮筒一打喷嚏，就吐出一封三十年前没寄到的信。姐弟俩决定当一个暑假的邮递员。',
      'When the old postbox sneezes, out comes a letter thirty years late. Brother and sister decide to be postmen for one summer.',
    ],
    themes: [
      ['承诺', 'Keeping a promise'],
      ['暑假', 'Summer holidays'],
    ],
    abilities: {
      language: [
        3,
        '每封信一种口吻，读着就会学着写。',
        'Every letter has its own voice; readers start writing too.',
      ],
      social: [2, '迟到的话，说出来还是有用。', 'Late words still help.'],
    },
    rated: { zh: [9.1, 1688] },
  },
  {
    ...lane,
    series: ['月牙巷七号', 4],
    key: 'lane-roof',
    no: 1060042,
    title: '屋顶运动会',
    pages: 152,
    published: '2022-06',
    genres: ['growth', 'humor'],
    summary: [
      '操场在修，运动会就搬上了屋顶：袜子接力、晾衣绳拔河、最慢自行车。从来跑最后一名的阿桂，第一次站上了领奖的花盆。',
      'The playground is closed, so sports day moves to the roof: sock relay, washing-line tug of war, slowest bicycle. Agui, always last, climbs the winner’s flowerpot for the first time.',
    ],
    themes: [
      ['输赢', 'Winning and losing'],
      ['合作', 'Working together'],
    ],
    abilities: {
      health: [2, '十种不用场地的小运动，读完就能玩。', 'Ten games that need no field.'],
      social: [
        3,
        '换一种比法，擅长的人就不一样了。',
        'Change the game and someone else is good at it.',
      ],
    },
    notes: [
      {
        tag: 'risky_behavior',
        how: 'illustrated',
        scope: 'recurring',
        where: ['全书', 'Throughout'],
        evidence: [
          '孩子们在屋顶活动，书中有护栏和大人，读时可以提醒一句。',
          'Children play on a roof, with railings and grown-ups; worth a word while reading.',
        ],
        source: 'parent_report',
      },
    ],
    rated: { zh: [8.7, 905] },
  },
  {
    ...ant,
    series: ['蚂蚁博士有话说', 1],
    key: 'ant-rain',
    no: 1070010,
    title: '雨从哪里掉下来',
    published: '2022-03',
    summary: [
      '蚂蚁博士被一滴雨砸了个跟头，决定去找它的家。一路上遇到水坑、河、海和一朵胖云，绕了一大圈，又被同一滴雨砸中。',
      'A raindrop knocks Doctor Ant over, so he sets out to find where it lives: puddle, river, sea, fat cloud. After the whole round trip the same drop hits him again.',
    ],
    themes: [['水循环', 'The water cycle']],
    abilities: {
      science: [
        3,
        '水循环讲成了一圈冤家路窄的旅行。',
        'The water cycle as a journey that meets itself.',
      ],
      learning: [2, '每章以一个“可是”开头。', 'Every chapter starts with a “but”.'],
    },
    rated: { zh: [8.9, 1102] },
  },
  {
    ...ant,
    series: ['蚂蚁博士有话说', 2],
    key: 'ant-belly',
    no: 1070027,
    title: '肚子里的咕噜声',
    published: '2022-08',
    summary: [
      '咕噜噜，是谁在肚子里说话？蚂蚁博士坐着一粒米饭，从牙齿出发，一路滑到终点站，顺便解释了为什么要多嚼几下。',
      'Who is talking in there? Doctor Ant rides a grain of rice from the teeth to the terminus and explains on the way why chewing helps.',
    ],
    themes: [
      ['身体', 'The body'],
      ['吃饭', 'Eating'],
    ],
    abilities: {
      science: [3, '消化道画成了一条地铁线。', 'Digestion drawn as an underground line.'],
      health: [3, '“嚼二十下”有了理由。', 'Gives a reason to chew twenty times.'],
    },
    notes: [
      {
        tag: 'accuracy',
        how: 'text_only',
        scope: 'single_scene',
        where: ['第31页', 'Page 31'],
        evidence: [
          '“胃里能装两升水”写成了固定数字，其实因人而异。',
          'Says a stomach holds two litres as if that were fixed; it varies.',
        ],
      },
    ],
    rated: { zh: [8.8, 870] },
  },
  {
    ...ant,
    series: ['蚂蚁博士有话说', 3],
    key: 'ant-shadow',
    no: 1070034,
    title: '为什么影子会变胖',
    published: '2023-03',
    summary: [
      '早上瘦，中午胖，晚上又变成了巨人。蚂蚁博士给自己的影子量了一天尺寸，得出一条谁都能验证的结论。',
      'Thin at dawn, fat at noon, a giant by evening. Doctor Ant measures his shadow for a day and finds a rule that anyone can check.',
    ],
    themes: [
      ['光影', 'Light'],
      ['测量', 'Measuring'],
    ],
    abilities: {
      science: [3, '附一张可以抄走的影子记录表。', 'Comes with a shadow chart to copy.'],
      learning: [3, '一天只做一件事：每小时量一次。', 'One task for one day: measure every hour.'],
    },
    rated: { zh: [8.6, 540] },
  },
  {
    ...ant,
    series: ['蚂蚁博士有话说', 4],
    key: 'ant-seeds',
    no: 1070041,
    title: '种子的长途旅行',
    published: '2023-09',
    unread: true,
    summary: [
      '有的种子坐飞机，有的搭狗毛，有的干脆等着被拉出来。蚂蚁博士当了一回旅行社老板。',
      'Some seeds fly, some hitch a ride on a dog, some simply wait to be pooped out. Doctor Ant opens a travel agency.',
    ],
    themes: [['植物', 'Plants']],
    abilities: {
      science: [3, '五种传播方式各有一张“车票”。', 'Five ways to travel, each with its ticket.'],
      language: [1, '旅行社广告词很好笑。', 'Funny travel adverts.'],
    },
    rated: { zh: [8.9, 390] },
  },
  {
    ...bean,
    series: ['星舰豆豆', 1],
    key: 'bean-launch',
    no: 1080019,
    title: '星舰豆豆1：厨房发射场',
    published: '2021-05',
    summary: [
      '高压锅、雨伞和一只不情愿的猫，组成了第一艘从厨房起飞的星舰。目的地：找回被妈妈扔掉的玩具。',
      'A pressure cooker, an umbrella and an unwilling cat make the first starship to launch from a kitchen. Its goal: the toy that Mum threw away.',
    ],
    themes: [
      ['想象', 'Imagination'],
      ['太空', 'Space'],
    ],
    abilities: {
      science: [2, '漫画边栏里藏着真的火箭知识。', 'Real rocket facts hide in the margins.'],
      art: [2, '分格节奏好，是学看漫画的好起点。', 'Clear panels, a good first comic.'],
      language: [1, '气泡里的字不多，刚识字也能读。', 'Few words a bubble, fine for new readers.'],
    },
    notes: [
      {
        tag: 'risky_behavior',
        how: 'illustrated',
        scope: 'single_scene',
        where: ['第12–15页', 'Pages 12–15'],
        evidence: [
          '拿高压锅当发动机，书里有“不要模仿”的标志。',
          'A pressure cooker serves as an engine; the page carries a “don’t try this” sign.',
        ],
        source: 'pages',
      },
    ],
    readers: ['不爱看字的孩子从这套开始自己读。', 'Reluctant readers often start here.'],
    rated: { zh: [8.8, 3350] },
  },
  {
    ...bean,
    series: ['星舰豆豆', 2],
    key: 'bean-jelly',
    no: 1080026,
    title: '星舰豆豆2：果冻行星',
    published: '2021-11',
    summary: [
      '在果冻行星上走一步要弹三下，说谎会变色。豆豆和猫必须说一整天实话，才能拿到回家的燃料。',
      'On Jelly Planet one step takes three bounces and lies change your colour. Bean and the cat must be honest for a whole day to earn fuel home.',
    ],
    themes: [
      ['诚实', 'Honesty'],
      ['太空', 'Space'],
    ],
    abilities: {
      social: [2, '实话也分怎么说。', 'There are kind ways to tell the truth.'],
      science: [1, '重力变小会怎样，弹给你看。', 'Low gravity, shown in bounces.'],
      art: [2, '颜色就是情绪。', 'Colours are feelings.'],
    },
    rated: { zh: [8.9, 2704] },
  },
  {
    ...bean,
    series: ['星舰豆豆', 3],
    key: 'bean-homework',
    no: 1080033,
    title: '星舰豆豆3：作业黑洞',
    published: '2022-09',
    summary: [
      '书包里出现了一个专吃作业的黑洞。全班都很高兴，直到它开始吃午饭。',
      'A black hole that eats homework appears in Bean’s bag. The class is delighted, until it starts on lunch.',
    ],
    themes: [
      ['责任', 'Responsibility'],
      ['学校', 'School'],
    ],
    abilities: {
      learning: [2, '拖着不做的事会越长越大。', 'What you put off keeps growing.'],
      science: [2, '黑洞为什么“黑”，一页说清。', 'One page on why a black hole is black.'],
    },
    rated: { zh: [8.7, 1990] },
  },
  ...(
    [
      [
        'pip-hat',
        1090018,
        'Pip and Bramble Find a Hat',
        1,
        '1+',
        'Pink',
        'BR40L',
        [
          '老鼠皮普和刺猬布兰布尔捡到一顶帽子，一个想戴，一个想住进去。',
          'A mouse and a hedgehog find a hat. One wants to wear it, the other wants to live in it.',
        ],
        ['分享', 'Sharing'],
      ],
      [
        'pip-sock',
        1090025,
        'Pip and Bramble Lose a Sock',
        2,
        '2',
        'Red',
        '60L',
        [
          '少了一只袜子，翻遍整座山坡，最后发现它正在给小鸟当睡袋。',
          'One sock is gone. They search the whole hill and find it keeping a small bird warm.',
        ],
        ['帮助', 'Helping'],
      ],
      [
        'pip-boat',
        1090032,
        'Pip and Bramble Build a Boat',
        3,
        '3',
        'Yellow',
        '140L',
        [
          '船造好了，可是没有水。两个朋友坐在船里等雨，等来了一船的客人。',
          'The boat is ready, but there is no water. They sit and wait for rain, and fill the boat with guests.',
        ],
        ['耐心', 'Patience'],
      ],
      [
        'pip-pie',
        1090049,
        'Pip and Bramble Make a Pie',
        4,
        '4',
        'Blue',
        '210L',
        [
          '派要放几颗莓子？一人放一颗，一人吃一颗，到最后只剩下派皮。',
          'How many berries go into a pie? One puts one in, the other eats one, and only the crust is left.',
        ],
        ['数数', 'Counting'],
      ],
      [
        'pip-puddle',
        1090056,
        'Pip and Bramble and the Very Big Puddle',
        5,
        '5',
        'Green',
        '290L',
        [
          '水坑太大，跳不过去。皮普量，布兰布尔想，最后他们决定：为什么要过去呢？',
          'The puddle is too big to jump. Pip measures, Bramble thinks, and then they wonder why they must cross at all.',
        ],
        ['解决问题', 'Problem solving'],
      ],
    ] as const
  ).map(([key, no, title, place, ort, band, lexile, summary, theme]): Entry => ({
    ...pip,
    series: ['Pip and Bramble', place],
    key,
    no,
    title,
    published: `202${place > 3 ? 3 : 2}-0${place + 2}`,
    summary: [summary[0], summary[1]],
    themes: [
      [theme[0], theme[1]],
      ['友谊', 'Friendship'],
    ],
    abilities: {
      language: [
        3,
        '高频词反复出现，句型每页只变一个词，适合自己读的第一步。',
        'Common words return and each page changes one word only: made for a first reader.',
      ],
      social: [
        2,
        '两个朋友脾气不同，从不分对错。',
        'Two friends with different tempers, and neither is wrong.',
      ],
    },
    levels: { lexile, interest: 'LG' },
    printedLevels: [
      { system: 'ort', value: ort },
      { system: 'band', value: band },
    ],
    rated: { en: [4.4, 260 + place * 31], zh: [8.5, 300 - place * 22] },
    readers: [
      '点读、跟读都顺，五岁左右能自己读下来。',
      'Reads smoothly aloud and along; many manage it alone at five.',
    ],
  })),
  {
    ...lantern,
    series: ['Lantern Lane Detectives', 1],
    key: 'lantern-marmalade',
    no: 1100014,
    title: 'The Midnight Marmalade Mystery',
    pages: 144,
    published: '2020-09',
    summary: [
      '灯笼巷的果酱每到半夜就少一瓶。三个孩子和一只嗅觉很差的狗，追着黏糊糊的脚印，追到了市长家的钢琴里。',
      'Every midnight a jar of marmalade goes missing from Lantern Lane. Three children and a dog with a very bad nose follow sticky footprints into the mayor’s piano.',
    ],
    themes: [
      ['推理', 'Detecting'],
      ['友谊', 'Friendship'],
    ],
    abilities: {
      learning: [
        3,
        '线索都摆在明处，读者可以先破案。',
        'All clues are in plain sight; a reader can solve it first.',
      ],
      language: [3, '双关和俏皮话很多，值得读出声。', 'Puns worth reading aloud.'],
      social: [1, '三个人三种聪明。', 'Three kinds of clever.'],
    },
    levels: { lexile: '620L', atos: 4.1, grl: 'P', interest: 'MG' },
    acclaim: [['铜水壶侦探小说奖（少年组）', 'Copper Kettle Award for Young Mysteries']],
    rated: { en: [4.5, 1820], zh: [8.8, 210] },
  },
  {
    ...lantern,
    series: ['Lantern Lane Detectives', 2],
    key: 'lantern-clock',
    no: 1100021,
    title: 'The Clock That Ran Backwards',
    pages: 152,
    published: '2021-04',
    summary: [
      '镇上的大钟开始倒着走，商店忘了关门，老师忘了布置作业。只有一个人不高兴：修钟的老人。',
      'The town clock runs backwards. Shops forget to close, teachers forget homework, and only one man is unhappy: the clockmaker.',
    ],
    themes: [
      ['时间', 'Time'],
      ['孤独', 'Loneliness'],
    ],
    abilities: {
      learning: [3, '倒推是这本书的破案方法。', 'Working backwards is how the case is solved.'],
      science: [1, '齿轮怎么传动，有图有解释。', 'Shows how gears pass on their turn.'],
      social: [
        2,
        '有人捣乱，是想让人来看看他。',
        'Someone makes trouble so that somebody will visit.',
      ],
    },
    levels: { lexile: '640L', atos: 4.3, grl: 'P', interest: 'MG' },
    rated: { en: [4.4, 1204] },
  },
  {
    ...lantern,
    series: ['Lantern Lane Detectives', 3],
    key: 'lantern-drain',
    no: 1100038,
    title: 'The Whistling Drain',
    pages: 160,
    published: '2021-10',
    summary: [
      '下水道每晚吹同一首曲子。小侦探们学会了那首歌，也听见了它唱给谁听。',
      'Every night the drain whistles the same tune. The detectives learn the song, and then hear whom it is for.',
    ],
    themes: [
      ['音乐', 'Music'],
      ['失去', 'Loss'],
    ],
    abilities: {
      art: [
        2,
        '书后有那首曲子的谱子，真的能吹。',
        'The tune is printed at the back and can be played.',
      ],
      learning: [2, '听，也是一种调查。', 'Listening is detecting too.'],
    },
    notes: [
      {
        tag: 'death_loss',
        how: 'text_only',
        scope: 'single_scene',
        where: ['第十一章', 'Chapter 11'],
        evidence: [
          '曲子是为去世的兄弟吹的，写得温和。',
          'The tune is for a brother who died; gently told.',
        ],
      },
      {
        tag: 'scary',
        how: 'illustrated',
        scope: 'single_scene',
        where: ['第六章', 'Chapter 6'],
        evidence: [
          '黑暗的下水道里有一幅跨页，胆小的孩子可能要陪着看。',
          'A dark double page in the drain may need company.',
        ],
      },
    ],
    levels: { lexile: '660L', atos: 4.4, grl: 'Q', interest: 'MG' },
    rated: { en: [4.6, 977] },
  },
  {
    ...lantern,
    series: ['Lantern Lane Detectives', 4],
    key: 'lantern-moustache',
    no: 1100045,
    title: 'The Borrowed Moustache',
    pages: 156,
    published: '2022-05',
    unread: true,
    summary: [
      '镇上一夜之间多了七个留胡子的人，其中一个只有九岁。',
      'Overnight the town has seven more moustaches, and one of them is nine years old.',
    ],
    themes: [['伪装', 'Disguise']],
    abilities: {
      language: [3, '对话像打乒乓。', 'Dialogue like table tennis.'],
      learning: [2, '排除法的一课。', 'A lesson in ruling things out.'],
    },
    levels: { lexile: '650L', atos: 4.2, interest: 'MG' },
    rated: { en: [4.3, 640] },
  },
];
