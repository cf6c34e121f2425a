import { sameWork } from '@/lib/same-work';

import { type OpenLibrary, type Service } from '../../core/service';
import { type Book } from '../catalogue';
import { booksByIsbn } from '../find-book';
import { searchInTurn } from '../outside/open-library';
import { isReachable } from '../outside/outside-books';
import { isTitled } from '../same-title';
import { titledSo } from './cover-candidates';
import { type Print } from './printed';

/** The book whose ISBN or title was read off a photo, among the books that the family may find. */
export function bookOfPrint(service: Service, familyId: string, print: Print): Book | undefined {
  const isIt = isTitled(print.title ?? '');
  const numbered = print.isbn ? booksByIsbn(service, familyId, print.isbn) : [];
  const titled = () => titledSo(service.db, familyId, print.title ?? '').find(isIt);
  return numbered.find(isIt) ?? numbered[0] ?? titled();
}

/**
 * Once a cover has waited for Open Library and got no answer, the next covers don't ask there at
 * all for `REST_MS`. A refusal within `LONG_MS` doesn't count, since it keeps nobody waiting.
 */
const REST_MS = 60_000;
const LONG_MS = 5000;
const missedAt = new WeakMap<OpenLibrary, number>();

/** Any edition of the same work in Open Library. */
export async function findEdition(service: Service, familyId: string, { title, author }: Print) {
  const { openLibrary: library, now } = service;
  if (!library || !title || !isReachable(service)) return null;
  if (now() - (missedAt.get(library) ?? -REST_MS) < REST_MS) return null;
  const words = [title, author].filter(Boolean).join(' ');
  const from = now();
  const found = await searchInTurn(library, familyId, words);
  if (!found && now() - from >= LONG_MS) missedAt.set(library, now());
  return found?.find((one) => sameWork(one.title, one.author, title, author)) ?? null;
}
