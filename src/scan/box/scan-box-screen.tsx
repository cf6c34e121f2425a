/*
 * Finds out what the number on a set's box means for one book. A code from the camera goes through
 * `scannedBox`, a choice from the sheet for users without a box through `toldBox`, and `answer`
 * acts on the result of both. It opens one of two sheets, or replaces this page with the book's,
 * which gets its question through the route. While a sheet or the options are open, `blocked`
 * stops both the camera and the reader.
 */
import { type Href, router, useIsFocused, useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { Pressable, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useMyAccess } from '@/api/access';
import { type SetChange } from '@/api/catalogue-sets';
import { notify } from '@/capsule';
import { SetIsbnSheet } from '@/book/isbn/set-isbn-sheet';
import { removeBoxRegroup } from '@/jobs/box-regroups';
import { useLoad } from '@/lib/use-load';
import { feelSelection } from '@/platform/haptics';
import { StatusBar } from '@/platform/status-bar';
import { getBook } from '@/store/books';
import { findBooksByScannedIsbn } from '@/store/scanned-books';
import { syncFresh } from '@/sync';
import { useBookId } from '@/sync/use-book-id';
import { cameraTrouble, useCamera } from '@/ui/camera';
import { CoverThumb } from '@/ui/cover-thumb';
import { leavePage } from '@/ui/leave-page';
import { useOptionSheet } from '@/ui/option-sheet';
import { Text } from '@/ui/text';
import { blackA, Font, Radius, themedStyles, WHITE, whiteA } from '@/ui/theme';
import { useColumn } from '@/ui/use-column';
import { useLowWindow } from '@/ui/use-low-window';
import { useStrings } from '@/ui/use-strings';

import { CameraFrame } from '../camera/camera-frame';
import { Corners } from '../camera/corner';
import { READABLE } from '../camera/page-title';
import { pageInsets } from '../camera/sizes';
import { useCodeReader } from '../camera/use-code-reader';
import { isBookishCode } from '../codes/codes';
import { type BoxAnswer, type Named, scannedBox, toldBox } from './box-answer';
import { type OwnIsbn, OwnIsbnSheet } from './own-isbn-sheet';

const PAUSE_MS = 1200;
/** The height of the question at the page's foot. */
const FOOT = 54;
/** Where the frame begins in a low window. */
const BELOW_TITLE = 194;

/**
 * Replaces the scanner instead of stacking on it, so going back from the book doesn't lead here
 * again. The entries of `ask` become route params beside the id, such as `setIsbn: 'split'`.
 */
const openBook = (id: string, ask: Record<string, string> = {}) =>
  router.replace({ pathname: '/book/[id]', params: { id, ...ask } });

/** Does a book's number belong to its whole set? The code on the set's box tells. */
export function ScanBoxScreen() {
  const params = useLocalSearchParams<{ id?: string; name?: string }>();
  // Anything but 'set', even a missing name, counts as 'one'.
  const named: Named = params.name === 'set' ? 'set' : 'one';
  const bookId = useBookId(params.id ?? '');
  // Null until the book is loaded. The reader, the line under the title and the set's sheet all
  // wait for it.
  const { data: book = null } = useLoad(() => getBook(bookId), bookId);
  const { setIsbn: t, scan } = useStrings();
  const s = useStyles();
  const window = useWindowDimensions();
  const insets = pageInsets(useSafeAreaInsets());
  const { beside } = useColumn();
  const isLow = useLowWindow();
  // A low window gets what is left between the title and the question at the foot: with a height
  // of 400 and a bottom inset of 20, that is 400 - 194 - 54 - 20 = 132. Otherwise the height is
  // fixed and only the top moves, to 256 in a window 800 high.
  const frame = isLow
    ? { top: BELOW_TITLE, height: window.height - BELOW_TITLE - FOOT - insets.bottom }
    : { top: window.height * 0.32, height: 190 };
  const camera = useCamera();
  const { perms } = useMyAccess();
  const isFocused = useIsFocused();
  const [isBoxSet, setIsBoxSet] = useState(false);
  const [own, setOwn] = useState<OwnIsbn | null>(null);
  const options = useOptionSheet();
  // Compares `own` with null and not by its number, because the sheet is also open when that
  // number is empty.
  const blocked = isBoxSet || own !== null || options.visible;

  // Acts on what was scanned or told. If the book was named as one of the set and has the box's
  // number, the kind is 'boxSet' and the set's sheet opens. If it was named as the set and the
  // numbers differ, its page opens with `setIsbn: 'volume'`.
  const answer = async (told: BoxAnswer) => {
    if (told.kind === 'boxSet') setIsBoxSet(true);
    else if (told.kind === 'own') {
      // The lookup only adds a title to the sheet, so a failure counts as no match and the number
      // is shown all the same. Without a box there is no number to look up.
      const known = told.isbn ? await findBooksByScannedIsbn(told.isbn).catch(() => []) : [];
      setOwn({ isbn: told.isbn, title: known[0]?.title ?? null });
    } else if (book) openBook(book.id, { setIsbn: told.setIsbn });
  };
  // Serves both the link at the foot and a code that isn't a book's, each with its own title.
  // "Same" gives 'boxSet' for one book and 'split' for a set; "each" gives 'own' with an empty
  // number, or 'volume'.
  const askWithoutBox = (title: string) =>
    options.show({
      title,
      cancelLabel: t.keepScanning,
      options: [
        { label: t.noBoxSame, onPress: () => void answer(toldBox(named, true)) },
        { label: t.noBoxEach, onPress: () => void answer(toldBox(named, false)) },
      ],
    });
  // Isn't free before the book is loaded, since the code is compared with the book's number.
  const readCode = useCodeReader({
    isFree: book !== null && !blocked,
    isWanted: isBookishCode,
    onBook: async (code) => {
      // Comes before the lookup in `answer`, so the user needn't wait to feel that the code was
      // read.
      feelSelection();
      if (book) await answer(scannedBox(named, book, code));
    },
    onOther: () => askWithoutBox(t.notIsbnBoxTitle),
    pauseMs: PAUSE_MS,
  });

  // Only a change that was applied and names its set leads to the set's page. Any other result
  // leaves the scanner with the notice for a pending change, which links to the book.
  const finish = async ({ status, set_id: setId }: SetChange, setTitle: string) => {
    // Isn't waited for, and its failure is ignored, so it can't hold up the way out.
    void removeBoxRegroup(bookId).catch(() => undefined);
    if (status === 'applied' && setId) {
      // The set's page opens once the sync has ended, even if it failed. Until then `isBoxSet`
      // stays true, which keeps the sheet open and the camera off.
      await syncFresh().catch(() => undefined);
      setIsBoxSet(false);
      openBook(setId);
      notify(t.doneApplied(setTitle), { tone: 'success', route: `/book/${setId}` });
      return;
    }
    setIsBoxSet(false);
    leavePage();
    notify(t.donePending(book?.title ?? ''), { route: `/book/${bookId}` });
  };
  const shootBox = () => {
    setIsBoxSet(false);
    openBook(bookId, { shootBox: '1' });
  };
  // Is passed to the sheet only with the inventory permission, and the sheet offers it only if
  // there is a number from a box.
  const stock = () => {
    setOwn(null);
    router.replace('/scan?mode=inventory' as Href);
  };
  const sub = book && (named === 'set' ? t.scanSubSet : t.scanSub(book.title));
  // 'unknown' doesn't count as denied, so the page doesn't complain before the state of the
  // permission is known.
  const isDenied = camera.access !== 'granted' && camera.access !== 'unknown';
  const trouble = cameraTrouble(camera, scan);
  // Once access is blocked, the button leads to the settings instead of asking. It is left out if
  // there is no such function or if `trouble` has a text of its own.
  const ask = camera.access === 'blocked' ? camera.openSettings : camera.ask;
  return (
    <View style={s.page}>
      <StatusBar style="light" />
      <CameraFrame
        access={camera}
        active={isFocused && !blocked}
        onCode={readCode}
        controls={FOOT}
        onLeave={leavePage}
        title={t.scanTitle}
        sub={sub ?? ''}
      />
      <View style={[s.frame, frame, { left: beside + 45, right: beside + 45 }]}>
        <Corners radius={10} />
      </View>
      {isDenied && (
        <View style={[s.denied, { top: frame.top + 30 }]}>
          <Text style={s.deniedText}>{trouble ?? t.camDenied}</Text>
          {ask && !trouble && (
            <Pressable accessibilityRole="button" onPress={ask} style={s.grant}>
              <Text style={s.grantText}>{t.camGrant}</Text>
            </Pressable>
          )}
        </View>
      )}
      {book && named === 'one' && !isLow && (
        <View style={[s.chip, { top: window.height * 0.58 }]}>
          <CoverThumb uri={book.cover_url} title={book.title} width={30} radius={4} />
          <View style={s.chipTexts}>
            <Text style={s.chipLabel}>{t.scanChip}</Text>
            <Text numberOfLines={1} style={s.chipTitle}>
              {book.title}
            </Text>
          </View>
        </View>
      )}
      <Pressable
        accessibilityRole="button"
        hitSlop={14}
        onPress={() => askWithoutBox(t.noBoxTitle)}
        style={[s.noBox, { bottom: insets.bottom + 14 }]}
      >
        <Text style={s.noBoxText}>{t.noBox}</Text>
      </Pressable>
      {options.element}
      {book && (
        <SetIsbnSheet
          visible={isBoxSet}
          book={book}
          onClose={() => setIsBoxSet(false)}
          onDone={finish}
          onShootBox={shootBox}
        />
      )}
      <OwnIsbnSheet
        answer={own}
        bookTitle={book?.title ?? ''}
        onDone={() => {
          // Unlike `onKeepScanning`, which only closes the sheet and so lets the camera run again,
          // this also leaves the page.
          setOwn(null);
          leavePage();
        }}
        onKeepScanning={() => setOwn(null)}
        onStock={perms.inventory ? stock : undefined}
      />
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  page: { flex: 1, backgroundColor: c.immersive },
  frame: { position: 'absolute', pointerEvents: 'none' },
  denied: { position: 'absolute', left: 60, right: 60, alignItems: 'center', gap: 16 },
  deniedText: {
    fontFamily: Font.medium,
    fontSize: 15,
    lineHeight: 22,
    color: WHITE,
    textAlign: 'center',
  },
  grant: {
    minHeight: 44,
    justifyContent: 'center',
    paddingHorizontal: 24,
    borderRadius: Radius.pill,
    backgroundColor: c.accent,
  },
  grantText: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.onAccent },
  chip: {
    position: 'absolute',
    alignSelf: 'center',
    maxWidth: '80%',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    padding: 8,
    paddingRight: 16,
    borderRadius: 14,
    backgroundColor: blackA(0.5),
  },
  chipTexts: { flexShrink: 1 },
  chipLabel: { fontFamily: Font.regular, fontSize: 11, lineHeight: 15, color: whiteA(0.75) },
  chipTitle: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 19, color: WHITE },
  noBox: { position: 'absolute', alignSelf: 'center' },
  noBoxText: {
    fontFamily: Font.semibold,
    fontSize: 15,
    lineHeight: 21,
    color: WHITE,
    ...READABLE,
  },
}));
