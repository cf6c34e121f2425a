/** All that the sample family has named and written; its books keep their titles. */
const ENGLISH = new Map<unknown, string>(
  Object.entries({
    豆包果果的家: 'Ben and Lily’s home',
    林夏: 'Anna',
    周牧: 'Tom',
    周爷爷: 'Grandpa Joe',
    妈妈: 'Mom',
    爸爸: 'Dad',
    爷爷: 'Grandpa',
    豆包: 'Ben',
    果果: 'Lily',
    团子: 'Robin',

    客厅大书柜: 'Living room bookcase',
    月牙巷: 'Crescent Lane',
    英文章节书: 'English chapter books',
    英文绘本: 'English picture books',
    孩子房矮柜: 'Low shelf, kids’ room',
    阿墩: 'Adun the donkey',
    团子够得到: 'Robin can reach these',
    床头篮子: 'Bedside basket',
    区图书馆少儿馆: 'Children’s library',
    小满家: 'Nora’s family',

    '读到数驴那页要越来越小声，她会自己闭上眼睛。':
      'Read the last tractors more and more quietly. Her eyes close by themselves.',
    '你们奶奶也有这么一盒，在五斗柜最下面。':
      'Your grandma keeps hers, too, in the bottom drawer of the dresser.',
    '他猜错了三次，第四次居然去问了邻居。':
      'He guessed wrong three times. Then he went and asked our neighbor!',

    生日礼物: 'Birthday present',
    果果的睡前书: 'Lily’s bedtime books',
    连读三晚都要这本: 'Three nights in a row now',
    打雷天一定要拿出来: 'For when it thunders',
    寒假带去奶奶家: 'For winter break at Grandma’s',
    '行李箱只装得下八本。': 'Only eight fit in the suitcase.',
    火车上读: 'For the train',
    奶奶会想看: 'Grandma will like this one',
    给团子: 'For Robin',
    '图书馆的，记得还': 'Borrowed: remember to return it',
    豆包想一个人读的: 'Ben wants to read these alone',
    过年买给他: 'A present for the holidays',
    '下雨天，哪儿也不去': 'Rainy days at home',
    团子咬过的书: 'Books that Robin has chewed',
    角都圆了: 'No corners left',

    '希望能给每个孩子设不同的提醒时间，老大和小的睡觉时间差一个小时。':
      'I wish each child could have a reminder of their own: our youngest goes to bed an hour earlier.',
    '打雷那几页很黑，小的有点怕':
      'The pages with the thunder are very dark and scared our little one',
  }),
);

/**
 * The sample's own texts are written in Chinese, and 'en' has them replaced on the way into a row.
 * `said` compares whole values only: a text inside an array or an object, such as the `focuses` of
 * a goal, isn't found and stays as it is. So do numbers and null, which lets `add` pass every
 * column through it.
 */
export type Lang = 'zh' | 'en';

/** What isn't one of the family's own texts stays as it is. */
export const said = <Said>(value: Said, lang: Lang) =>
  (lang === 'en' && ENGLISH.get(value)) || value;

/** What the family reads in English, and which books it reads in their place in Chinese. */
const IN_PLACE_OF: Record<string, string[]> = {
  tractors: ['adun-awake'],
  buses: ['noodles', 'flap-bath', 'flap-wheels'],
  whale: ['umbrellas'],
  pocket: ['adun-moves', 'garden', 'garden-spring'],
  receipts: ['buttons'],
  loaf: ['stone', 'ant-seeds'],
  moss: ['ant-belly', 'ant-rain', 'summer-poems', 'garden-autumn', 'red-thread'],
  'socks-saturn': ['tooth', 'adun-shadow'],
  'weather-drizzle': ['flap-bowl', 'flap-round'],
  'weather-breeze': ['flap-hat'],
  'weather-snow': ['flap-socks'],
  'pip-hat': ['adun-no'],
  'pip-sock': ['adun-cloud'],
  'pip-boat': ['garden-summer', 'night-market'],
  'pip-pie': ['ducks', 'moon-cat'],
  'pip-puddle': ['thunder'],
  'lantern-marmalade': ['bean-launch'],
  'lantern-clock': ['bean-jelly', 'lane-roof'],
  'lantern-drain': ['lane-neighbour', 'lane-postbox'],
  'lantern-moustache': ['bean-homework'],
  'winter-bees': ['lane-stair', 'night-library', 'cloud-lighthouse'],
  'maths-robot': ['new-school', 'adun-letter'],
  maps: ['city-wall', 'tea-road'],
  'pocket-poems': ['class-vote'],
  'well-library': ['bridge-girl'],
};

/**
 * Searches the table backwards, from a Chinese family's book to the English one that lists it:
 * 'garden' gives 'pocket', and 'tea-road' gives 'maps'. A key that no entry lists, such as
 * 'lamps', is returned unchanged, as is every key in Chinese. Several books can share one
 * replacement. 'flap-bowl' and 'flap-round' both become 'weather-drizzle', so a book list with
 * both would hold the same book twice in English. If two entries listed the same key, the first
 * would win.
 */
export const readIn = (lang: Lang, key: string) =>
  (lang === 'en' && Object.keys(IN_PLACE_OF).find((book) => IN_PLACE_OF[book]!.includes(key))) ||
  key;
