import { ENTRIES, idOf } from '../catalogue/books';
import { savePhoto } from '../core/photos';
import { localTime, type Service } from '../core/service';
import { makeKnown } from '../books/catalogue';
import { addMember, createFamily } from '../family/families';
import { makePlan } from '../plans/plan';
import { type Values, writeRow } from '../sync/rows';
import { drawShelf } from './shelf-photo';

const DAY_MS = 86_400_000;

/** Signing in with this number opens the sample family. */
export const SAMPLE_PHONE = '13800000001';

const PEOPLE = [
  { key: 'mum', phone: SAMPLE_PHONE, name: '林夏', relation: '妈妈', role: 'owner' },
  { key: 'dad', phone: '13800000002', name: '周牧', relation: '爸爸', role: 'admin' },
  { key: 'grandpa', phone: '13800000003', name: '周爷爷', relation: '爷爷', role: 'member' },
] as const;

const CHILDREN = [
  { key: 'doubao', name: '豆包', gender: 'boy', months: 100 },
  { key: 'guoguo', name: '果果', gender: 'girl', months: 57 },
  { key: 'tuanzi', name: '团子', gender: null, months: 16 },
] as const;

/** Whose books are whose, the favourite first. */
const READS: Record<(typeof CHILDREN)[number]['key'], string[]> = {
  doubao: [
    'bean-launch',
    'lane-neighbour',
    'bean-jelly',
    'ant-belly',
    'soup-sea',
    'new-school',
    'city-wall',
    'lantern-marmalade',
  ],
  guoguo: [
    'adun-awake',
    'night-market',
    'adun-cloud',
    'tooth',
    'ducks',
    'garden-spring',
    'receipts',
    'umbrellas',
    'whale',
    'moon-cat',
    'thunder',
    'pip-hat',
  ],
  tuanzi: ['flap-hat', 'tractors', 'flap-socks', 'noodles', 'weather-drizzle', 'flap-bath'],
};

const PLACES = {
  living: { name: '客厅大书柜', wood: '#b98a5a' },
  room: { name: '孩子房矮柜', wood: '#d9b98c' },
  bed: { name: '床头篮子', wood: '#a5784d' },
};

const WISHED = ['dock-dragon', 'folded-sea', 'bridge-girl', 'lamps'];
const BORROWED = ['maps', 'winter-bees', 'tea-road'];
const AWAY = { returned: ['loaf', 'stone'], given: ['weather-sun'] };

/** A family that has read together for months, so that every screen has something to show. */
export async function addSampleFamily(service: Service): Promise<void> {
  const { db, now } = service;
  if (db.get('SELECT 1 FROM users WHERE phone = ?', SAMPLE_PHONE)) return;
  const photos = await Promise.all(
    Object.entries(PLACES).map(async ([place, { wood }]) => {
      const image = await drawShelf(booksAt(place).slice(0, 8), wood);
      return [place, image] as const;
    }),
  );

  const people = new Map(PEOPLE.map(({ key }) => [key, idOf(`sample:${key}`)]));
  const familyId = db.transaction(() => {
    PEOPLE.forEach(({ key, phone, name }, at) =>
      db.run(
        'INSERT INTO users (id, phone, display_name, created_at) VALUES (?, ?, ?, ?)',
        people.get(key)!,
        phone,
        name,
        now() - (400 - at) * DAY_MS,
      ),
    );
    const family = createFamily(service, people.get('mum')!, '豆包果果的家');
    for (const { key, role, relation } of PEOPLE) {
      addMember(service, family.id, people.get(key)!, role, 'active');
      db.run(
        'UPDATE members SET relation = ?, joined_at = joined_at - ? WHERE user_id = ?',
        relation,
        400 * DAY_MS,
        people.get(key)!,
      );
    }
    fill(service, family.id, people);
    return family.id;
  });
  for (const [place, image] of photos) {
    const photo_url = await savePhoto(service, 'location_photos', familyId, image);
    const { name } = PLACES[place as keyof typeof PLACES];
    const values = { name, kind: 'home', role: 'shelf', photo_url, created_at: ago(now(), 300) };
    writeRow(service, familyId, 'book_locations', idOf(`sample:${place}`), values);
  }
}

