import { type CoverUpload } from '@/api/wire/scanning';

import { type Callers, type Member } from '../../core/callers';
import { type Fields } from '../../core/fields';
import { dropPhoto, readImage, savePhoto } from '../../core/photos';
import { missing } from '../../core/refusal';
import { getRow, patchRow, valuesOf } from '../../core/rows';
import { type Service } from '../../core/service';
import { mustBeAllowed } from '../../family/rights';
import { contribute } from '../ledger';
import { carryCover } from '../photos/keep-cover';
import { entryOf } from '../photos/printed';
import { recognise } from '../photos/recognise';
import { reportBook } from './reports';
import { shelfRow, theBook } from '../shelf';
import { readCorners, straightenCover } from '../photos/straighten-cover';

/** Covers that a family has photographed for its books and sets; nobody else sees them. */
export function ownCoverRoutes({ member, adult }: Callers, service: Service): void {
  const { db } = service;

  const setCover = async (who: Member, tab: string, rowId: string, cover: Buffer | null) => {
    const find = () => getRow(db, who.familyId, tab, rowId);
    if (!find()) throw missing(tab === 'family_sets' ? 'set_not_found' : 'not_on_shelf');
    const cover_url = cover && (await savePhoto(service, 'covers', who.familyId, cover, 900));
    db.transaction(() => {
      // Another phone may have sent one while this one was being saved.
      dropPhoto(service, valuesOf(find()!).cover_url);
      patchRow(service, who.familyId, tab, rowId, { cover_url });
    });
    return cover_url;
  };
  const carry = async (who: Member, bookId: string, cover: Buffer) => {
    const photo = await savePhoto(service, 'covers', who.familyId, cover, 900);
    db.transaction(() => carryCover(service, who.familyId, theBook(service, who, bookId), photo));
    return photo;
  };
  const coverIn = async (who: Member, body: Fields) =>
    straightenCover(await readImage(who, body), readCorners(body));
  /** Sets are made by those who look after the shelf. */
  const setOf = (who: Member, id: string) => {
    mustBeAllowed(service, who, 'inventory');
    return id;
  };
  const bookOf = (who: Member, id: string) => {
    const book = theBook(service, who, id);
    const row = shelfRow(db, who.familyId, book.id);
    const isBare = !book.cover_url && !(row && valuesOf(row).cover_url);
    return { book, rowId: row?.id ?? '', isBare };
  };

  adult.upload<CoverUpload>('/books/:id/cover', async ({ who, param, body }) => {
    const { book, rowId, isBare } = bookOf(who, param('id'));
    const cover = await coverIn(who, body);
    const cover_url = rowId
      ? await setCover(who, 'family_books', rowId, cover)
      : await carry(who, book.id, cover);
    if (isBare) contribute(service, who, 'cover_shared', { bookId: book.id });
    const { entry } = await recognise(service, cover);
    const reported = body.flag('report_wrong');
    if (reported) {
      reportBook(service, who, book.id, { reason: 'cover_wrong', note: body.textOrNull('note') });
    }
    const expected = entryOf(book, null);
    return { cover_url, mismatch: !!entry && !!expected && entry !== expected, reported };
  });
  adult.delete<CoverUpload>('/books/:id/cover', async ({ who, param }) => {
    const { rowId } = bookOf(who, param('id'));
    return { cover_url: await setCover(who, 'family_books', rowId, null) };
  });
  member.upload<CoverUpload>('/family-sets/:id/cover', async ({ who, param, body }) => ({
    cover_url: await setCover(
      who,
      'family_sets',
      setOf(who, param('id')),
      await coverIn(who, body),
    ),
  }));
  member.delete<CoverUpload>('/family-sets/:id/cover', async ({ who, param }) => ({
    cover_url: await setCover(who, 'family_sets', setOf(who, param('id')), null),
  }));
}
