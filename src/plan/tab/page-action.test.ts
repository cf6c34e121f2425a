/*
 * Puts the offer of `planAction` before the capsule's `resolve` together with a waiting question,
 * and checks which of the two wins. An offer marked `urgent` gives the mode `action`; the one for
 * scanning books has no such mark, so the question comes out as `confirm`.
 */
import { type AccessRecord } from '@/api/access';
import { getCapsuleState, type PageAction, resolve } from '@/capsule';
import { strings } from '@/strings';

import { type PlanFacts } from '../facts/plan-facts';
import { planAction } from './page-action';

/**
 * Without the inventory right, the case with two missing books would get an offer that has no
 * label.
 */
const access = { hasChild: true, perms: { inventory: true } } as AccessRecord;

test.each([
  ['a plan can be made', { needed: 0 }, 'action'],
  ['the solo plan can be changed', { needed: 0, solo: true }, 'action'],
  ['the question comes first where books are missing', { needed: 2 }, 'confirm'],
])('while a question waits, %s', (_, facts, mode) => {
  const offered = planAction({
    t: strings('en'),
    access,
    facts: { canPlan: true, ...facts } as PlanFacts,
    hasPlan: false,
    noChild: false,
    generating: false,
    openSettings: () => {},
  });
  const action = { key: 'plan', ...offered } as PageAction;
  const question = { id: 'ask', kind: 'confirm', title: 'To answer', detail: '' } as const;
  expect(resolve({ ...getCapsuleState(), tasks: [question], action }).mode).toBe(mode);
});
