import { idOf } from '../catalogue/books';

/**
 * A board of a bookcase, with the books that the photo shows on it. With a name, even an empty one,
 * it is a spot.
 */
interface Board {
  books: string[];
  spot?: string;
}

interface SampleBookcase {
  key: string;
  name: string;
  wood: string;
  /** Each photo shows some of the boards. */
  photos: Board[][];
}

export const BOOKCASES: SampleBookcase[] = [
  {
    key: 'living',
    name: '客厅大书柜',
    wood: '#b98a5a',
    photos: [
      [
        { spot: '月牙巷', books: ['lane-neighbour', 'lane-stair', 'lane-postbox', 'lane-roof'] },
        {
          spot: '英文章节书',
          books: ['lantern-marmalade', 'lantern-clock', 'lantern-drain', 'lantern-moustache'],
        },
        { spot: '', books: ['buttons', 'bottle-sea', 'red-thread', 'umbrellas'] },
        { books: ['city-wall', 'summer-poems', 'night-library', 'noodles'] },
      ],
      [
        { spot: '英文绘本', books: ['receipts', 'buses', 'whale', 'soup-sea'] },
        { spot: '', books: ['new-school', 'maths-robot', 'moon-cat', 'socks-saturn'] },
        { books: ['thunder', 'pocket', 'moss', 'thousand-nights'] },
      ],
    ],
  },
  {
    key: 'room',
    name: '孩子房矮柜',
    wood: '#d9b98c',
    photos: [
      [
        { spot: '阿墩', books: ['adun-moves', 'adun-shadow', 'adun-no', 'adun-letter'] },
        { spot: '', books: ['bean-launch', 'bean-jelly', 'bean-homework', 'ant-belly'] },
        { spot: '团子够得到', books: ['flap-bowl', 'flap-round', 'flap-wheels', 'flap-bath'] },
      ],
    ],
  },
  {
    key: 'bed',
    name: '床头篮子',
    wood: '#a5784d',
    photos: [
      [
        { books: ['adun-awake', 'night-market', 'adun-cloud', 'tooth'] },
        { books: ['ducks', 'flap-hat', 'tractors', 'flap-socks'] },
      ],
    ],
  },
];

export const bookcaseId = (key: string) => idOf(`sample:${key}`);
/** The first photo is stored with the bookcase itself, and each further one as a place below it. */
export const photoId = (key: string, photo: number) =>
  photo === 0 ? bookcaseId(key) : idOf(`sample:${key}:${photo}`);
export const spotId = (key: string, photo: number, board: number) =>
  idOf(`sample:${key}:${photo}:${board}`);

/** The spot or photo that a book is seen on. */
export function seenAt(book: string): string | null {
  for (const { key, photos } of BOOKCASES) {
    for (const [photo, boards] of photos.entries()) {
      const at = boards.findIndex(({ books }) => books.includes(book));
      if (at < 0) continue;
      return boards[at]!.spot === undefined ? photoId(key, photo) : spotId(key, photo, at);
    }
  }
  return null;
}
