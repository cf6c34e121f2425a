import { getCurrentChildId } from '@/api/current-child';
import { getCachedMembers } from '@/api/family-members';
import { type ContentLang, getLangPrefs } from '@/api/languages';
import { bookLanguage } from '@/lib/book-language';
import { type Book, getBook } from '@/store/books';
import { type Child, listChildren } from '@/store/children';
import { type FamilyNote, listFamilyNotes } from '@/store/family-notes';
import { listLogsForBook, type ReadingLog, type ReadingMode } from '@/store/reading-logs';
import { listSetIdsOf } from '@/store/sets';
import { listFamilyVocab, type VocabWord } from '@/store/vocabulary';

/** What is known of the book that is being read, and of the child that the reading is for. */
export interface SessionData {
  book: Book | null;
  contentLang: ContentLang;
  notes: FamilyNote[];
  words: VocabWord[];
  /** The book's other readings, the newest first. */
  otherLogs: ReadingLog[];
  children: readonly Child[];
  /** The child that the reading is for, until another one is chosen. */
  childId: string | null;
  mode: ReadingMode | null;
}

export async function loadSession(bookId: string, logId: string | null): Promise<SessionData> {
  // A set with known volumes is read volume by volume, so each volume also shows the notes and words
  // of the set.
  const setIds = await listSetIdsOf(bookId);
  const [book, { contentLang }, notes, logs, words, children, currentId] = await Promise.all([
    getBook(bookId),
    getLangPrefs(),
    listFamilyNotes(bookId, setIds),
    listLogsForBook(bookId),
    listFamilyVocab(bookId, setIds),
    listChildren(),
    getCurrentChildId(),
    // The result is not used here. Loading it lets `noteAuthor` know which users are children.
    getCachedMembers(),
  ]);
  // The log of a check-in already says which child reads, and whether alone.
  const logged = logs.find(({ id }) => id === logId);
  const known = [logged?.child_id, currentId].find((id) =>
    children.some((child) => child.id === id),
  );
  return {
    book,
    contentLang,
    notes,
    words,
    otherLogs: logs.filter(({ id }) => id !== logId),
    children,
    childId: known ?? children[0]?.id ?? null,
    mode: logged?.mode ?? null,
  };
}

/** The language of the words that a card suggests to say to the child. */
export function quoteLanguage(
  book: Book | null,
  chosen: ContentLang,
  uiLang: 'zh' | 'en',
): 'zh' | 'en' {
  if (chosen !== 'auto') return chosen;
  const language = book && bookLanguage(book);
  return language === 'zh' || language === 'en' ? language : uiLang;
}

export const isChineseBook = (book: Book | null, uiLang: 'zh' | 'en'): boolean =>
  ((book && bookLanguage(book)) ?? uiLang) === 'zh';
