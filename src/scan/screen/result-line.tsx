/*
 * Tells in one line what the last scan gave, or shows a spinner while the first answer is awaited.
 * The text comes from the visit's last result, with the title from the stored book once that has
 * loaded. While stocking, the line also carries counts and a link for a wrong book; correct then
 * takes the result back and hands the book to startNotThis.
 */
import { ActivityIndicator, Pressable, View } from 'react-native';

import { isUnidentified } from '@/lib/book-title';
import { IconCheck } from '@/ui/icons';
import { getBook } from '@/store/books';
import { useLocalLoad } from '@/store/use-local-load';
import { shownTitle } from '@/strings/shown-title';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors, WHITE } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { keepSighting } from '../barcode/handle-barcode';
import { startNotThis } from '../correct/not-this';
import { placeNow } from '../places/file-book';
import { countNameless } from '../visit/queue';
import { type LastResult, resultText, type VisitState } from '../visit/state';
import { type Visit } from '../visit/visit';

interface ResultLineProps {
  visit: Visit;
  state: Pick<VisitState, 'mode' | 'last' | 'scanned' | 'shots' | 'pending'>;
}

/** What the last scan has come to, and how the batch stands. */
export function ResultLine({ visit, state }: ResultLineProps) {
  const { mode, last, scanned, shots, pending } = state;
  const unknown = countNameless(shots);
  const { scan: t } = useStrings();
  const c = useColors();
  const s = useStyles();
  // The book may get its name only after this line has appeared.
  const { data: book } = useLocalLoad(
    async () => (last?.bookId ? getBook(visit.idNow(last.bookId)) : null),
    last?.bookId,
  );
  // Stands after the hooks, which React needs to run in the same order on every render.
  if (!last && pending === 0) return null;
  const isStock = mode === 'inventory';
  // Parts that do not apply are false and get filtered out. The rest are joined with nothing
  // between them, so each count has to bring its own separator. Outside inventory there are just
  // the result and the number of unknown books.
  const text = [
    last ? resultText(book ? { ...last, title: shownTitle(book) } : last) : t.querying,
    isStock && scanned > 0 && t.scannedCount(scanned),
    isStock && last && pending > 0 && t.stillQuerying(pending),
    unknown > 0 && t.unknownCount(unknown),
  ]
    .filter(Boolean)
    .join('');
  // The link needs an ISBN and a loaded book that is already identified, because without a known
  // title there is nothing to call wrong.
  return (
    <View style={s.line}>
      {last ? (
        <View>
          <IconCheck size={15} strokeWidth={2.8} color={c.scanLine} />
        </View>
      ) : (
        <ActivityIndicator size="small" color={WHITE} />
      )}
      <Text accessibilityLiveRegion="polite" numberOfLines={2} style={s.text}>
        {text}
      </Text>
      {isStock && last?.isbn && book && !isUnidentified(book) && (
        <Pressable accessibilityRole="button" hitSlop={10} onPress={() => correct(visit, last)}>
          <Text style={s.link}>{t.notThis}</Text>
        </Pressable>
      )}
    </View>
  );
}

/**
 * Undoes the last result on the page before the correction starts. A result that does not say
 * whether its book was new is treated as not new.
 */
function correct(visit: Visit, { bookId, isbn, wasNew = false }: LastResult): void {
  if (!bookId || !isbn) return;
  // The wrong book no longer counts as scanned, and the count stays at 0 or above. Clearing last
  // also removes the link, so it cannot be tapped twice for one result.
  visit.put({ last: null, scanned: Math.max(0, visit.get().scanned - 1) });
  // The book may still lie under the camera, which is no new scan.
  keepSighting(visit);
  // The mode is fixed, as the link shows while stocking and nowhere else.
  const notThis = { bookId, isbn, mode: 'inventory' as const, draftId: null };
  void startNotThis(visit, notThis, { taken: { bookId, wasNew }, place: placeNow(visit) });
}

const useStyles = themedStyles((c) => ({
  line: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    minHeight: 24,
  },
  text: { flexShrink: 1, fontFamily: Font.medium, fontSize: 13, lineHeight: 19, color: WHITE },
  link: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 19, color: c.scanLine },
}));
