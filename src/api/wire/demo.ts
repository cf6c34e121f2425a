import { type CatalogueBook } from './books';

/** `GET /demo/books`: the books that a guest's shelf is made of. */
export interface DemoBooks {
  items: DemoItem[];
}

export interface DemoItem {
  /** One child's, the other child's, or wished for. */
  role: 'shelf' | 'shelf2' | 'wish' | (string & {});
  book: CatalogueBook;
}
