import { type Member } from '../core/callers';
import { type Service } from '../core/service';

/**
 * Who sends, with the rights that the phone knew of: what a member did before hearing that one was
 * taken still counts. The answer to this very push tells the phone.
 */
export function asPhoneKnew({ db }: Service, who: Member): Member {
  const sql = 'SELECT told_perms AS told FROM sessions WHERE id = ?';
  const { told } = db.get<{ told: string }>(sql, who.id)!;
  const telling = JSON.stringify([who.familyId, who.perms]);
  if (told === telling) return who;
  db.run('UPDATE sessions SET told_perms = ? WHERE id = ?', telling, who.id);
  const [familyId, known]: [string, Member['perms']] = JSON.parse(told || '["", {}]');
  if (familyId !== who.familyId) return who;
  const perms = Object.entries(who.perms).filter(([name]) => known[name] === false);
  return { ...who, perms: Object.fromEntries(perms) };
}
