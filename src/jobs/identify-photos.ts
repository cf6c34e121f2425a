import { byBook } from './by-book';

/** The photos by which an unidentified book is to be recognised, and why that has failed, if it has. */
export interface PageIdentifyState {
  shots: string[];
  error: string | null;
}

const states = byBook<PageIdentifyState>();

export const identifyStateOf = states.get;
export const setIdentifyState = states.put;

export const subscribeIdentify = (
  bookId: string,
  listener: (state: PageIdentifyState | null) => void,
) => states.follow((all) => listener(all.get(bookId) ?? null));
