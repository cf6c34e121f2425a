import { kvGet, kvSet } from './kv';

/** What the user has done with the book page's question whether a book is a set. */
const flag = (prefix: string) => ({
  isSet: async (bookId: string): Promise<boolean> => (await kvGet(`${prefix}${bookId}`)) === '1',
  set: (bookId: string): Promise<void> => kvSet(`${prefix}${bookId}`, '1'),
});

export const { isSet: isSetHintDismissed, set: dismissSetHint } = flag('set_hint_dismissed_');
export const { isSet: isSetHintMenuSeen, set: markSetHintMenuSeen } = flag('set_hint_seen_');
