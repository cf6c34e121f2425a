import { type Doings, type Hand } from '../hand';

/** The app asks before it gives up changes that aren't sent yet. Some people go on all the same. */
const leaving = (act: (hand: Hand, unsent: number) => Promise<unknown>) => async (hand: Hand) => {
  const { app, chance, home, phone } = hand;
  if (chance.maybe(0.5)) await app.syncFresh();
  void app.sync();
  // The sync may still be under way when they leave.
  await home.clock.sleep(chance.below(3000));
  const unsent = (await app.countUnsent()) ?? Infinity;
  if (unsent !== 0) {
    if (chance.maybe(0.3)) return;
    home.letGo(phone);
  }
  await act(hand, unsent);
};

/**
 * After a new sign-in, the service recognizes a phone only by the earlier pushes that it names, seven
 * at most. If more had failed, it couldn't take back what the unnamed ones had done.
 */
async function canBeRecognized({ app }: Hand): Promise<boolean> {
  const unheard: string[] = JSON.parse((await app.kvGet('sync_unacked')) ?? '[]');
  return unheard.length <= 4;
}

/** Things that change who uses the phone, or with which data. */
export const family = {
  'signs out': async (hand) => {
    if (await canBeRecognized(hand)) await hand.app.session.logout();
  },
  'passes the phone on': async (hand) => {
    const { app, home, phone } = hand;
    if (phone === home.mum || !(await canBeRecognized(hand))) return;
    await app.session.logout();
    home.passOn(phone);
  },
  'downloads everything anew': leaving(({ app }, unsent) => app.resetLocalScope(unsent)),
} satisfies Doings;

export const mums = {
  'lets everybody in': async ({ app, home }) => home.letIn(app),
  'takes Mia’s tablet back': async ({ app, home }) => {
    const { devices } = await app.family.listChildDevices(home.miasId);
    for (const { id } of devices) await app.family.revokeChildDevice(home.miasId, id);
  },
  'puts somebody out': async ({ app, chance }) => {
    const { members } = (await app.session.fetchMe()).family;
    const others = members.filter(({ role }) => role !== 'owner');
    if (others.length > 0) await app.family.removeMember(chance.pick(others).id);
  },
} satisfies Doings;

export const others = {
  joins: leaving(({ app, home }) => app.session.joinFamilyByCode(home.invitation)),
  'joins, but hands the phone on at once': async ({ app, chance, home, phone }) => {
    if ((await app.countUnsent()) !== 0) return;
    const joining = app.session.joinFamilyByCode(home.invitation).catch(() => undefined);
    await home.clock.sleep(chance.below(3000));
    await app.session.logout();
    home.passOn(phone);
    await joining;
    const isSignedIn = await app.getToken();
    if (isSignedIn && !home.isUsers(phone)) {
      home.losses.push(`${phone.name} is no longer ${phone.user}’s`);
    }
  },
  'turns to another family': async (hand) => {
    const { families } = await hand.app.session.fetchMe();
    const { family_id: id } = hand.chance.pick(families);
    await leaving(({ app }) => app.session.switchFamily(id))(hand);
  },
} satisfies Doings;

/** For those who are with another family than Mum. */
export const apart = {
  'asks Mum to become one family': async ({ app, chance, home }) =>
    app.family.requestMerge(home.invitation, chance.pick(['mine', 'theirs'] as const)),
} satisfies Doings;

/** While another family waits for an answer. */
export const asked = {
  'agrees to become one family': async ({ app, home }) => {
    const { id, members, merge } = (await app.session.fetchMe()).family;
    if (!merge) return;
    const moves = merge.primary_family_id !== id;
    // After Mum's family has moved, she has to let others in. Only the owner of the family that
    // moves may still do that.
    const mum = members.find((one) => one.id === home.mum.userId());
    if (moves && mum?.role !== 'owner') return;
    if (moves) await app.syncFresh();
    await app.family.respondMerge(merge.id, 'accept');
    if (moves) await app.session.logout();
  },
} satisfies Doings;
