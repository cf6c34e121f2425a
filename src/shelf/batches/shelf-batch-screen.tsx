/*
 * Draws the page for one batch of books that a child put on the shelf. The id from the route goes
 * to loadShelfBatch, whose rows feed both the header's count and the list. While the batch is
 * undefined the page may still be loading, and null gives the text for a missing batch. Taking a
 * book off goes through one action that changes the store, starts a sync and loads the rows again,
 * so the list itself is never edited in place.
 */
import { useLocalSearchParams } from 'expo-router';
import { Pressable, ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useMyAccess } from '@/api/access';
import { isUnidentified } from '@/lib/book-title';
import { useAction } from '@/lib/use-action';
import { useLoad } from '@/lib/use-load';
import { takeOffWhatCame } from '@/store/shelf-undo';
import { type UiStrings } from '@/strings';
import { sync } from '@/sync';
import { openRoute } from '@/ui/open-route';
import { BackButton } from '@/ui/back-button';
import { CoverThumb } from '@/ui/cover-thumb';
import { leavePage } from '@/ui/leave-page';
import { PageLoading } from '@/ui/page-loading';
import { Text } from '@/ui/text';
import { Column, Font, Radius, themedStyles, useCapsuleInset } from '@/ui/theme';
import { useToast } from '@/ui/toast';
import { usePageAction } from '@/ui/use-page-action';
import { useReloadOnReturn } from '@/ui/use-reload-on-return';
import { useStrings } from '@/ui/use-strings';

import { type BatchRow, loadShelfBatch, type OpenBatch } from './batch-rows';

const titleOf = ({ book }: BatchRow, { shelfBatch }: UiStrings) =>
  isUnidentified(book) ? shelfBatch.unidentified : book.title;

/** What a child put on the shelf, for the parents to look over. */
export function ShelfBatchScreen() {
  // The notice about a new batch leads here with the batch's id in its route.
  const { id } = useLocalSearchParams<{ id: string }>();
  const t = useStrings();
  const s = useStyles();
  const toast = useToast();
  const { top } = useSafeAreaInsets();
  const capsuleInset = useCapsuleInset();
  // Without this permission the rows are still listed, but none gets a button for taking the book
  // off.
  const mayTidy = useMyAccess().perms.inventory;
  const { data: batch, loading, reload } = useLoad(() => loadShelfBatch(id), id);
  // A row opens the book's own page, where its place on the shelf may change, so the rows are
  // loaded again on the way back.
  useReloadOnReturn(reload);
  usePageAction({ key: 'shelf-batch', label: t.common.back, icon: 'back', onPress: leavePage });

  // If taking the book off fails, the steps after it don't run, so no toast claims a success. The
  // second function names the row's book by its id.
  const remove = useAction(
    async (live, row: BatchRow) => {
      // The whole batch's ids go along, not just this book's. They are the stored batch's list,
      // which can't be rebuilt from the one row.
      await takeOffWhatCame(row.book.id, batch?.bookIds ?? []);
      toast.show(t.shelfBatch.removed(titleOf(row, t)));
      // Not awaited, so the toast and the reload don't wait for the network.
      void sync();
      // The page may have been left while the book was being taken off, and then there is nothing
      // to reload.
      if (live()) reload();
    },
    ({ book }) => book.id,
  );

  // Undefined and null both become an empty list here, so the text below has to look at the batch
  // itself to tell a missing batch from an empty one.
  const rows = batch?.rows ?? [];
  // The loading sign needs both conditions: during a reload with a batch already there, the rows
  // stay on screen. A row that has left the shelf gets null for onRemove, since there is nothing
  // more to take off.
  return (
    <View style={[s.page, { paddingTop: top + 10 }]}>
      <Head batch={batch} />
      {batch === undefined && loading ? (
        <PageLoading />
      ) : (
        <ScrollView contentContainerStyle={[s.content, { paddingBottom: capsuleInset }]}>
          {rows.length > 0 ? (
            <>
              <View style={s.card}>
                {rows.map((row, at) => (
                  <BookRow
                    key={row.book.id}
                    row={row}
                    line={at > 0}
                    onRemove={mayTidy && row.onShelf ? () => remove.run(row) : null}
                  />
                ))}
              </View>
              <Text style={s.note}>{t.shelfBatch.footer}</Text>
            </>
          ) : (
            <Text style={s.note}>{batch === null ? t.shelfBatch.missing : t.shelfBatch.empty}</Text>
          )}
        </ScrollView>
      )}
    </View>
  );
}

