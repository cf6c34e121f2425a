import { lookupWord } from '@/api/words';
import { ScopeLeft, scopeGuard } from '@/lib/scope';
import { getDb } from '@/store/db';
import { getFamilyVocab, updateFamilyVocab, type WordSense } from '@/store/vocabulary';
import { sync } from '@/sync';

import { orderedSenses, type WordSense as Told } from './senses';

/** What is kept of an answer; the sense that fits comes first. */
export function meaningOf(
  { phonetic, senses, source }: { phonetic: string | null; senses: Told[]; source: string },
  pick: number | null,
) {
  const ordered = orderedSenses(senses, pick).map(({ pos, zh, en }): WordSense => ({
    pos: pos ?? '',
    zh: zh ?? '',
    en: en ?? '',
  }));
  return {
    ipa: phonetic,
    senses: ordered.length > 0 ? ordered : null,
    meaning_zh: ordered[0]?.zh || ordered[0]?.en || null,
    meaning_source: source === 'ai' ? ('ai' as const) : ('dict' as const),
  };
}

/**
 * Has a marked word looked up and keeps what it means. Answers false when nobody could tell. An answer
 * to what the word or its line were before is dropped.
 */
export async function explainWord(id: string, uiLang: string): Promise<boolean> {
  const asked = await getFamilyVocab(id);
  if (!asked) return true;
  const guard = scopeGuard();
  try {
    const answer = await guard(lookupWord(asked.word, asked.sentence, uiLang));
    if (!answer.senses?.length && !answer.phonetic) return false;
    const db = await getDb();
    await db.withTransaction(async (tx) => {
      const now = await getFamilyVocab(id, tx);
      if (now?.word !== asked.word || now.sentence !== asked.sentence) return;
      const lang = answer.lang === 'zh' || answer.lang === 'en' ? answer.lang : now.lang;
      await updateFamilyVocab(id, { ...meaningOf(answer, answer.pick), lang }, tx);
    });
    void sync();
    return true;
  } catch (error) {
    return error instanceof ScopeLeft;
  }
}
