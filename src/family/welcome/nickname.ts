import { Limits } from '@/constants/limits';
import { type UiStrings } from '@/strings';

const TRIES = 20;
const oneOf = (words: readonly string[]) => words[Math.floor(Math.random() * words.length)]!;

/** A random nickname that differs from the present one. If none fits, the present one stays. */
export function rollNickname(now: string, { welcome: t }: Pick<UiStrings, 'welcome'>): string {
  for (let turn = 0; turn < TRIES; turn += 1) {
    const name = `${oneOf(t.nickAdjs)}${t.nickJoiner}${oneOf(t.nickNouns)}`;
    if (name !== now && name.length <= Limits.displayName) return name;
  }
  return now;
}
