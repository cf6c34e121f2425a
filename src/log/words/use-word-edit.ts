/*
 * Keeps the form in which a word is corrected, and fits the slow reading of a page photo into it.
 * Opening copies the row into text fields and keeps the row itself as `from`; saving compares the
 * fields with `from`, stores the result and closes the form. A page that is still being read at
 * that moment is handed to `addLatePage`, so it can reach the word without the form. The number in
 * `forms` tells a late answer whether its own form is still the open one.
 */
import { useRef, useState } from 'react';

import { errorText } from '@/api/errors';
import { changedIn } from '@/lib/changed-in';
import { useAction } from '@/lib/use-action';
import { useLive } from '@/lib/use-live';
import { wholeNumber } from '@/lib/whole-number';
import { updateFamilyVocab, type VocabWord } from '@/store/vocabulary';
import { sync } from '@/sync';
import { useBookId } from '@/sync/use-book-id';
import { useStrings, useUiLang } from '@/ui/use-strings';

import { MAX_PAGE } from '../entry/log-draft';
import { addLatePage, type PageRead, readPage, shootPage } from './page-photo';
import { type PagePhotoRef } from './page-picture';
import { detectWordLang, normalizeWord, withoutFullStop } from './senses';

export interface WordForm {
  /** The word as it was when the form was opened. */
  from: VocabWord;
  word: string;
  line: string;
  page: string;
  photo: PagePhotoRef | null;
}

/** What to store. If the word was changed, its meaning is dropped; if the line, its translation. */
function editPatch({ from: word, ...form }: WordForm, lang: 'zh' | 'en') {
  const text = normalizeWord(form.word, lang);
  const sentence = form.line.trim() || null;
  const isOther = text !== word.word;
  // A missing line and an empty one count as the same, so an untouched empty field doesn't drop
  // anything.
  const isMoved = (sentence ?? '') !== (word.sentence ?? '');
  const written = {
    word: text,
    lang,
    sentence,
    page_no: wholeNumber(form.page, MAX_PAGE),
    photo_url: form.photo?.path ?? null,
  };
  return {
    ...changedIn(written, word),
    ...(isMoved && { sentence_trans: null }),
    ...(isOther && { senses: null, ipa: null, meaning_zh: null, meaning_source: null }),
  };
}

/** Corrects a word, its line, page and photo. */
export function useWordEdit(word: VocabWord | null, warn: (text: string) => void) {
  const { coread: t } = useStrings();
  const uiLang = useUiLang();
  const [form, setForm] = useState<WordForm | null>(null);
  // The form's own row comes first, so the book stays known when the word is deleted while it is
  // being edited.
  const bookId = useBookId((form?.from ?? word)?.book_id);
  const [reading, setReading] = useState<Promise<PageRead> | null>(null);
  /** The photo that was taken here. It is shown from this phone's file, even after it was saved. */
  const [taken, setTaken] = useState<PagePhotoRef | null>(null);
  const begin = useLive();
  /** Counts the forms: a page belongs to the one that it was photographed for. */
  const forms = useRef(0);
  const close = () => {
    forms.current += 1;
    setForm(null);
    setReading(null);
  };
  const change = (part: Partial<WordForm>) => setForm((was) => was && { ...was, ...part });

  const save = useAction(async (live) => {
    if (!form) return;
    const { id } = form.from;
    const text = withoutFullStop(form.word);
    const lang = detectWordLang(text);
    if (!lang) return warn(t.badWord);
    // Comes before closing: if storing fails, the form stays open with what was typed.
    await updateFamilyVocab(id, editPatch({ ...form, word: text }, lang));
    // Not awaited, so saving doesn't have to wait for the page.
    if (reading) void addLatePage(id, reading);
    if (live()) close();
    void sync();
  });

  const photograph = async () => {
    if (!form || !bookId || reading) return;
    const isLive = begin();
    const mine = forms.current;
    // If the form is closed and opened again, `forms` goes from 0 to 1 while `mine` stays 0, so
    // the old answer leaves the new form alone.
    const isOpen = () => isLive() && mine === forms.current;
    try {
      const shot = await shootPage(warn);
      if (!shot || !isOpen()) return;
      const pending = readPage(shot, { bookId, word: form.word, uiLang });
      setReading(pending);
      const answer = await pending;
      if (!isLive()) return;
      const photo = { path: answer.photo_url, uri: answer.uri };
      // Set before the check for an open form: after a save the word can still receive this photo,
      // and `takenFor` then finds its file here.
      setTaken(photo);
      if (!isOpen()) return;
      // Looks at the line as it is now, not as it was when the photo was taken. Text typed in the
      // meantime stays; blank text is replaced by the sentence that was read.
      setForm(
        (was) =>
          was && { ...was, photo, line: was.line.trim() ? was.line : (answer.sentence ?? '') },
      );
    } catch (error) {
      if (isOpen()) warn(errorText(error));
    }
    // Closing has already cleared `reading`, and a newer form may have set its own, so only the
    // form that asked resets it.
    if (isOpen()) setReading(null);
  };

  return {
    form,
    change,
    saving: save.busy,
    save: save.run,
    cancel: close,
    reading: reading !== null,
    photograph: () => void photograph(),
    takenFor: ({ photo_url }: VocabWord) => (taken?.path === photo_url ? taken!.uri : null),
    start() {
      if (!word) return;
      // `from` stays at this row even if `word` changes later, so only the user's own edits count
      // as changes. A missing page number becomes an empty field.
      setForm({
        from: word,
        word: word.word,
        line: word.sentence ?? '',
        page: word.page_no ? String(word.page_no) : '',
        photo: word.photo_url ? { path: word.photo_url, uri: null } : null,
      });
    },
  };
}

export type WordEdit = ReturnType<typeof useWordEdit>;
