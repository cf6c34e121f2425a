import { type ChildDevicePerm } from '@/api/wire/family';

import { may, type Member } from '../core/callers';
import { Refusal } from '../core/refusal';
import { type Service } from '../core/service';

/** What a child may do on its own device until a parent says otherwise. */
const CHILD_PERMS: Record<ChildDevicePerm, boolean> = {
  inventory: true,
  plan: true,
  badges: true,
  manual_log: false,
};

export const isChildPerm = (name: string): name is ChildDevicePerm =>
  Object.hasOwn(CHILD_PERMS, name);

export const childSettings = ({ db }: Service, familyId: string, childId: string) =>
  db.get<{ perms: string; consent: string | null }>(
    'SELECT perms, consent FROM child_settings WHERE family_id = ? AND child_id = ?',
    familyId,
    childId,
  );

export const childPerms = (
  service: Service,
  familyId: string,
  childId: string,
): typeof CHILD_PERMS => ({
  ...CHILD_PERMS,
  ...JSON.parse(childSettings(service, familyId, childId)?.perms ?? '{}'),
});

type Perm = 'inventory' | 'plan';

/** Whether a grown-up, or a child on its own device, may change the shelf or the plans. */
export const isAllowed = (service: Service, who: Member, perm: Perm): boolean =>
  who.childId ? childPerms(service, who.familyId, who.childId)[perm] : may(who, perm);

export function mustBeAllowed(service: Service, who: Member, perm: Perm): void {
  if (!isAllowed(service, who, perm)) throw new Refusal(403, 'not_allowed');
}
