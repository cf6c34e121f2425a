/*
 * Lets two phones of one family ask the same service for a plan at the same time, and checks that
 * both hold the same plan after a sync. The service's hook holds the requests back so that they
 * are sure to overlap.
 */
import { act, renderHook } from '@testing-library/react-native';

import { listChildren } from '@/store/children';
import { getLatestPlan } from '@/store/plans';
import { syncFresh } from '@/sync';

import { childId, SAMPLE_PHONE } from '../../../service/sample/cast';
import { setClock } from '../../../tests/support/clock';
import { openPhone } from '../../../tests/support/phone';
import { serviceForTest } from '../../../tests/support/service';
import { signIn } from '../../../tests/support/sign-in';
import { useGenerate } from './use-generate';

/** A point at which the phone that comes first waits for the other one. */
function meeting(): () => Promise<void> {
  let isFirst = true;
  let go = () => {};
  const both = new Promise<void>((resolve) => (go = resolve));
  // The first call only notes that it came; the second lets both go on. Later calls no longer
  // wait.
  return () => {
    if (!isFirst) go();
    isFirst = false;
    return both;
  };
}

test('two parents who ask for a plan at once see the same one', async () => {
  setClock('2026-03-02T09:00:00');
  const service = await serviceForTest({ sample: true, now: () => Date.now() });
  await signIn(service);
  await syncFresh();
  const mum = await openPhone(service);
  setClock('2026-03-02T10:00:00');
  await mum.signIn(SAMPLE_PHONE);
  await mum.syncs();

  // No request is handled before both have arrived, and no phone gets its answer before both
  // answers are made.
  const [asked, answeredBoth] = [meeting(), meeting()];
  service.between = async ({ path }, answer) => {
    if (path !== '/plan') return answer();
    await asked();
    const answered = await answer();
    await answeredBoth();
    setClock('2026-03-02T10:00:20');
    return answered;
  };
  const guoguo = childId('guoguo');
  const child = (await listChildren()).find(({ id }) => id === guoguo)!;
  const { result } = renderHook(() => useGenerate());
  // Both must be started together: awaited one after the other, the first would wait forever for
  // the second.
  await Promise.all([
    act(() => new Promise<void>((made) => result.current.run(child, made))),
    mum.months.applyChanges(guoguo, [], () => {}),
  ]);
  await syncFresh();
  await mum.syncs();
  const seen = await getLatestPlan(guoguo);
  expect((await mum.plans.getLatestPlan(guoguo))!.id).toBe(seen!.id);
  mum.close();
  await service.close();
});
