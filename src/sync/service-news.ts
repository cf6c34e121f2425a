import { getCachedMembers, getMyUserId } from '@/api/family-members';
import { userStrings } from '@/api/languages';
import {
  type ComplaintUpdate,
  type CoverUpdate,
  type CredentialChange,
  type NameReset,
} from '@/api/wire/sync';
import { notify } from '@/capsule';
import { type LastingKey } from '@/store/reset';
import { type UiStrings } from '@/strings';

import { keepSeen, readSeen } from './seen';

/** What the service did about a complaint, in one line. */
function complaintResult(
  { action, outcome }: ComplaintUpdate,
  texts: UiStrings['reportsPage']['complaintResult'],
): string {
  if (action?.includes('restricted')) return texts.restricted;
  if (action?.includes('adult')) return texts.adult;
  if (action) return texts.user;
  return outcome === 'violation' ? texts.violation : texts.ok;
}

/** The first updates that a phone gets aren't announced: on a new phone, they may be old news. */
export async function adoptComplaintUpdates(updates?: ComplaintUpdate[]): Promise<void> {
  if (!Array.isArray(updates)) return;
  const seen = await readSeen('complaint_updates_seen');
  const fresh = updates.filter(({ id }) => id && !seen?.includes(id));
  if (fresh.length === 0) return;
  await keepSeen('complaint_updates_seen', [...fresh.map(({ id }) => id), ...(seen ?? [])], 40);
  if (!seen) return;
  const { capsule, reportsPage } = await userStrings();
  for (const update of fresh.slice(0, 3)) {
    notify(capsule.complaintDone(update.kind === 'user'), {
      detail: complaintResult(update, reportsPage.complaintResult),
      route: '/reports',
    });
  }
}

/** The user is told again if the outcome of a report has changed. */
export async function adoptCoverUpdates(updates?: CoverUpdate[]): Promise<void> {
  if (!Array.isArray(updates)) return;
  const seen = await readSeen('cover_updates_seen');
  const nameOf = ({ id, outcome }: CoverUpdate) => `${id}:${outcome}`;
  const fresh = updates.filter((update) => update.id && !seen?.includes(nameOf(update)));
  if (fresh.length === 0 && seen) return;
  await keepSeen('cover_updates_seen', [...fresh.map(nameOf), ...(seen ?? [])], 40);
  if (!seen) return;
  const { coverWrong, common } = await userStrings();
  for (const { outcome, photo, title, book_id: bookId } of fresh.slice(0, 3)) {
    const said = { adopted: coverWrong.adopted, adopted_mine: coverWrong.adoptedMine };
    notify(said[outcome as keyof typeof said] ?? coverWrong.kept, {
      detail: outcome === 'kept' && photo ? coverWrong.keptPhoto(title) : common.bookTitle(title),
      tone: outcome === 'kept' ? 'info' : 'success',
      route: `/book/${bookId}`,
    });
  }
}

/**
 * Returns up to two items that the user hasn't been told yet. All new ones count as told from then
 * on.
 */
async function freshOnes<T extends { id: string }>(key: LastingKey, items?: T[]): Promise<T[]> {
  if (!Array.isArray(items) || items.length === 0) return [];
  const seen = (await readSeen(key)) ?? [];
  const fresh = items.filter(({ id }) => id && !seen.includes(id));
  if (fresh.length > 0) await keepSeen(key, [...fresh.map(({ id }) => id), ...seen], 20);
  return fresh.slice(0, 2);
}

export async function adoptNameResets(resets?: NameReset[]): Promise<void> {
  const fresh = await freshOnes('name_resets_seen', resets);
  if (fresh.length === 0) return;
  const [userId, members] = await Promise.all([getMyUserId(), getCachedMembers()]);
  const name = members.find(({ id }) => id === userId)?.display_name;
  const { capsule: texts } = await userStrings();
  const tell = (title: string, detail: string | null) =>
    notify(title, { detail, route: '/account' });
  for (const { kind, old: before } of fresh) {
    const old = before ?? '';
    if (kind === 'name_rejected') tell(texts.myNameRejected(old), texts.myNameRejectedDetail);
    else if (kind === 'avatar_removed') tell(texts.myAvatarRemoved, texts.myAvatarRemovedDetail);
    else if (name) tell(texts.myNameReset(name), texts.myNameResetDetail(old));
    else tell(texts.myNameResetDetail(old), null);
  }
}

/**
 * Tells the user that their e-mail address or phone number was changed. Somebody who has taken over
 * the account would do that first.
 */
export async function adoptCredentialChanges(changes?: CredentialChange[]): Promise<void> {
  const fresh = await freshOnes('credential_changes_seen', changes);
  if (fresh.length === 0) return;
  const { capsule: texts } = await userStrings();
  for (const { kind, masked, device } of fresh) {
    const title = kind === 'email' ? texts.credEmailChanged : texts.credPhoneChanged;
    notify(title(masked), { detail: texts.credChangedDetail(device ?? ''), route: '/sessions' });
  }
}
