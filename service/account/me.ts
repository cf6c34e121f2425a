import { type Callers } from '../core/callers';
import { type Service } from '../core/service';
import { familiesOf, getFamily, MAX_FAMILIES } from '../family/families';
import { type User } from './sign-in';

export function meRoutes({ belonging }: Callers, service: Service): void {
  const { db } = service;

  belonging.get('/me', ({ who }) => {
    const user = db.get<User>('SELECT * FROM users WHERE id = ?', who.userId)!;
    const family = getFamily(service, who.familyId)!;
    return {
      user_id: user.id,
      email: user.email,
      phone: user.phone,
      name_public: Boolean(user.name_public),
      child_id: who.childId,
      family: {
        id: family.id,
        name: family.name,
        invite_code: family.invite_code,
        require_approval: Boolean(family.require_approval),
        members: [],
        merge: null,
        child_accounts: [],
      },
      families: familiesOf(service, user.id).map(({ id, name, role }) => ({ id, name, role })),
      max_families: MAX_FAMILIES,
      overview: { children: 0, shelf: 0, logs: 0 },
      invites: [],
    };
  });
}
