import { kvGet, kvSet } from './kv';

/**
 * Two marks for a book that may be a set: the user has closed the card that offers to split it into
 * volumes, or has then seen the same offer in the menu of the book's page.
 */
const flag = (prefix: string) => ({
  isSet: async (bookId: string): Promise<boolean> => (await kvGet(`${prefix}${bookId}`)) === '1',
  set: (bookId: string): Promise<void> => kvSet(`${prefix}${bookId}`, '1'),
});

export const { isSet: isSetHintDismissed, set: dismissSetHint } = flag('set_hint_dismissed_');
export const { isSet: isSetHintMenuSeen, set: markSetHintMenuSeen } = flag('set_hint_seen_');
