import { noteAttempt } from './attempts';
import { GivenUp, type Question, type Waiting } from './model';
import { Refusal } from './refusal';
import { type Service } from './service';

/** So much may be asked a day, by all families and by one. What nobody waits for gets half of both. */
const A_DAY = { all: 1000, family: 200 };

/** Midnight, so many days from now. */
function dayFrom({ now }: Service, days: number): number {
  const date = new Date(now());
  return new Date(date.getFullYear(), date.getMonth(), date.getDate() + days).getTime();
}

/**
 * Anybody may sign up: all families in their first week get half of what the others leave. Of one whose last
 * account is closed, nothing goes out any more.
 */
const MAY_ASK = (which = '') => `
  WITH asked AS (
    SELECT id, COUNT(*) AS own, created_at > ?1 AS is_new
    FROM attempts JOIN families ON id = substr(key, 7)
    WHERE key GLOB 'model:*' AND at >= ?2 GROUP BY id)
  SELECT f.id FROM families f LEFT JOIN asked ON asked.id = f.id
    CROSS JOIN (SELECT TOTAL(own) AS by_all, TOTAL(own * is_new) AS by_new FROM asked)
  WHERE COALESCE(own, 0) < ?3 * ${A_DAY.family}
    AND by_all + IIF(created_at > ?1, by_new, 0) < ?3 * ${A_DAY.all}
    AND EXISTS (SELECT 1 FROM members WHERE family_id = f.id) ${which}
  ORDER BY own`;

const limitsFor = (service: Service, who: Waiting) =>
  [dayFrom(service, -7), dayFrom(service, 0), who === 'nobody' ? 0.5 : 1] as const;

/** Those that may still ask today, as JSON for a query: first who has asked for least. */
export const familiesThatMayAsk = (service: Service, who: Waiting): string =>
  JSON.stringify(
    service.db.all<{ id: string }>(MAY_ASK(), ...limitsFor(service, who)).map(({ id }) => id),
  );

export const mayAsk = (service: Service, familyId: string, who: Waiting): boolean =>
  Boolean(service.db.get(MAY_ASK('AND f.id = ?4'), ...limitsFor(service, who), familyId));

/** `about` picks the text that tells of it. */
export function refuseToAsk(service: Service, about: { action: string } | { lane: string }) {
  const seconds = Math.ceil((dayFrom(service, 1) - service.now()) / 1000);
  return new Refusal(429, 'quota_exceeded', { ...about, seconds });
}

/** All that the model is asked for a family goes through here, and counts once it is answered. */
export async function askModel(
  service: Service,
  familyId: string,
  question: Question,
  who: Waiting,
) {
  const { model } = service;
  if (!model) throw new Error('There is no model');
  return model.ask(question, who, async (send) => {
    // Others may have come first for minutes.
    if (!mayAsk(service, familyId, who)) throw new GivenUp('This family may not ask any more');
    const answer = await send();
    noteAttempt(service, `model:${familyId}`);
    return answer;
  });
}
