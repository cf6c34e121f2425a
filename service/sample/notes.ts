/*
 * Writes the family's notes about books, each 5 to 44 days old and signed by its writer. A note
 * whose child is null keeps null as its `child_id`, and belongs to no single child.
 */
import { childId, type Person, type SampleChild } from './cast';
import { type Filler } from './filler';

const NOTES: [book: string, writer: Person, body: string, child: SampleChild | null][] = [
  ['adun-awake', 'mum', '读到数驴那页要越来越小声，她会自己闭上眼睛。', 'guoguo'],
  ['buttons', 'grandpa', '你们奶奶也有这么一盒，在五斗柜最下面。', null],
  ['lane-neighbour', 'dad', '他猜错了三次，第四次居然去问了邻居。', 'doubao'],
];

export function fillNotes({ add, ago, bookId, roll, signed }: Filler): void {
  for (const [book, writer, body, child] of NOTES) {
    add('family_notes', {
      book_id: bookId(book),
      body,
      child_id: child && childId(child),
      ...signed(writer),
      show_in_coread: 1,
      created_at: ago(5 + roll(40)),
    });
  }
}
