/*
 * Stores the family as the service describes it and turns the differences from the stored state
 * into notices. A snapshot is compared with the members, name and merge request kept from the last
 * one, an invitation list with the ids seen before. The old values therefore have to be read
 * before the new ones are written. Storing happens with or without `announce`, so a change taken
 * in silently isn't announced later.
 */
import { notify, type NoticeOptions } from '@/capsule';
import { parseJson } from '@/lib/json';
import { bumpLocalRev } from '@/store/db';
import { kvGet, kvKeep } from '@/store/kv';
import { type UiStrings } from '@/strings';

import { CHILD_ACCOUNTS, FAMILY_NAME, MEMBERS, setChildAccountIds } from './family-members';
import { userStrings } from './languages';
import {
  type FamilyInvite,
  type FamilyMember,
  type FamilySnapshot,
  type MemberPerm,
} from './wire/family';

const MERGE_SEEN = 'merge_incoming_seen';
const INVITES_SEEN = 'family_invites_seen';
const PERMS: MemberPerm[] = ['log', 'inventory', 'plan', 'invite'];

type Texts = UiStrings['capsule'];

/**
 * The options come last, so a caller can replace the route, as the notice about an applicant does.
 */
const tell = (title: string, detail: string | null, options: NoticeOptions = {}) =>
  notify(title, { detail, route: '/family', ...options });

const isPending = (member: FamilyMember) => member.membership_status === 'pending';

const nameOf = (member: FamilyMember, texts: Texts) =>
  member.relation || member.display_name || texts.famSomeone;

/** Keeps what the service tells about the family. With `announce`, notices say what has changed. */
export async function adoptFamilySnapshot(
  snapshot: FamilySnapshot,
  { announce }: { announce: boolean },
): Promise<void> {
  const { members, child_accounts: accounts, name, merge_incoming: merge } = snapshot;
  // Without a member list nothing is stored at all, not even the name or the merge request.
  if (!Array.isArray(members)) return;
  const [membersBefore, nameBefore, userId, mergeBefore] = await Promise.all([
    kvGet(MEMBERS),
    kvGet(FAMILY_NAME),
    kvGet('user_id'),
    kvGet(MERGE_SEEN),
  ]);

  let isNew = await kvKeep(MEMBERS, JSON.stringify(members));
  if (Array.isArray(accounts)) {
    // The write has to stand before `|| isNew`. The other way round, a change in the members would
    // skip storing the accounts.
    isNew = (await kvKeep(CHILD_ACCOUNTS, JSON.stringify(accounts))) || isNew;
    setChildAccountIds(accounts.map(({ id }) => id));
  }
  // Screens show readings and notes with the members' names. Writing these keys alone wouldn't make
  // the screens load again.
  if (isNew) bumpLocalRev();
  if (name) await kvKeep(FAMILY_NAME, name);
  // `undefined` says nothing about merges and leaves the stored id alone; `null` means there is
  // none and stores an empty id. A request that goes away and comes back with the same id thus
  // counts as new again.
  const isNewMerge = merge !== undefined && (merge?.id ?? '') !== (mergeBefore ?? '');
  if (isNewMerge) await kvKeep(MERGE_SEEN, merge?.id ?? '');

  const before = parseJson(membersBefore) as FamilyMember[] | null;
  // With no earlier members to compare with, as on the first snapshot, everybody would seem to
  // have just joined.
  if (!announce || !userId || !Array.isArray(before)) return;
  const wasMe = before.find(({ id }) => id === userId);
  const me = members.find(({ id }) => id === userId);
  // While the user was still waiting to be let in, changes in the family aren't told to them, nor
  // is their own admission.
  if (!wasMe || !me || isPending(wasMe)) return;

  const { capsule: texts } = await userStrings();
  // The user is taken out of both lists, since `tellOfMe` covers their own changes.
  tellOfOthers(without(before, [me]), without(members, [me]), me, texts);
  tellOfMe(wasMe, me, texts);
  if (nameBefore && name && name !== nameBefore) tell(texts.famRenamed(name), null);
  if (merge && isNewMerge && me.role === 'owner') {
    tell(texts.famMerge(merge.from_name || texts.famSomeone), texts.famMergeDetail);
  }
}

