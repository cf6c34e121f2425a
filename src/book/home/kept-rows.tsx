/*
 * Builds four entries of a book's home view: the family's lists, the notes, the family's own copy,
 * and a hint on why nothing can be logged. The exported functions are plain functions without
 * hooks. They read the page state and return a keyed element, or null when the entry doesn't
 * apply, which includes an unidentified book. Taps mostly open a sheet by name; the hint leads to
 * the settings tab instead.
 */
import { router } from 'expo-router';
import { type ReactElement } from 'react';

import { effectiveLanguage, effectiveTextForm } from '@/lib/text-form';
import { IconBulb, IconList, IconMegaphone, IconShelf } from '@/ui/icons';

import { noteAuthor } from '@/log/notes/note-author';
import { type BookPage } from '../page/book-page';
import { HomeNote, HomeRow } from './home-row';
import { RowIcon } from './row-icon';

export function listsRow({
  access,
  unidentified,
  listCount,
  sheets,
  t,
}: BookPage): ReactElement | null {
  // A child account gets no lists row, nor does a family that has no child yet.
  if (access.isChild || !access.hasChild || unidentified) return null;
  const { homeRow, homeIn, homeAdd } = t.bookLists;
  const open = () => sheets.open('lists');
  return (
    <HomeRow
      key="lists"
      icon={<RowIcon of={IconList} lit={listCount > 0} />}
      label={homeRow}
      value={homeIn(listCount)}
      dim={listCount === 0}
      action={homeAdd}
      onAction={open}
      onPress={open}
    />
  );
}

export function notesRow(page: BookPage): ReactElement | null {
  const { access, unidentified, held, notes, kids, sheets, t } = page;
  // Writing takes both a held book and the log permission. Without them the row still appears as
  // long as there are notes to read, but it has no add button.
  const mayWrite = held && access.perms.log;
  if (!access.hasChild || unidentified || (!mayWrite && notes.length === 0)) return null;
  const { bookHome: says } = t;
  // The first note flagged for reading together wins, in list order. The next line takes the first
  // note as the newest, so the list has to arrive newest first.
  const forReading = notes.find((note) => note.show_in_coread === 1);
  const [newest] = notes;
  // A child sees the date of the newest note, a grown-up sees an author. With three notes of which
  // the second is flagged for reading together, the grown-up's row names the author of the second,
  // not of the newest.
  const value = () => {
    if (!newest) return access.isChild ? says.myNotesEmpty : says.notesEmpty;
    if (access.isChild) return says.myNotesLast(t.shortDate(newest.created_at));
    const author = noteAuthor(forReading ?? newest, kids, false);
    return forReading ? says.notesCoread(author) : says.notesLast(author);
  };
  return (
    <HomeRow
      key="notes"
      icon={<RowIcon of={IconMegaphone} lit={!!forReading} />}
      label={(access.isChild ? says.myNotes : says.notes)(notes.length)}
      value={value()}
      dim={!newest}
      action={mayWrite ? says.noteAdd : null}
      onAction={() => sheets.open('note', null)}
      onPress={() => sheets.open('notes')}
    />
  );
}

/**
 * Tells whether the family's copy has words, and in which language. The row only shows if that is
 * unusual, or if the family has said it itself.
 */
export function copyRow({ book, onShelf, unidentified, sheets, t }: BookPage): ReactElement | null {
  const form = effectiveTextForm(book);
  const isMarked = !!(book.family_text_form || book.family_language);
  // What the family has entered is enough by itself; otherwise the catalogue's form or the insight
  // must point to a wordless book or to added text. An ordinary book with none of these yields no
  // row.
  const isSpecial =
    isMarked ||
    book.text_form === 'wordless' ||
    book.text_form === 'added_text' ||
    book.insight?.language_of_text === 'wordless';
  if (unidentified || !onShelf || !form || !isSpecial) return null;
  const { label, overridden, forms, value, change } = t.myCopy;
  // 'wordless' can come back as a language too. It is passed on as null below, because it has no
  // place in the language slot next to the form.
  const language = effectiveLanguage(book);
  const languages: Record<string, string> = t.reportModal.langValues;
  const open = () => sheets.open('copy');
  return (
    <HomeRow
      key="copy"
      icon={<RowIcon of={IconShelf} lit={isMarked} />}
      label={isMarked ? `${label} · ${overridden}` : label}
      value={value(forms[form], language && language !== 'wordless' ? languages[language] : null)}
      action={change}
      onAction={open}
      onPress={open}
    />
  );
}

/** Says why the user can't log readings here. */
export function hintNote({ access, unidentified, held, t }: BookPage): ReactElement | null {
  const { hasChild, perms, isManager } = access;
  if (unidentified || !held) return null;
  // With a child in the family, the missing log permission is the one thing left to explain.
  if (hasChild) {
    return perms.log ? null : (
      <HomeNote key="nolog" icon={<RowIcon of={IconBulb} />} text={t.noLogActions} />
    );
  }
  // Without a child, the hint addresses users who could log or plan if there were one. The link to
  // add a child is offered to managers.
  if (!perms.log && !perms.plan) return null;
  return (
    <HomeNote
      key="nochild"
      icon={<RowIcon of={IconBulb} />}
      text={t.noChildActions}
      action={isManager ? t.noChildActionLink : null}
      onAction={() => router.push({ pathname: '/(tabs)/settings', params: { addChild: '1' } })}
    />
  );
}
