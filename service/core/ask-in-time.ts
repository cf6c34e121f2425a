import { setTimeout as sleep } from 'node:timers/promises';

import { askModel, mayAsk, refuseToAsk } from './ask-model';
import { type Member } from './callers';
import { fairTurns } from './fair-turns';
import { type Question } from './model';
import { type Service } from './service';

type Json = Record<string, unknown>;

const KEPT_MS = 10 * 60_000;

const oneByOne = fairTurns();
const answers = new Map<string, Promise<Json | null>>();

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
  let answer = answers.get(key);
  if (!answer) {
    if (!mayAsk(service, familyId, 'asked')) throw refuseToAsk(service, { lane: 'typed' });
    const ask = async () => {
      // Others may have asked so much before that this user has left.
      if (performance.now() > late) return null;
      const said = await askModel(service, familyId, question, 'asked');
      return said && isGood(said) ? said : null;
    };
    answer = oneByOne(household, ask).catch(() => null);
    answers.set(key, answer);
    void answer.then(async (said) => {
      if (said) await sleep(KEPT_MS, undefined, { ref: false });
      answers.delete(key);
    });
  }
  const left = Math.max(0, late - performance.now());
  return Promise.race([answer, sleep(left, null, { ref: false })]);
}
