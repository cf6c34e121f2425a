import { listenerSet } from '@/lib/signal';

import { kvGet, kvSet } from './kv';

const CONSENT_KEY = 'privacy_consent';
/** The date of the terms and privacy policy. Users who agreed to older ones are asked again. */
const CONSENT_VERSION = '2026-11-05';
const AGE_KEY = 'age_gate';

/** Whether an adult or a minor uses this device; null until the question is answered. */
export type AgeAnswer = 'adult' | 'minor' | null;

const ageAnswers = listenerSet<[AgeAnswer]>();

const read = (key: string) => kvGet(key).catch(() => null);
const write = (key: string, value: string) => kvSet(key, value).catch(() => undefined);

export const hasConsented = async (): Promise<boolean> =>
  (await read(CONSENT_KEY)) === CONSENT_VERSION;

export const acceptConsent = (): Promise<void> => write(CONSENT_KEY, CONSENT_VERSION);

export async function getAgeAnswer(): Promise<AgeAnswer> {
  const stored = await read(AGE_KEY);
  return stored === 'adult' || stored === 'minor' ? stored : null;
}

/** Null takes the answer back, so that the question comes again. */
export async function setAgeAnswer(answer: AgeAnswer): Promise<void> {
  await write(AGE_KEY, answer ?? '');
  ageAnswers.call(answer);
}

/** Calls the listener with every new answer, but not at subscription. */
export const subscribeAgeAnswer = ageAnswers.add;
