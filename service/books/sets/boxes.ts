/*
 * Serves the routes that show a set's volumes and the sets a book comes in, propose volumes for a
 * set, and take the list that a family confirms. The split route answers with a proposal from a
 * known entry or from the model, and the confirm route receives the family's list. There
 * `newVolumes` takes out what the set already has. The rest is applied in one transaction, or kept
 * as a case if the book is an invented one.
 */
import { type SetOfBook, type SetVolume } from '@/api/wire/books';
import { type ConfirmedVolumes, type SplitProposal } from '@/api/wire/sets';
import { setSizeFromTitle } from '@/lib/book-title';

import { type Callers } from '../../core/callers';
import { Refusal } from '../../core/refusal';
import { type Service } from '../../core/service';
import { isInvented, isNameless, wireBook } from '../catalogue';
import { listVolumes, newVolumes } from './list-volumes';
import { openCase } from './set-cases';
import { lackingVolumes, setEntryOf } from '../photos/set-entries';
import { inGiftBox, partsOf, setsWith, volumesOf } from '../set-parts';
import { onShelf, theBook } from '../shelf';
import { searchesVolumes, searchVolumes } from './search-volumes';

/** How many books the set has by its title, such as "12册" or "Box Set (3 Books)". */
const sizeOf = (title: string): number | null =>
  setSizeFromTitle(title) ?? (Number(/\b(\d\d?)[- ]?books\b/i.exec(title)?.[1]) || null);

/** What sets consist of, and which sets a book comes in. */
export function boxRoutes({ reader, adult }: Callers, service: Service): void {
  const { db } = service;

  reader.get<{ volumes: SetVolume[] }>('/books/:id/volumes', ({ who, param }) => {
    const { id } = theBook(service, who, param('id'));
    const members = inGiftBox(db, id).map((book, at) => ({
      ...wireBook(book),
      member: true,
      set_no: at + 1,
    }));
    return { volumes: [...volumesOf(db, who.familyId, id).map(wireBook), ...members] };
  });

  reader.get<{ sets: SetOfBook[] }>('/books/:id/sets', ({ who, param }) => {
    const book = theBook(service, who, param('id'));
    return {
      sets: setsWith(book).map((setId) => {
        const { id, title, cover_url } = theBook(service, who, setId);
        const parts = partsOf(db, who.familyId, id);
        const held = parts.filter((part) => onShelf(db, who.familyId, part.id)).length;
        return { id, title, cover_url, total: parts.length, held, home: id === book.parent_id };
      }),
    };
  });

  /** Looks the volumes up, for a family to say whether they are those of its set. */
  adult.post<SplitProposal>('/books/:id/split', async ({ who, param }) => {
    const book = theBook(service, who, param('id'));
    if (book.kind === 'volume') throw new Refusal(409, 'already_split');
    if (isNameless(book)) throw new Refusal(422, 'not_identified');
    const entry = setEntryOf(service, book);
    // Without an entry for the set, the model is asked. A null result becomes a 503, while an
    // empty list is a real answer: if the model doesn't know “The 12 Books of Frog”, the reply has
    // no volumes and a count of 12.
    if (!entry && searchesVolumes(service)) {
      const volumes = await searchVolumes(service, who, book);
      if (!volumes) throw new Refusal(503, 'ai_search_down');
      return { volumes, volume_count: sizeOf(book.title) };
    }
    const volumes = lackingVolumes(service, who.familyId, book, entry);
    // What is lacking plus what the set already has: 1 proposed and 2 there make 3. A sum of 0
    // falls through to the entry's members, then to the size in the title.
    const count = volumes.length + volumesOf(db, who.familyId, book.id).length;
    return {
      volumes,
      volume_count: count || (entry?.members?.length ?? sizeOf(book.title)),
    };
  });

  /** A book turns out to be a set, or a set gets the volumes that it lacks. */
  adult.post<ConfirmedVolumes>('/books/:id/volumes/confirm', ({ who, param, body }) => {
    const set = theBook(service, who, param('id'));
    if (set.kind === 'volume') throw new Refusal(409, 'already_split');
    const listed = body.records('volumes').map((volume) => ({
      title: volume.required('title', 300),
      no: volume.number('no') ?? null,
    }));
    const fresh = newVolumes(service, who.familyId, set.id, listed);
    const isSet = set.kind === 'set';
    // A set needs one listed title, even one that it already has. Any other book needs two new
    // ones. Past this check, an empty `fresh` therefore means that the book is a set.
    if (isSet ? listed.length < 1 : fresh.length < 2) throw new Refusal(400, 'invalid_field');
    if (fresh.length === 0) {
      // The app repeats a request that was carried out, but whose answer was lost.
      const isWhole = volumesOf(db, who.familyId, set.id).length === listed.length;
      // With 3 volumes there and 3 listed, the answer is `split: 3`, as for the request that made
      // the set. With 1 listed, it is `added: 1`.
      return isWhole ? { split: listed.length } : { added: listed.length };
    }
    // A book that becomes a set is numbered after repeats are gone: Owl, Owl, Bat become Owl 1 and
    // Bat 2. A set keeps the numbers that were sent, which may be null.
    const volumes = isSet ? fresh : fresh.map(({ title }, at) => ({ title, no: at + 1 }));
    return isInvented(set)
      ? openCase(service, 'list', who, set.id, { volumes })
      : db.transaction(() => listVolumes(service, who, set, volumes));
  });
}