const ago = (now: number, days: number, time = '20:00:00') =>
  `${localTime(now - days * DAY_MS).slice(0, 10)} ${time}`;

/** The same figures at every start. */
function dice(seed: number) {
  let state = seed;
  return (sides: number) => {
    state = (1664525 * state + 1013904223) >>> 0;
    return Math.floor((state / 2 ** 32) * sides);
  };
}

const away = [...AWAY.returned, ...AWAY.given];
const shelf = ENTRIES.filter(({ members }) => !members)
  .map(({ key }) => key)
  .filter((key) => ![...WISHED, ...away, 'baleine', 'well-library', 'ant-seeds'].includes(key));
const booksAt = (place: string): string[] => {
  if (place === 'bed') return [...READS.guoguo.slice(0, 5), ...READS.tuanzi.slice(0, 3)];
  const rest = shelf.filter((key) => !BORROWED.includes(key) && !booksAt('bed').includes(key));
  const low = (key: string) => /^(adun|flap|pip|weather|garden|bean|ant)/.test(key);
  return rest.filter((key) => low(key) === (place === 'room'));
};

function fill(service: Service, familyId: string, people: Map<string, string>): void {
  const { db } = service;
  const now = service.now();
  const roll = dice(20261105);
  let count = 0;
  const add = (
    tab: string,
    values: Values,
    id = idOf(`sample:${tab}:${count++}`),
    deleted = false,
  ) => {
    writeRow(service, familyId, tab, id, values, { deleted });
    if (typeof values.book_id === 'string') makeKnown(db, familyId, values.book_id);
    return id;
  };
  const child = (key: string) => idOf(`sample:${key}`);
  const signed = (key: string) => ({
    user_id: people.get(key),
    user_name: PEOPLE.find((one) => one.key === key)!.relation,
  });

  CHILDREN.forEach(({ key, name, gender, months }, at) => {
    const born = new Date(now);
    born.setMonth(born.getMonth() - months);
    const birthday = localTime(born.getTime()).slice(0, 10);
    add(
      'children',
      { name, gender, birthday, sort_order: at, created_at: ago(now, 380) },
      child(key),
    );
  });

  const library = add('book_locations', {
    name: '区图书馆少儿馆',
    kind: 'lender',
    created_at: ago(now, 200),
  });
  const placeOf = (key: string) => {
    const place = Object.keys(PLACES).find((name) => booksAt(name).includes(key));
    return BORROWED.includes(key) ? library : place ? idOf(`sample:${place}`) : null;
  };
  shelf.forEach((key, at) =>
    add('family_books', {
      book_id: idOf(key),
      location_id: placeOf(key),
      created_at: ago(now, 3 + ((at * 37) % 330)),
    }),
  );
  for (const [reason, keys] of Object.entries(AWAY)) {
    for (const key of keys) {
      const left = {
        book_id: idOf(key),
        location_id: reason === 'returned' ? library : null,
        away_reason: reason,
        away_at: ago(now, 12 + roll(20)),
        created_at: ago(now, 90),
      };
      add('family_books', left, undefined, true);
    }
  }

  for (const { key, months } of CHILDREN) {
    const books = READS[key];
    const solo = key === 'doubao';
    for (let day = 75; day >= 0; day--) {
      if (roll(10) < (day === 0 ? 4 : 3)) continue;
      const book = books[Math.min(roll(books.length), roll(books.length))];
      const reader = ['mum', 'mum', 'dad', 'grandpa'][roll(4)];
      const reacted = roll(3) === 0;
      const read_at = ago(now, day, `${solo ? 17 : 19 + roll(2)}:${10 + roll(49)}:00`);
      add('reading_logs', {
        book_id: idOf(book),
        child_id: child(key),
        ...signed(reader),
        read_at: read_at > localTime(now) ? ago(now, day, '07:30:00') : read_at,
        logged_at: ago(now, day, '21:05:00'),
        duration_min: (solo ? 15 : 5) + 5 * roll(4),
        page_no: solo ? 10 + roll(90) : null,
        mode: solo && roll(4) ? 'solo' : 'together',
        finished: solo && roll(6) === 0 ? 1 : null,
        reaction: reacted ? ['loved', 'loved', 'loved', 'neutral'][roll(4)] : null,
        reason_tags: reacted ? [['reread', 'art', 'asks'][roll(3)]] : null,
        age_months: months - Math.floor(day / 30),
      });
    }
  }

  const goals = [
    ['doubao', ['科学探索兴趣'], 5, 30, 'weekly'],
    ['guoguo', ['睡前安抚', '情绪管理'], 6, 15, null],
    ['tuanzi', ['识字与词汇积累'], 4, 10, null],
  ] as const;
  for (const [key, focuses, times_per_week, minutes_per_session, plan_style] of goals) {
    const settings = { focuses, times_per_week, minutes_per_session, plan_style };
    add('goals', { child_id: child(key), ...settings, list_per_week: 2 });
  }

  const wish = (key: string, forChild: string, more: Values = {}) =>
    add('wishlist', {
      book_id: idOf(key),
      child_id: child(forChild),
      source: 'detail',
      created_at: ago(now, 2 + roll(30)),
      ...more,
    });
  wish('dock-dragon', 'doubao', { review_status: 'pending' });
  wish('bridge-girl', 'doubao');
  wish('folded-sea', 'guoguo');
  wish('lamps', 'guoguo', { note: '生日礼物' });

  const list = (title: string, keys: string[], months: number) => {
    const list_id = add('book_lists', {
      kind: 'family',
      title,
      sort_key: 0,
      created_by: people.get('mum'),
      age_min_months: months - 12,
      age_max_months: months + 24,
      created_at: ago(now, 40),
    });
    keys.forEach((key, at) =>
      add('book_list_items', { list_id, book_id: idOf(key), position: (at + 1) * 1000 }),
    );
  };
  list('果果的睡前书', ['adun-awake', 'night-market', 'thunder', 'buses', 'lamps'], 57);
  list('寒假带去奶奶家', ['lane-neighbour', 'bean-jelly', 'garden', 'ducks', 'flap-hat'], 84);
  add('list_stars', { list_id: idOf('list:moon-bay'), created_by: people.get('mum') });
  for (const [key, followed] of [
    ['guoguo', 'calm-nights'],
    ['doubao', 'grade-two'],
  ]) {
    add('list_follows', {
      child_id: child(key),
      list_id: idOf(`list:${followed}`),
      position: 1000,
    });
  }
  add('plan_picks', { child_id: child('guoguo'), book_id: idOf('tooth') });

  const note = (key: string, writer: string, body: string, forChild: string | null) =>
    add('family_notes', {
      book_id: idOf(key),
      body,
      child_id: forChild && child(forChild),
      ...signed(writer),
      show_in_coread: 1,
      created_at: ago(now, 5 + roll(40)),
    });
  note('adun-awake', 'mum', '读到数驴那页要越来越小声，她会自己闭上眼睛。', 'guoguo');
  note('buttons', 'grandpa', '你们奶奶也有这么一盒，在五斗柜最下面。', null);
  note('lane-neighbour', 'dad', '他猜错了三次，第四次居然去问了邻居。', 'doubao');

  for (const [word, meaning_zh, sentence] of [
    ['drizzle', '毛毛雨', 'Hello, drizzle on my nose.'],
    ['puddle', '水坑', 'The puddle is too big to jump.'],
  ]) {
    const source = {
      lang: 'en',
      meaning_source: 'dict',
      senses: [{ pos: 'n.', zh: meaning_zh, en: '' }],
    };
    const key = word === 'puddle' ? 'pip-puddle' : 'weather-drizzle';
    add('family_vocab', {
      book_id: idOf(key),
      word,
      meaning_zh,
      sentence,
      ...source,
      ...signed('mum'),
    });
  }
  add('content_prefs', { child_id: null, tag: 'scary', level: 'notify' });

  for (const key of ['guoguo', 'tuanzi']) {
    const content = makePlan(service, familyId, child(key));
    add('plans', { child_id: child(key), content, created_at: ago(now, 2, '08:00:00') });
  }
}
