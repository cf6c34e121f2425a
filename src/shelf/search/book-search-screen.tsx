/*
 * Puts one search field above two lists: what the family has, then what the web search brings for
 * the trimmed text. The route parameters set the mode: `q` fills the field at the start, and
 * `scanIsbn` turns on naming, in which a pick becomes the draft of a sheet. Confirming that sheet
 * names the barcode and clears the draft. The way to the book's page opens only when the sheet
 * reports that it has closed.
 */
import { router, useLocalSearchParams } from 'expo-router';
import { useRef, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { getCurrentChild } from '@/api/current-child';
import { nameScannedBook } from '@/jobs/name-scanned-book';
import { namingPhoto } from '@/jobs/naming-photos';
import { useAction } from '@/lib/use-action';
import { useLoad } from '@/lib/use-load';
import { listPartialSets } from '@/store/sets';
import { listShelfBooks } from '@/store/shelf-books';
import { useLocalLoad } from '@/store/use-local-load';
import { useServiceOffers } from '@/sync/service-offers';
import { BackButton } from '@/ui/back-button';
import { CoverThumb } from '@/ui/cover-thumb';
import { leavePage } from '@/ui/leave-page';
import { SearchBox } from '@/ui/search-box';
import { Text } from '@/ui/text';
import { Column, Font, themedStyles, useCapsuleInset } from '@/ui/theme';
import { UnseenHeading } from '@/ui/unseen-heading';
import { useBackToTop } from '@/ui/use-back-to-top';
import { usePageAction } from '@/ui/use-page-action';
import { useStrings } from '@/ui/use-strings';

import { type NamingPick } from './found-cards';
import { NameScannedSheet } from './name-scanned-sheet';
import { OwnMatches } from './own-matches';
import { Link, WebBookResults } from './web-book-results';

/**
 * Expo Router gives a missing parameter as undefined and a repeated one as an array. Both become
 * an empty string here.
 */
const textOf = (param: unknown): string => (typeof param === 'string' ? param : '');

/**
 * Searches for a book at home and everywhere else. If nobody knows which book a scanned barcode
 * belongs to, the user also picks that book here.
 */
export function BookSearchScreen() {
  const params = useLocalSearchParams();
  // An absent and an empty parameter both end as null, so one check tells whether there is a
  // barcode to name.
  const scanIsbn = textOf(params.scanIsbn) || null;
  const t = useStrings();
  const s = useStyles();
  const { top } = useSafeAreaInsets();
  const capsuleInset = useCapsuleInset();
  // The parameter only seeds the state. A later change of `q` doesn't overwrite what the user has
  // typed.
  const [text, setText] = useState(textOf(params.q));
  const query = text.trim();
  const scroll = useRef<ScrollView>(null);
  useBackToTop(query, () => scroll.current?.scrollTo({ y: 0, animated: false }));

  const { readsPhotos } = useServiceOffers(scanIsbn ? { isbn: scanIsbn } : null);
  // Both lists are empty until they have loaded, so the own matches can be missing for a moment
  // although the family has the book.
  const { data: books = [] } = useLocalLoad(listShelfBooks);
  const { data: partialSets = [] } = useLocalLoad(listPartialSets);
  const { data: child = null } = useLoad(getCurrentChild);
  const { data: photo = null } = useLoad(async () => (scanIsbn ? namingPhoto(scanIsbn) : null));
  const naming = useNaming(scanIsbn, photo);
  usePageAction({ key: 'book-search', label: t.common.back, icon: 'back', onPress: leavePage });

  // Decides whether the link to the camera follows the results. With a barcode to name, it needs a
  // service that reads photos and no photo loaded so far. Without one, the user must have come
  // from the scanner.
  const scans = scanIsbn ? readsPhotos && !photo : params.from === 'scan';
  const scan = scanIsbn
    ? { mode: 'read', shoot: 'cover', isbn: scanIsbn }
    : { mode: 'read', hint: 'barcode' };
  return (
    <View style={[s.page, { paddingTop: top + 10 }]}>
      <UnseenHeading text={t.webSearch.placeholder} />
      <View style={s.head}>
        <BackButton onPress={leavePage} />
        <View style={s.box}>
          <SearchBox
            hint={t.webSearch.placeholder}
            autoFocus={!textOf(params.q)}
            value={text}
            onChangeText={setText}
          />
        </View>
      </View>
      <ScrollView
        ref={scroll}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={[s.content, { paddingBottom: capsuleInset }]}
      >
        {scanIsbn && (
          <View style={s.scanned}>
            {photo?.uri && <CoverThumb uri={photo.uri} title="" width={36} radius={5} />}
            <Text style={s.scannedText}>{t.webSearch.scanFor(scanIsbn)}</Text>
          </View>
        )}
        {query === '' ? (
          <Text style={s.intro}>{t.webSearch.intro}</Text>
        ) : (
          <>
            <OwnMatches books={books} partialSets={partialSets} query={query} />
            <WebBookResults
              query={query}
              child={child}
              excludeIds={new Set(books.map(({ id }) => id))}
              scanIsbn={scanIsbn}
              onPickForScan={naming.pick}
              wantsTitle
            />
            {scans && (
              <Link
                label={scanIsbn ? t.webSearch.noneShoot : t.webSearch.noneScan}
                onPress={() => router.replace({ pathname: '/scan', params: scan })}
              />
            )}
          </>
        )}
      </ScrollView>
      {naming.sheet}
    </View>
  );
}

/** Gives the scanned barcode the book that the user picks, and goes to its page. */
function useNaming(scanIsbn: string | null, photo: Awaited<ReturnType<typeof namingPhoto>>) {
  const [draft, setDraft] = useState<NamingPick | null>(null);
  // Carries the new book's id from the finished save to the moment when the sheet has closed. It
  // stays null if the user merely cancels.
  const [namedId, setNamedId] = useState<string | null>(null);
  const name = useAction(async (live, title: string, author: string | null, changed: boolean) => {
    if (!scanIsbn || !draft) return;
    // Once the user has changed title or author, the picked book's id, publisher and source may no
    // longer fit, so they are left out. A typed title with no `from` is sent the same way, as
    // undefined.
    const from = changed ? undefined : (draft.from ?? undefined);
    const { localId } = await nameScannedBook({ scanIsbn, title, author, from, photo });
    // The barcode has its name by now. Stopping here skips only the state changes, and with them
    // the move to the book's page.
    if (!live()) return;
    // Clearing the draft makes the sheet close, and `showBook` then needs the id. Without it the
    // user would stay on the search page.
    setNamedId(localId);
    setDraft(null);
  });
  // Runs after each closing of the sheet, also after a cancel, when there is no id and nothing
  // happens. The id is cleared first so that a later closing can't navigate again. `replace` takes
  // the search page out of the history, so going back from the book doesn't lead to it.
  const showBook = () => {
    if (!namedId) return;
    setNamedId(null);
    router.replace({ pathname: '/book/[id]', params: { id: namedId, askLeave: '1' } });
  };
  // The sheet stays mounted while its draft is null, as long as there is a barcode. Unmounting it
  // together with the draft would lose the `onClosed` call that leads to the book.
  return {
    pick: setDraft,
    sheet: scanIsbn && (
      <NameScannedSheet
        draft={draft}
        scanIsbn={scanIsbn}
        photoUri={photo?.uri ?? null}
        busy={name.busy}
        onClose={() => setDraft(null)}
        onConfirm={name.run}
        onClosed={showBook}
      />
    ),
  };
}

const useStyles = themedStyles((c) => ({
  page: { flex: 1, backgroundColor: c.ground },
  head: { ...Column, flexDirection: 'row', alignItems: 'center', gap: 10 },
  box: { flex: 1 },
  content: { ...Column, gap: 14, paddingTop: 16 },
  scanned: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  scannedText: {
    flex: 1,
    fontFamily: Font.medium,
    fontSize: 14,
    lineHeight: 20,
    fontVariant: ['tabular-nums'],
    color: c.ink2,
  },
  intro: { fontFamily: Font.regular, fontSize: 14, color: c.ink3 },
}));
