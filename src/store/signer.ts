import { parseJson } from '@/lib/json';

import { type Sql } from './db';
import { kvGet } from './kv';

/** Who wrote a log, a note or a word, under the name the family knew them by at that moment. */
export interface Signer {
  userId: string | null;
  userName: string | null;
}

export async function currentSigner(tx?: Sql): Promise<Signer> {
  const userId = (await kvGet('user_id', tx)) || null;
  if (!userId) return { userId, userName: null };
  const members = parseJson(await kvGet('family_members', tx));
  const me = Array.isArray(members) ? members.find((member) => member?.id === userId) : null;
  return { userId, userName: me?.relation || me?.display_name || null };
}
