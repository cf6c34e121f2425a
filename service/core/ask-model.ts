import { noteAttempt } from './attempts';
import { type Question, type Waiting } from './model';
import { Refusal } from './refusal';
import { type Service } from './service';

const WEEK_MS = 7 * 86_400_000;

/**
 * The families that may still ask today, and how often they did: 1,000 times all together, and 200 times each.
 * What nobody waits for gets half of both. Anybody may sign up: all families in their first week get half of what
 * the others leave. Of one whose last account is closed, nothing goes out any more.
 */
export const MAY_ASK = `
  WITH asked AS (
    SELECT id, COUNT(*) AS own, created_at > ?1 AS is_new
    FROM attempts JOIN families ON id = substr(key, 7)
    WHERE key GLOB 'model:*' AND at >= ?2 GROUP BY id)
  SELECT f.id, COALESCE(own, 0) AS own FROM families f LEFT JOIN asked ON asked.id = f.id
    CROSS JOIN (SELECT TOTAL(own) AS by_all, TOTAL(own * is_new) AS by_new FROM asked)
  WHERE COALESCE(own, 0) < ?3 * 200 AND by_all + IIF(created_at > ?1, by_new, 0) < ?3 * 1000
    AND EXISTS (SELECT 1 FROM members WHERE family_id = f.id)`;

export function limitsFor({ now }: Service, who: Waiting): [number, number, number] {
  const today = new Date(now()).setHours(0, 0, 0, 0);
  return [today - WEEK_MS, today, who === 'nobody' ? 0.5 : 1];
}

export function mayAsk(service: Service, familyId: string, who: Waiting): boolean {
  const family = `SELECT 1 FROM (${MAY_ASK}) WHERE id = ?4`;
  return Boolean(service.db.get(family, ...limitsFor(service, who), familyId));
}

/** `about` picks the text that tells of it. */
export function refuseToAsk({ now }: Service, about: { action: string } | { lane: string }) {
  const seconds = Math.ceil((new Date(now()).setHours(24, 0, 0, 0) - now()) / 1000);
  return new Refusal(429, 'quota_exceeded', { ...about, seconds });
}

/** All that the model is asked for a family goes through here, and counts once it is answered. */
export async function askModel(
  service: Service,
  familyId: string,
  question: Question,
  who: Waiting,
) {
  if (!service.model) throw new Error('There is no model');
  return service.model.ask(question, who, async (send) => {
    // Others may have come first for minutes.
    if (!mayAsk(service, familyId, who)) throw new Error('This family may not ask any more');
    const answer = await send();
    noteAttempt(service, `model:${familyId}`);
    return answer;
  });
}