/**
 * Stands above the list in every state, so the way back is there during loading too. Without a
 * batch it shows the plain title and no date line.
 */
function Head({ batch }: { batch: OpenBatch | null | undefined }) {
  const t = useStrings();
  const s = useStyles();
  const { title, titlePlain, sub } = t.shelfBatch;
  // Counts only what is still on the shelf: of five rows with two gone, the line under the title
  // says three.
  const here = batch?.rows.filter(({ onShelf }) => onShelf).length ?? 0;
  return (
    <View style={s.head}>
      <BackButton onPress={leavePage} />
      <View style={s.texts}>
        <Text accessibilityRole="header" numberOfLines={1} style={s.title}>
          {batch ? title(batch.childName ?? t.capsule.famSomeone) : titlePlain}
        </Text>
        {!!batch?.createdAt && (
          <Text style={s.meta}>{sub(t.shortDate(batch.createdAt), here)}</Text>
        )}
      </View>
    </View>
  );
}

/**
 * The order of the checks matters: a book that has left the shelf is reported as gone even if it
 * was borrowed.
 */
function metaOf({ book, onShelf, lender }: BatchRow, t: UiStrings): string {
  if (!onShelf) return t.shelfBatch.gone;
  // Null means that the book isn't borrowed, while an empty string is a lender without a name, so
  // a plain truth test would mix them up. The single space keeps the line's height when there is
  // no author.
  if (lender === null) return book.author || ' ';
  return t.shelfBatch.borrowedFrom(lender || t.capsule.childShelfLenderUnnamed);
}

interface BookRowProps {
  row: BatchRow;
  /**
   * Draws a line along the row's top edge. The first row goes without, so lines stand only between
   * rows.
   */
  line: boolean;
  /**
   * Null leaves the button out altogether.
   */
  onRemove: (() => void) | null;
}

/**
 * The button for taking off stands beside the area that opens the book, not inside it, so pressing
 * one doesn't set off the other.
 */
function BookRow({ row, line, onRemove }: BookRowProps) {
  const t = useStrings();
  const s = useStyles();
  const { book, onShelf } = row;
  const title = titleOf(row, t);
  return (
    <View style={[s.row, line && s.line, !onShelf && s.gone]}>
      <Pressable
        accessibilityRole="button"
        onPress={() => openRoute(`/book/${book.id}`)}
        style={s.main}
      >
        <CoverThumb
          uri={book.cover_url}
          title={title}
          width={40}
          radius={5}
          pending={isUnidentified(book)}
        />
        <View style={s.texts}>
          <Text numberOfLines={2} style={s.name}>
            {title}
          </Text>
          <Text numberOfLines={1} style={s.meta}>
            {metaOf(row, t)}
          </Text>
        </View>
      </Pressable>
      {onRemove && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`${t.shelfBatch.notOurs}, ${title}`}
          hitSlop={10}
          onPress={onRemove}
        >
          <Text style={s.notOurs}>{t.shelfBatch.notOurs}</Text>
        </Pressable>
      )}
    </View>
  );
}

/**
 * The texts style takes up the free width both in the head and in a row, so that long titles are
 * cut or wrapped instead of pushing the button out. The gone style fades the whole row, cover
 * included.
 */
const useStyles = themedStyles((c, shadows) => ({
  page: { flex: 1, backgroundColor: c.ground },
  head: { ...Column, flexDirection: 'row', alignItems: 'center', gap: 12, paddingBottom: 10 },
  texts: { flex: 1, gap: 2 },
  title: { fontFamily: Font.bold, fontSize: 20, lineHeight: 27, color: c.ink },
  meta: { fontFamily: Font.regular, fontSize: 13, lineHeight: 18, color: c.ink3 },
  content: { ...Column, paddingTop: 6 },
  card: { borderRadius: Radius.card, backgroundColor: c.surface, ...shadows.card },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingRight: 16 },
  line: { borderTopWidth: 1, borderTopColor: c.line },
  gone: { opacity: 0.45 },
  main: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingVertical: 11,
    paddingLeft: 16,
  },
  name: { fontFamily: Font.medium, fontSize: 15, lineHeight: 20, color: c.ink },
  notOurs: { fontFamily: Font.semibold, fontSize: 13, color: c.accentText },
  note: {
    marginTop: 14,
    fontFamily: Font.regular,
    fontSize: 13,
    lineHeight: 20,
    color: c.ink3,
  },
}));
