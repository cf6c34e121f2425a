/*
 * Lists the people and children of the sample family, derives their ids from their keys and names
 * the books that each child reads most. `Person` and `SampleChild` are taken from the lists, so a
 * child added there also needs an entry in READS before the code compiles.
 */
import { idOf } from '../catalogue/books';

/** Signing in with this number opens the sample family. */
export const SAMPLE_PHONE = '13800000001';

export const PEOPLE = [
  { key: 'mum', phone: SAMPLE_PHONE, name: '林夏', relation: '妈妈', role: 'owner' },
  { key: 'dad', phone: '13800000002', name: '周牧', relation: '爸爸', role: 'admin' },
  { key: 'grandpa', phone: '13800000003', name: '周爷爷', relation: '爷爷', role: 'member' },
] as const;

export type Person = (typeof PEOPLE)[number]['key'];

export const CHILDREN = [
  { key: 'doubao', name: '豆包', gender: 'boy', months: 100 },
  { key: 'guoguo', name: '果果', gender: 'girl', months: 57 },
  { key: 'tuanzi', name: '团子', gender: null, months: 16 },
] as const;

export type SampleChild = (typeof CHILDREN)[number]['key'];

/**
 * People, children and bookcases share the `sample:` prefix, so a key used for two of them would
 * give both the same id.
 */
export const personId = (key: Person) => idOf(`sample:${key}`);
export const childId = (key: SampleChild) => idOf(`sample:${key}`);

/** The books that each child reads most, its favourite first. */
export const READS: Record<SampleChild, string[]> = {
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
