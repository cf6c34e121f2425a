import { dropInboxByRef, getCapsuleState } from '@/capsule';
import { isUnidentified } from '@/lib/book-title';
import { listProgress } from '@/store/books';
import { bookIdNow } from '@/sync';

import { onSynced } from './on-synced';

type Lack = 'nameless' | 'unjudged';

/**
 * The `ref` of an inbox entry that says what a book lacks. The entry goes once the book has got its
 * name or evaluation, wherever that came from.
 */
export const whileLacking = (lack: Lack, bookId: string): string => `${lack}:${bookId}`;

export async function dropSettled(): Promise<void> {
  const entries = getCapsuleState().inbox.flatMap(({ ref }) => {
    const [, lack, id] = /^(nameless|unjudged):(.+)$/.exec(ref ?? '') ?? [];
    return lack && id ? { ref: ref!, lack, id: bookIdNow(id) } : [];
  });
  const settled = new Set<string>();
  for (const book of await listProgress(entries.map(({ id }) => id))) {
    if (!isUnidentified(book)) settled.add(whileLacking('nameless', book.id));
    if (book.ai_status === 'done') settled.add(whileLacking('unjudged', book.id));
  }
  const isSettled = ({ lack, id }: (typeof entries)[number]) => settled.has(`${lack}:${id}`);
  await dropInboxByRef(entries.filter(isSettled).map(({ ref }) => ref));
}
onSynced(() => void dropSettled().catch(() => undefined));
