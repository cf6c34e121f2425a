import { lookupWord } from '@/api/words';
import { ScopeLeft, scopeGuard } from '@/lib/scope';
import { getDb } from '@/store/db';
import { getFamilyVocab, updateFamilyVocab, type WordSense } from '@/store/vocabulary';
import { sync } from '@/sync';

import { orderedSenses, type WordSense as Told } from './senses';

/** The part of an answer that is stored. The sense that fits the sentence comes first. */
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
 * Looks up a marked word and stores its meaning. Returns false if none was found. If the word or
 * its line has changed in the meantime, the answer is dropped.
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
