import { type FastifyInstance, type FastifyRequest } from 'fastify';

import { type MembershipStatus } from '@/api/wire/auth';
import { type MemberPerm } from '@/api/wire/family';

import { Refusal } from './refusal';
import { routesFor, type RoutesFor, STRANGERS_LIMIT } from './routes';
import { type Service } from './service';
import { findSession, type Role, type Session } from './sessions';

export type Member = Session & { role: Role; status: MembershipStatus };

/** The ways into the service. Each route says who may take it; there is no route without a check. */
export type Callers = {
  /** Nobody has to be signed in. */
  open: RoutesFor<Session | null>;
  /** Signed in, even if no longer a member of the family. */
  session: RoutesFor<Session>;
  /** Belongs to the family or waits to be let in. */
  belonging: RoutesFor<Member>;
  /** Like `belonging`, but not on a child's device. */
  account: RoutesFor<Member>;
  /** Asks about a book. The answer to somebody who waits to be let in has nothing of the family. */
  reader: RoutesFor<Member>;
  /** Belongs to the family, a child's device included. */
  member: RoutesFor<Member>;
  /** A grown-up of the family. */
  adult: RoutesFor<Member>;
  /** Owner or admin. */
  manager: RoutesFor<Member>;
  owner: RoutesFor<Member>;
};

export const isManager = ({ role }: Session) => role === 'owner' || role === 'admin';

/** Owners and admins may do everything; other members may do what isn't switched off for them. */
export const may = (who: Session, perm: MemberPerm) => isManager(who) || who.perms[perm] !== false;

export function callers(app: FastifyInstance, service: Service): Callers {
  const session = (request: FastifyRequest) => findSession(service, request.headers.authorization);
  const belonging = (request: FastifyRequest): Member => {
    const who = session(request);
    const isBehind = who.heldFamilyId !== who.familyId;
    if (who.role && who.status && !isBehind) return who as Member;
    const code = isBehind ? 'session_moved' : 'family_gone';
    throw new Refusal(401, code, {}, 'family-gone');
  };
  const member = (request: FastifyRequest) => {
    const who = belonging(request);
    if (who.status === 'pending') throw new Refusal(403, 'pending_member');
    return who;
  };
  const reader = (request: FastifyRequest) => {
    const who = belonging(request);
    return who.status === 'pending' ? { ...who, familyId: '' } : who;
  };
  const adult = (who: Member) => {
    if (who.childId) throw new Refusal(403, 'child_forbidden');
    return who;
  };
  const only = (allowed: (who: Member) => boolean) => (request: FastifyRequest) => {
    const who = adult(member(request));
    if (!allowed(who)) throw new Refusal(403, 'not_allowed');
    return who;
  };
  return {
    open: routesFor(
      app,
      (request) => (request.headers.authorization ? session(request) : null),
      STRANGERS_LIMIT,
    ),
    session: routesFor(app, session),
    belonging: routesFor(app, belonging),
    account: routesFor(app, (request) => adult(belonging(request))),
    reader: routesFor(app, reader),
    member: routesFor(app, member),
    adult: routesFor(
      app,
      only(() => true),
    ),
    manager: routesFor(app, only(isManager)),
    owner: routesFor(
      app,
      only(({ role }) => role === 'owner'),
    ),
  };
}
