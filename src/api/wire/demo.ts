import { type CatalogueBook } from './books';

/** `GET /demo/books`: the books that a guest's shelf is made of. */
export interface DemoBooks {
  items: DemoItem[];
  /** The service has lost the family whose data the phone has. */
  is_last_copy?: boolean;
}

export interface DemoItem {
  /** One child's, the other child's, or wished for. */
  role: 'shelf' | 'shelf2' | 'wish' | (string & {});
  book: CatalogueBook;
}
