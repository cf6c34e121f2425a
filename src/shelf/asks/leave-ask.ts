import { listenerSet } from '@/lib/signal';

const asks = listenerSet<[bookId: string]>();

/** The user leaves the page of a book that may belong on the shelf. */
export const requestLeaveAsk = asks.call;
export const subscribeLeaveAsk = asks.add;
