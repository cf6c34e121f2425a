import { router } from 'expo-router';

import { isNamedAtHome, looksLikeSetTitle } from '@/lib/book-title';
import { noteShelfDeclined } from '@/shelf/asks/leave-ask';
import { serviceOffers } from '@/sync/service-offers';
import { IconCamera, IconPencil, IconSearch } from '@/ui/icons';

import { startAiSplit } from '../page/ai-split';
import { type BookPage } from '../page/book-page';
import { type VolumeListRequest } from '../page/volume-list-request';

/** `add` for a set that has volumes already, `split` for any other book and for an empty set. */
export const splitMode = ({ book, allVolumes }: BookPage): VolumeListRequest['mode'] =>
  book.kind === 'set' && allVolumes.length > 0 ? 'add' : 'split';

export function typeVolumes(page: BookPage): void {
  page.sheets.open('volumeList', { source: 'manual', mode: splitMode(page), initial: [] });
}

/** Asks how to find out the set's volumes: by a photo of a printed list, a search, or typing. */
export function askHowToSplit(page: BookPage): void {
  const { id, book, canCatalogShots, sheets, run, t } = page;
  const bySearch = {
    label: t.setSplitAuto,
    icon: <IconSearch />,
    onPress: () => startAiSplit(id, book.title),
  };
  page.ask({
    title: t.setSplitAsk,
    intro: canCatalogShots ? t.setSplitAskBodyCatalog : t.setSplitAskBody,
    options: [
      ...(canCatalogShots
        ? [
            {
              label: t.setSplitCatalog,
              icon: <IconCamera />,
              onPress: () => sheets.open('shots', { purpose: 'catalog' }),
            },
          ]
        : []),
      ...(serviceOffers(book).findsVolumes ? [bySearch] : []),
      { label: t.setSplitByName, icon: <IconPencil />, onPress: () => run(typeVolumes) },
    ],
  });
}

/**
 * Asks whether the ISBN is that of the whole set or of one book in it. `namesSet` tells which of
 * the two the book's title names.
 */
export function askWhoseIsbn(page: BookPage, namesSet: boolean): void {
  const { id, book, access, sheets, run, t } = page;
  const { setIsbn: says } = t;
  const explainOwn = () =>
    page.ask({
      title: says.ownIsbnEach(book.title),
      intro: says.ownIsbnBody(book.title),
      cancelLabel: says.ok,
      options: access.perms.inventory
        ? [
            {
              label: says.goInventory,
              onPress: () => router.push({ pathname: '/scan', params: { mode: 'inventory' } }),
            },
          ]
        : [],
    });
  page.ask({
    title: t.setSplitEntry,
    intro: says.isbnAskIntro(book.isbn ?? ''),
    options: [
      {
        label: says.isbnIsSet,
        sub: says.isbnIsSetSub,
        onPress: () => (namesSet ? run(askHowToSplit) : sheets.open('setIsbn')),
      },
      {
        label: says.isbnIsOne,
        sub: says.isbnIsOneSub,
        onPress: () => (namesSet ? sheets.open('isbnToVolume') : explainOwn()),
      },
      {
        label: says.isbnUnsure,
        onPress: () =>
          router.push({
            pathname: '/scan-box',
            params: { id, name: namesSet ? 'set' : 'one' },
          }),
      },
    ],
  });
}

/**
 * Asks whether the book is a whole set, and how to find out its volumes. If the book is identified
 * and has an ISBN, the first question is what its title names: the set, or one book in it.
 */
export function askToSplit(page: BookPage): void {
  const { book, unidentified, isbnSingle, scannedSingle, sheets, run, t } = page;
  if (unidentified || (!isbnSingle && !scannedSingle)) return askHowToSplit(page);
  const { askIntro, nameIsSet, nameIsSetSub, nameIsOne, nameIsOneSub } = t.setIsbn;
  page.ask({
    title: t.setSplitEntry,
    intro: askIntro(book.title),
    options: [
      {
        label: nameIsSet,
        sub: nameIsSetSub,
        onPress: () => (scannedSingle ? run(askHowToSplit) : run(askWhoseIsbn, true)),
      },
      {
        label: nameIsOne,
        sub: nameIsOneSub,
        onPress: () => (scannedSingle ? sheets.open('setIsbn') : run(askWhoseIsbn, false)),
      },
    ],
  });
}

/** The user says that the scan has found another book than the one in hand. How do they differ? */
export function askWhichBook(page: BookPage): void {
  const { id, book, params, isbnSet, isbnSingle, readsPhotos, sheets, t } = page;
  const { setIsbn: says, byHand } = t;
  const scanned = params.scanned ?? '';
  const findOther = () => {
    noteShelfDeclined(id);
    router.push({
      pathname: '/scan',
      params: { mode: 'read', notThis: id, isbn: scanned, shoot: 'cover' },
    });
  };
  const isOwn = scanned === book.isbn;
  const oneBook = {
    label: says.notThisOne,
    sub: says.notThisOneSub,
    onPress: () => sheets.open('isbnToVolume'),
  };
  const wholeSet = {
    label: says.notThisWhole,
    sub: says.notThisWholeSub,
    onPress: () => sheets.open('setIsbn'),
  };
  const otherSub = readsPhotos ? says.notThisOtherSub : byHand.notThisType;
  const other = { label: says.notThisOther, sub: otherSub, onPress: findOther };
  const mistyped = {
    label: t.scan.notThisMistyped,
    onPress: () => sheets.open('report', 'propose'),
  };
  const likely = looksLikeSetTitle(book.title) ? [oneBook, wholeSet] : [wholeSet, oneBook];
  const ways = [
    ...(page.canReport && isNamedAtHome(book) ? [mistyped] : []),
    ...(isOwn && isbnSet ? [oneBook] : []),
    ...(isOwn && isbnSingle ? likely : []),
  ];
  if (ways.length === 0) return findOther();
  page.ask({ title: says.notThisTitle(book.title), options: [...ways, other] });
}
