/*
 * Takes in pictures for a family's bookcases and children and keeps the rows that point to them in
 * step. An upload is stored first, then the picture the row named before is dropped, then the new
 * path is written. Bookcases need the inventory right, while avatars depend on whether a child's
 * device is asking about its own child.
 */
import { type Callers, type Member } from '../core/callers';
import { dropPhoto, readImage, savePhoto } from '../core/photos';
import { missing, Refusal } from '../core/refusal';
import { getRow, patchRow, valuesOf } from '../core/rows';
import { type Service } from '../core/service';
import { mustBeAllowed } from './rights';

/** The family's own pictures: of its children, and of its bookcases. */
export function pictureRoutes({ member }: Callers, service: Service): void {
  const { db } = service;

  /** A photo may take minutes, and the family may have deleted the place meanwhile. */
  const placeOf = ({ familyId }: Member, id: string) => {
    const row = getRow(db, familyId, 'book_locations', id);
    return row?.deleted ? undefined : row;
  };
  member.upload<{ photo_url: string }>('/locations/:id/photo', async ({ who, param, body }) => {
    mustBeAllowed(service, who, 'inventory');
    if (!placeOf(who, param('id'))) throw missing('location_not_found');
    const photo_url = await savePhoto(
      service,
      'location_photos',
      who.familyId,
      await readImage(who, body),
    );
    // Looked up anew, since the row may have changed while the upload was awaited. If the place is
    // still there, its former picture goes; if not, the one just saved goes, so that it doesn't
    // stay behind without a row.
    const before = placeOf(who, param('id'));
    dropPhoto(service, before ? valuesOf(before).photo_url : photo_url);
    if (!before) throw missing('location_not_found');
    patchRow(service, who.familyId, 'book_locations', param('id'), { photo_url });
    return { photo_url };
  });

  const setAvatar = (who: Member, childId: string, avatar_url: string | null) => {
    const child = getRow(db, who.familyId, 'children', childId);
    if (!child || child.deleted) throw missing('child_not_found');
    dropPhoto(service, valuesOf(child).avatar_url);
    patchRow(service, who.familyId, 'children', childId, { avatar_url });
    return { avatar_url };
  };
  const ownChild = (who: Member, childId: string) => {
    // Somebody without a `childId` passes for whichever child is named; `setAvatar` then looks for
    // that child in `who.familyId` alone.
    if (who.childId && who.childId !== childId) throw new Refusal(403, 'child_forbidden');
    return childId;
  };
  member.upload<{ avatar_url: string | null }>(
    '/children/:id/avatar',
    async ({ who, param, body }) => {
      const childId = ownChild(who, param('id'));
      const path = await savePhoto(
        service,
        'avatars',
        who.familyId,
        await readImage(who, body),
        512,
      );
      return setAvatar(who, childId, path);
    },
  );
  member.delete<{ avatar_url: string | null }>('/children/:id/avatar', ({ who, param }) =>
    setAvatar(who, ownChild(who, param('id')), null),
  );
}
