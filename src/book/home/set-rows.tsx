/*
 * Builds the rows that connect a book with sets and other editions: the tally of its set, a note
 * about another edition at home, the family's own set, and the catalogue set it counts in. Two
 * sources can name the set: the one chosen on the shelf, and the catalogue parent of a volume. The
 * choice takes precedence where it is usable, and the parent serves as the fallback.
 */
import { router } from 'expo-router';
import { type ReactElement } from 'react';

import { SET_NONE } from '@/lib/shelf-fold';
import { IconShelf } from '@/ui/icons';

import { openEdition } from '../around/open-edition';
import { type BookPage } from '../page/book-page';
import { openBook } from '../page/open-book';
import { askForSet } from '../shelve/shelve-actions';
import { HomeNote, HomeRow } from './home-row';
import { IconBooks, RowIcon } from './row-icon';

/**
 * A parent matters for volumes alone; for other kinds of book it is ignored.
 */
const homeSet = ({ book, parent }: BookPage) => (book.kind === 'volume' ? parent : null);

/** How many volumes of the book's set the family has. */
export function tallyRow(page: BookPage): ReactElement | null {
  const { unidentified, shelfSetRef, parentTally, t } = page;
  const parent = homeSet(page);
  // A chosen set with nothing held gives way to the parent. The id is spread last so that it is
  // the parent's, whatever the tally carries. Without a parent the result is null and the row is
  // dropped.
  const set =
    shelfSetRef && shelfSetRef.held > 0 ? shelfSetRef : parent && { ...parentTally, id: parent.id };
  if (unidentified || !set || set.held === 0) return null;
  return (
    <HomeRow
      key="set-tally"
      icon={<RowIcon of={IconShelf} lit />}
      label={t.bookHome.setRowLabel}
      value={t.bookHome.setPartial(set.held, set.total)}
      onPress={() => openBook(set.id)}
    />
  );
}

export function sameWorkNote({
  unidentified,
  held,
  editions,
  run,
  t,
}: BookPage): ReactElement | null {
  // The first edition on the shelf is the one offered. The note is for books the family doesn't
  // hold, as it points to a copy that is already there.
  const edition = editions.find((one) => one.on_shelf);
  if (unidentified || held || !edition) return null;
  return (
    <HomeNote
      key="samework"
      icon={<RowIcon of={IconShelf} lit />}
      title={t.bookHome.sameWorkTitle}
      text={t.bookHome.sameWorkText(edition.title, edition.publisher)}
      action={t.bookHome.sameWorkOpen}
      onAction={() => run(openEdition, edition.id)}
    />
  );
}

export function familySetRow({ familySet, onShelf, t }: BookPage): ReactElement | null {
  if (!familySet || !onShelf) return null;
  const { id, title } = familySet;
  return (
    <HomeRow
      key="family-set"
      icon={<RowIcon of={IconBooks} lit />}
      label={t.familySet.homeRow}
      value={title || t.familySet.untitled}
      onPress={() => router.push({ pathname: '/family-set/[id]', params: { id } })}
    />
  );
}

/** In which of the catalogue's sets the family has filed the book. */
export function countsInRow(page: BookPage): ReactElement | null {
  const { book, onShelf, unidentified, familySet, access, setRefs, shelfSetId, run, t } = page;
  // SET_NONE marks a book that was deliberately filed under no set, which differs from having no
  // choice yet.
  const isAlone = shelfSetId === SET_NONE;
  const home = homeSet(page);
  const mayFile = onShelf && !access.isChild && access.perms.inventory && !unidentified;
  // A family set takes the place of this row, and a set can't itself be filed into another one
  // here.
  if (familySet || !mayFile || book.kind === 'set') return null;
  // A volume that stands alone keeps the row even with no sets listed, so its filing stays within
  // reach.
  if (setRefs.length === 0 && !(isAlone && home)) return null;

  const chosen = page.shelfSetRef;
  // Tried in this order: standing alone, the chosen set, the parent. If none gives a title, the
  // value stays undefined and the row is dimmed and shows the unset text.
  const value = isAlone ? t.bookHome.countsAlone : (chosen?.title ?? home?.title);
  const others = setRefs.filter(({ id }) => id !== shelfSetId).map(({ title }) => title);
  // Other sets are named just while nothing is chosen and no parent exists. A book listed in two
  // sets without a choice therefore shows both titles beside the unset text.
  const tellsOthers = !chosen && !home && others.length > 0;
  return (
    <HomeRow
      key="counts-in"
      icon={<RowIcon of={IconBooks} lit={!!value} />}
      label={t.bookHome.countsIn}
      value={value ?? t.bookHome.countsUnset}
      dim={!value}
      valueMore={tellsOthers ? t.bookHome.alsoIn(others) : null}
      onPress={() => run(askForSet)}
    />
  );
}
