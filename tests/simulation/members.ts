import { type Home } from './home';
import { type Phone } from './phone';

type Change = [what: string, act: () => Promise<unknown>];

/** Who comes, who has to go, and who has another family too. */
export function changesOfFamily(home: Home, phone: Phone): Change[] {
  const { family, pendingCount, resetLocalScope, session, sync, syncFresh } = phone.app;
  // Of what still waits, the rows beyond the next push could yield to what the phone itself sent
  // before: the service does not know it again after a new sign-in.
  const signOut: Change = [
    'signs out',
    async () => {
      if ((await pendingCount()) === 0) await session.logout();
    },
  ];
  // The app asks before it leaves behind what has not been sent; some go on all the same.
  const leave = (act: () => Promise<unknown>) => async () => {
    if (home.chance.maybe(0.5)) await syncFresh();
    if ((await pendingCount()) > 0 && home.chance.maybe(0.3)) return;
    void sync();
    // It may still be under way.
    await home.clock.sleep(home.chance.below(3000));
    await act();
  };
  const beginAnew: Change = ['downloads everything anew', leave(resetLocalScope)];
  if (home.isMums(phone)) {
    return [
      signOut,
      beginAnew,
      ['lets everybody in', () => home.letIn(phone.app)],
      [
        'takes Mia’s tablet back',
        async () => {
          const { devices } = await family.listChildDevices(home.miasId);
          for (const { id } of devices) await family.revokeChildDevice(home.miasId, id);
        },
      ],
      [
        'puts somebody out',
        async () => {
          const { members } = (await session.fetchMe()).family;
          const others = members.filter(({ role }) => role !== 'owner');
          if (others.length > 0) await family.removeMember(home.chance.pick(others).id);
        },
      ],
    ];
  }
  return [
    signOut,
    beginAnew,
    ['joins', leave(() => session.joinFamilyByCode(home.invitation))],
    [
      'turns to another family',
      leave(async () => {
        const { families } = await session.fetchMe();
        await session.switchFamily(home.chance.pick(families).family_id);
      }),
    ],
  ];
}
