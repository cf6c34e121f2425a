import { takeBackPerm, withPerm } from './member-rules';

const ALL = { log: true, inventory: true, plan: true, invite: true };

test('a switch that fails takes back what it changed, and not what was switched since', () => {
  const off = withPerm(ALL, 'log', false);
  expect(off).toEqual({ ...ALL, log: false, plan: false });
  const now = withPerm(off, 'invite', false);
  expect(takeBackPerm(now, ALL, 'log', false)).toEqual({ ...ALL, invite: false });
});
