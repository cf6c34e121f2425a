import { setTimeout as sleep } from 'node:timers/promises';

import { askModel, mayAsk, refuseToAsk } from './ask-model';
import { type Member } from './callers';
import { fairTurns } from './fair-turns';
import { type Question } from './model';
import { type Service } from './service';

type Json = Record<string, unknown>;

const KEPT_MS = 10 * 60_000;

const oneByOne = fairTurns();
/** `late` is when the last one who waits for this answer will have left. */
type Asked = { answer: Promise<Json | null>; late: number };
const questions = new Map<string, Asked>();

/**
 * Asks the model for somebody who looks at the screen until the answer comes. Null if there is none
 * by the time `late`, on the clock of `performance.now()`, or none that `isGood`. A good answer is
 * kept for some minutes, also one that comes too late: the user will try again, and so does an app
 * whose connection was lost. The model isn't paid twice then.
 */
export async function askInTime(
  service: Service,
  { familyId, household }: Member,
  question: Question,
  isGood: (answer: Json) => boolean,
  late: number,
): Promise<Json | null> {
  const key = JSON.stringify([familyId, question.text]);
  let asked = questions.get(key);
  if (asked) {
    asked.late = late;
  } else {
    if (!mayAsk(service, familyId, 'asked')) throw refuseToAsk(service, { lane: 'typed' });
    const ask = async () => {
      // Others may have asked so much before that this user has left.
      if (performance.now() > questions.get(key)!.late) return null;
      const said = await askModel(service, familyId, question, 'asked');
      return said && isGood(said) ? said : null;
    };
    asked = { answer: oneByOne(household, ask).catch(() => null), late };
    questions.set(key, asked);
    void asked.answer.then(async (said) => {
      if (said) await sleep(KEPT_MS, undefined, { ref: false });
      questions.delete(key);
    });
  }
  const left = Math.max(0, late - performance.now());
  return Promise.race([asked.answer, sleep(left, null, { ref: false })]);
}
