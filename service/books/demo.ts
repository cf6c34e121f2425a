import { type DemoBooks } from '@/api/wire/demo';

import { idOf } from '../catalogue/books';
import { type Callers } from '../core/callers';
import { type Service } from '../core/service';
import { isLastCopy } from '../family/families';
import { getBook, wireBook } from './catalogue';

/**
 * The demo family's books by their catalogue keys, one shelf for each child. If a shelf has at
 * least twenty, the app shows its last ones as returned, borrowed or lost, for example.
 */
const DEMO = {
  shelf: [
    'adun-moves',
    'night-market',
    'buttons',
    'adun-cloud',
    'ducks',
    'tooth',
    'garden-spring',
    'receipts',
    'umbrellas',
    'whale',
    'thunder',
    'adun-awake',
    'noodles',
    'slow-train',
    'moon-cat',
    'lamps',
    'buses',
    'red-thread',
    'stone',
    'pocket',
    'adun-letter',
    'pip-hat',
  ],
  shelf2: [
    'lane-neighbour',
    'bean-launch',
    'night-library',
    'dock-dragon',
    'lane-stair',
    'bean-jelly',
    'class-vote',
    'lantern-marmalade',
    'city-wall',
    'tea-road',
    'lane-postbox',
    'winter-bees',
    'bridge-girl',
    'lantern-clock',
    'lane-roof',
    'soup-sea',
    'new-school',
    'maps',
    'bean-homework',
    'lantern-drain',
    'moss',
  ],
  wish: ['adun-no', 'folded-sea', 'well-library', 'cloud-lighthouse', 'garden-winter'],
};

/**
 * The same for guests who use the app in English. The first books are read most. The app shows the
 * last but one in `shelf` as borrowed a few days ago, and therefore as the first on the shelf.
 */
const IN_ENGLISH: typeof DEMO = {
  shelf: [
    'whale',
    'receipts',
    'lamps',
    'buses',
    'pip-hat',
    'tractors',
    'pocket',
    'pip-puddle',
    'socks-saturn',
    'pip-boat',
    'pip-sock',
    'night-market',
    'adun-moves',
    'buttons',
    'loaf',
    'slow-train',
    'ducks',
    'pip-pie',
    'pocket-poems',
    'adun-cloud-en',
  ],
  shelf2: [
    'lantern-marmalade',
    'dock-dragon',
    'soup-sea',
    'winter-bees',
    'lantern-clock',
    'maps',
    'moss',
    'lantern-drain',
    'maths-robot',
    'lantern-moustache',
    'lane-neighbour',
    'bean-launch',
    'city-wall',
  ],
  wish: ['folded-sea', 'well-library'],
};

export function demoRoutes({ open }: Callers, service: Service): void {
  open.get<DemoBooks>('/demo/books', ({ query, lang }) => ({
    is_last_copy: isLastCopy(service, query),
    items: Object.entries(lang === 'en' ? IN_ENGLISH : DEMO).flatMap(([role, keys]) =>
      keys.map((key) => ({ role, book: wireBook(getBook(service.db, idOf(key))!) })),
    ),
  }));
}
