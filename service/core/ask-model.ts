import { noteAttempt } from './attempts';
import { type Question, type Waiting } from './model';
import { Refusal } from './refusal';
import { type Service } from './service';

const WEEK_MS = 7 * 86_400_000;

/**
 * The families that may still ask the language model today, and how often each has asked: at most
 * 200 times a day, and 1,000 times for all families together. Questions whose answer nobody waits
 * for stop at half of both limits. Somebody could open many accounts, so all families in their
 * first week together get only half of what the others leave. Nothing is asked for a family without
 * members: once its last account is closed, the model is told no more of its books.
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

/** The answer to a family that has reached its limit. `about` tells the app which text to show. */
export function refuseToAsk({ now }: Service, about: { action: string } | { lane: string }) {
  const seconds = Math.ceil((new Date(now()).setHours(24, 0, 0, 0) - now()) / 1000);
  return new Refusal(429, 'quota_exceeded', { ...about, seconds });
}

/**
 * Every question that the model is asked for a family goes through here. It counts towards the
 * family's limit once it is answered.
 */
export async function askModel(
  service: Service,
  familyId: string,
  question: Question,
  who: Waiting,
) {
  if (!service.model) throw new Error('There is no model');
  return service.model.ask(question, who, async (send) => {
    // The family may have reached its limit while the question waited for its turn.
    if (!mayAsk(service, familyId, who)) throw new Error('This family may not ask any more');
    const answer = await send();
    noteAttempt(service, `model:${familyId}`);
    return answer;
  });
}
