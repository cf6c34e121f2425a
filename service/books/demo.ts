import { type DemoBooks } from '@/api/wire/demo';

import { idOf } from '../catalogue/books';
import { type Callers } from '../core/callers';
import { type Service } from '../core/service';
import { isLastCopy } from '../family/families';
import { getBook, wireBook } from './catalogue';

/** Enough for each child of the demo family to have lent, lost and given books away. */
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

export function demoRoutes({ open }: Callers, service: Service): void {
  open.get<DemoBooks>('/demo/books', ({ query }) => ({
    is_last_copy: isLastCopy(service, query),
    items: Object.entries(DEMO).flatMap(([role, keys]) =>
      keys.map((key) => ({ role, book: wireBook(getBook(service.db, idOf(key))!) })),
    ),
  }));
}
