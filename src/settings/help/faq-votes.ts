import { voteFaq } from '@/api/content';
import { type FaqItem } from '@/api/wire/content';
import { parseJson } from '@/lib/json';
import { kvGet, kvSet } from '@/store/kv';

export type FaqVote = 1 | -1 | null;
type Voted = Pick<FaqItem, 'id' | 'a'>;
type Lang = 'zh' | 'en';

const keyOf = async (lang: Lang, id: string) =>
  `faq_vote_${(await kvGet('user_id').catch(() => null)) ?? ''}_${lang}_${id}`;

/**
 * A short text that changes with the wording of an answer. A vote only counts for the wording that
 * the user has read.
 */
export function answerHash(text: string): string {
  let value = 5381;
  for (let at = 0; at < text.length; at += 1) {
    value = (Math.imul(value, 33) + text.charCodeAt(at)) | 0;
  }
  return (value >>> 0).toString(36);
}

export async function myFaqVote(lang: Lang, { id, a }: Voted): Promise<FaqVote> {
  const stored = parseJson(await kvGet(await keyOf(lang, id)).catch(() => null)) as {
    v?: unknown;
    h?: unknown;
  } | null;
  if (stored?.h !== answerHash(a)) return null;
  return stored.v === 1 || stored.v === -1 ? stored.v : null;
}

/**
 * `answerNow` returns the wording that is shown when the service has accepted the vote. It may have
 * changed since the tap, and the vote is stored for the new one.
 */
export async function setFaqVote(
  lang: Lang,
  { id, a }: Voted,
  vote: FaqVote,
  answerNow: () => string = () => a,
): Promise<void> {
  await voteFaq(lang, id, vote ?? 0);
  const kept = vote ? JSON.stringify({ v: vote, h: answerHash(answerNow()) }) : '';
  await kvSet(await keyOf(lang, id), kept).catch(() => undefined);
}
