/*
 * Takes photographed covers for books and family sets, and lets them be taken off again. An upload
 * is straightened and saved under the family's id first; only then is its book or set looked up
 * afresh and given the new address. Uploads for books are also compared with the known covers, and
 * can file a report about the present one.
 */
import { type CoverUpload } from '@/api/wire/scanning';

import { type Callers, type Member } from '../../core/callers';
import { type Fields } from '../../core/fields';
import { readImage, savePhoto } from '../../core/photos';
import { missing } from '../../core/refusal';
import { getRow } from '../../core/rows';
import { type Service } from '../../core/service';
import { mustBeAllowed } from '../../family/rights';
import { hangCover, keepAsCover } from '../photos/keep-cover';
import { entryOf } from '../photos/printed';
import { recognise } from '../photos/recognise';
import { reportBook } from './reports';
import { coverRow, theBook } from '../shelf';
import { straightenCover } from '../photos/straighten-cover';

/** Covers that a family has photographed for its books and sets; nobody else sees them. */
export function ownCoverRoutes({ member, adult }: Callers, service: Service): void {
  const coverIn = async (who: Member, body: Fields) =>
    straightenCover(await readImage(who, body), body.raw('quad'));
  const save = (who: Member, cover: Buffer) =>
    savePhoto(service, 'covers', who.familyId, cover, 900);
  /** The family's own set. Only those who look after the shelf may change it. */
  const setOf = (who: Member, id: string) => {
    mustBeAllowed(service, who, 'inventory');
    const set = getRow(service.db, who.familyId, 'family_sets', id);
    if (!set) throw missing('set_not_found');
    return set;
  };

  adult.upload<CoverUpload>('/books/:id/cover', async ({ who, param, body }) => {
    const book = theBook(service, who, param('id'));
    const cover = await coverIn(who, body);
    const cover_url = await save(who, cover);
    // Saving the photo takes time, so the book is looked up again here, in the same transaction
    // that gives it the cover.
    service.db.transaction(() =>
      keepAsCover(service, who, theBook(service, who, book.id), cover_url, { isChosen: true }),
    );
    // The comparison comes after the cover is kept: a mismatch is told to the sender but doesn't
    // undo the upload.
    const { entry } = await recognise(service, cover);
    const reported = body.flag('report_wrong');
    if (reported) {
      reportBook(service, who, book.id, { reason: 'cover_wrong', note: body.textOrNull('note') });
    }
    // Without a known entry on both sides there is nothing to compare, so a book that only the
    // family has gives `mismatch: false`.
    const expected = entryOf(book, null);
    return { cover_url, mismatch: !!entry && !!expected && entry !== expected, reported };
  });
  adult.delete<CoverUpload>('/books/:id/cover', ({ who, param }) => {
    const row = coverRow(service, who.familyId, theBook(service, who, param('id')).id);
    if (!row) throw missing('not_on_shelf');
    return hangCover(service, row, null);
  });
  member.upload<CoverUpload>('/family-sets/:id/cover', async ({ who, param, body }) => {
    // Called for its checks alone, so that a missing right or set is refused before a photo is
    // stored.
    setOf(who, param('id'));
    const cover_url = await save(who, await coverIn(who, body));
    // The set is read again: another phone may have changed its cover while the new
    // photo was being saved.
    return hangCover(service, setOf(who, param('id')), cover_url);
  });
  member.delete<CoverUpload>('/family-sets/:id/cover', ({ who, param }) =>
    hangCover(service, setOf(who, param('id')), null),
  );
}