/** Everybody in the first list who isn't in the second. */
const without = (list: FamilyMember[], others: FamilyMember[]) =>
  list.filter(({ id }) => !others.some((other) => other.id === id));

function tellOfOthers(before: FamilyMember[], now: FamilyMember[], me: FamilyMember, texts: Texts) {
  const isIn = (member: FamilyMember) => !isPending(member);
  const who = (member: FamilyMember) => nameOf(member, texts);
  // Pending members are left out on both sides, so an applicant who is approved counts as joined,
  // just like somebody who wasn't listed before.
  for (const joined of without(now.filter(isIn), before.filter(isIn))) {
    tell(texts.famJoined(who(joined)), texts.famJoinedDetail, { tone: 'success' });
  }
  // Compared with the whole new list: a member who is still there but pending hasn't left.
  for (const left of without(before.filter(isIn), now)) {
    tell(texts.famLeft(who(left)), texts.famLeftDetail);
  }
  // Applications, and what became of them, are only told to those with a role above `member`.
  if (me.role === 'member') return;
  for (const applicant of without(now.filter(isPending), before)) {
    const route = `/member/${applicant.id}`;
    tell(texts.famApplied(who(applicant)), texts.famAppliedDetail, { route });
  }
  // An approved applicant is still in the new list and so isn't reported here.
  for (const refused of without(before.filter(isPending), now)) {
    tell(texts.famRejected(who(refused)), texts.famRejectedDetail);
  }
}

function tellOfMe(was: FamilyMember, now: FamilyMember, texts: Texts): void {
  if (now.relation && now.relation !== was.relation) {
    tell(texts.myRelationChanged(now.relation), texts.myRelationDetail);
  }
  // Permissions are compared only while the role stays `member`. With a new role the order of the
  // branches matters: owner first, then `member` as a demotion, and what is left is a promotion
  // only if the user was a `member`. An owner who gets another role above `member` is told
  // nothing.
  if (now.role === was.role) {
    if (now.role !== 'member') return;
    // `!!` makes a missing permission equal to a refused one, so going from undefined to false
    // gives no notice.
    const changed = PERMS.filter((perm) => !!now.perms?.[perm] !== !!was.perms?.[perm]).map(
      (perm) => texts.permNames[perm] + (now.perms?.[perm] ? texts.permOn : texts.permOff),
    );
    if (changed.length > 0) tell(texts.myPermsChanged, changed.join(' · '));
  } else if (now.role === 'owner') {
    tell(texts.myOwnerNow, texts.myOwnerDetail, { tone: 'success' });
  } else if (now.role === 'member') {
    tell(texts.myDemoted, null);
  } else if (was.role === 'member') {
    tell(texts.myPromoted, texts.myPromotedDetail, { tone: 'success' });
  }
}

/** Tells the user of new invitations. One that was withdrawn and comes again counts as new. */
export async function adoptInvites(
  invites: FamilyInvite[] | undefined,
  { announce }: { announce: boolean },
): Promise<void> {
  if (!Array.isArray(invites)) return;
  const stored = parseJson(await kvGet(INVITES_SEEN));
  const seen = Array.isArray(stored) ? stored : [];
  // Replaces the seen ids with the current ones, after the old ones were read. With a and b stored
  // and b and c arriving, b and c are kept and only c is told.
  await kvKeep(INVITES_SEEN, JSON.stringify(invites.map(({ id }) => id)));
  const fresh = invites.filter(({ id }) => !seen.includes(id));
  if (!announce || fresh.length === 0) return;
  const { capsule: texts } = await userStrings();
  for (const { family_name: family } of fresh) {
    tell(texts.famInvite(family || texts.famSomeone), texts.famInviteDetail);
  }
}
