import { type Member } from '../core/callers';
import { nextRev } from '../core/rows';
import { type Service } from '../core/service';

/**
 * Whether the phone still has the service's lists and plans in its former language. They are sent
 * in the new one with each answer, until the phone's cursor shows that it has received them.
 */
export function needsNewWords(
  { db }: Service,
  who: Member,
  lang: 'zh' | 'en',
  since: number,
): boolean {
  const known = db.get<{ worded_lang: string; worded_rev: number }>(
    'SELECT worded_lang, worded_rev FROM sessions WHERE id = ?',
    who.id,
  )!;
  if (since > 0 && known.worded_lang === lang) return since < known.worded_rev;
  // After a new sign-in, nobody knows in which language the phone has them. So they are sent again
  // then, too.
  const hasOthers = since > 0;
  db.run(
    'UPDATE sessions SET worded_lang = ?, worded_rev = ? WHERE id = ?',
    lang,
    hasOthers ? nextRev(db) : 0,
    who.id,
  );
  return hasOthers;
}
