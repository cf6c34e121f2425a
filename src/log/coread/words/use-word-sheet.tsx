/*
 * Connects the sheet for marking words with the session, the local database and the service. A
 * word is checked and stored locally first, then gets its meaning or is synced in the background.
 * The same hook offers the words shared for the book, less those that are marked or were skipped
 * here. A second hook explains stored words that still lack a meaning and remembers which of them
 * failed.
 */
import { useEffect, useRef, useState } from 'react';

import { fetchSharedVocab, hideVocabWord } from '@/api/words';
import { useHandler } from '@/lib/use-handler';
import { useLive } from '@/lib/use-live';
import { useLoad } from '@/lib/use-load';
import { getDb } from '@/store/db';
import { addFamilyVocab, updateFamilyVocab } from '@/store/vocabulary';
import { sync } from '@/sync';

import { explainWord, meaningOf } from '../../words/explain-word';
import { addLatePage } from '../../words/page-photo';
import { detectWordLang, needsLookup, normalizeWord, wordKey } from '../../words/senses';
import { useSession } from '../session';
import { AddWordSheet, type LatePage } from './add-word-sheet';
import { type OfferedWord, type WordEntry } from './word-draft';

/** The sheet that marks words of the book, and the words that it offers. */
export function useWordSheet() {
  const { t, bookId, openedId, words, tell, wordAdded, setPane } = useSession();
  // Null means closed, whereas an object with a null `pick` means open without a word.
  const [opened, setOpened] = useState<{ pick: OfferedWord | null } | null>(null);
  const [hidden, setHidden] = useState<string[]>([]);
  const { failed, explain } = useMeanings();

  const shared = useLoad(() => fetchSharedVocab(bookId), openedId).data?.words ?? [];
  // Words are compared by key, so that spellings with the same key count as one.
  const marked = new Set(words.map(({ word }) => wordKey(word)));
  const offered = shared.filter(
    ({ word }) => !marked.has(wordKey(word)) && !hidden.includes(wordKey(word)),
  );

  /** Returns the new word's id, or null if the text is no word or is marked already. */
  const save = async (entry: WordEntry): Promise<string | null> => {
    const { line, known, page_no, photo_url } = entry;
    const lang = detectWordLang(entry.word);
    const word = normalizeWord(entry.word, lang);
    if (!lang || marked.has(wordKey(word))) {
      if (lang) tell(t.coread.dupWord(word), undefined, 'info');
      else tell(t.coread.badWord, undefined, 'error');
      return null;
    }
    const db = await getDb();
    // Word and known meaning are written in one transaction; if the second write fails, no word
    // without its meaning is left behind.
    const id = await db.withTransaction(async (tx) => {
      const options = { lang, page_no, photo_url, sentence_trans: line?.trans ?? null };
      const made = await addFamilyVocab(bookId, word, line?.text ?? null, options, tx);
      if (known) await updateFamilyVocab(made, meaningOf(known, known.pick), tx);
      return made;
    });
    wordAdded(id);
    setPane('words');
    tell(t.coread.added(word));
    // With its meaning stored, the word just needs syncing; otherwise the meaning is fetched.
    // Neither delays returning the id.
    if (known) void sync();
    else void explain(id);
    return id;
  };

  // The page's line can change which meaning fits, so the word is explained again, unless the user
  // chose the meaning.
  const complete = async (id: string, { reading, keepsMeaning }: LatePage) => {
    if ((await addLatePage(id, reading)) && !keepsMeaning) await explain(id);
  };

  return {
    offered,
    failed,
    open: (pick: OfferedWord | null = null) => setOpened({ pick }),
    sheet: (
      <AddWordSheet
        visible={opened !== null}
        offered={offered}
        marked={marked}
        pick={opened?.pick ?? null}
        onClose={() => setOpened(null)}
        onSkip={(word) => {
          // Hidden at once, whether or not the service can be reached. A sheet opened for an
          // offered word closes then, while one opened empty goes on to the next word.
          setHidden((was) => [...was, wordKey(word)]);
          hideVocabWord(bookId, word).catch(() => {});
          if (opened?.pick) setOpened(null);
        }}
        onSave={save}
        onLatePage={(id, late) => void complete(id, late)}
      />
    ),
  };
}

export type WordSheet = ReturnType<typeof useWordSheet>;

/** Fills in what words mean, also of those that were marked offline. */
function useMeanings() {
  const { words, uiLang } = useSession();
  const [failed, setFailed] = useState<ReadonlySet<string>>(new Set());
  const begin = useLive();
  // Keeps the effect below from trying a failed word again whenever the list changes. Calling
  // `explain` directly still works.
  const tried = useRef(new Set<string>());
  const explain = useHandler(async (id: string) => {
    const isLive = begin();
    tried.current.add(id);
    const found = await explainWord(id, uiLang);
    if (!isLive()) return;
    // A new set is made because React ignores an update that returns the same object.
    setFailed((was) => {
      const next = new Set(was);
      if (found) next.delete(id);
      else next.add(id);
      return next;
    });
  });
  const open = words.filter(needsLookup).map(({ id }) => id);
  // A string lets the effect depend on the ids themselves and not on an array that is new at each
  // render. Ids must not contain a comma.
  const key = open.join();
  useEffect(() => {
    // One after the other: many may have waited for a connection.
    const explainAll = async () => {
      // The empty key is caught first, as splitting it would give one empty id. `tried` is read
      // just before each word, since saving may have explained it meanwhile.
      for (const id of key ? key.split(',') : []) if (!tried.current.has(id)) await explain(id);
    };
    void explainAll();
  }, [key, explain]);
  return { failed, explain };
}
