/*
 * Puts the log tab together: title, readings, page action and the sheets for adding and editing.
 * `LogTab` loads the log and picks one of three pages: a waiting state, a card for a family
 * without children, or the readings. It also keeps which adding sheet is open, because both the
 * page action and the list's header open one. `Readings` hands the loaded rows to the list and the
 * sheets, and passes what they save or delete on to `useLogChanges`.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { type AccessRecord, isGrownUp, useMyAccess } from '@/api/access';
import { yesterday } from '@/lib/day';
import { scopeEpoch } from '@/lib/scope';
import { useSignal } from '@/lib/signal';
import { useHandler } from '@/lib/use-handler';
import { type ListedLog } from '@/store/reading-logs';
import { useAwaitingFirstSync, useNoChild } from '@/sync/first-sync';
import { STOCK_FIRST_BELOW, useShelfCount } from '@/sync/shelf-count';
import { CapsuleGuideArrow } from '@/ui/capsule-guide-arrow';
import { Card } from '@/ui/card';
import { EmptyStateArt } from '@/ui/empty-state-art';
import { boldSizeToFit } from '@/ui/fit-text';
import { FirstSyncWait } from '@/ui/first-sync-wait';
import { FocusFadeIn } from '@/ui/focus-fade-in';
import { useHeaderRoom } from '@/ui/header-room';
import { openRoute } from '@/ui/open-route';
import { PageState } from '@/ui/page-state';
import { Text } from '@/ui/text';
import { Column, Font, Space, themedStyles } from '@/ui/theme';
import { useColumn } from '@/ui/use-column';
import { usePageAction } from '@/ui/use-page-action';
import { useStrings } from '@/ui/use-strings';

import { recentReaderNames } from '../edit/edit-rules';
import { EditLogSheet } from '../edit/edit-sheet';
import { BackfillSheet } from '../pick-book/backfill-sheet';
import { type BookChoice } from '../pick-book/book-choices';
import { ManualLogSheet } from '../pick-book/manual-log-sheet';
import { LogHeader } from './header/log-header';
import { type LogData } from './load-log';
import { LogList } from './log-list';
import { logAction, logsByHand } from './page-action';
import { ReadBeforeCard } from './read-before-card';
import { useLog } from './use-log';
import { useLogChanges } from './use-log-changes';

const openBook = (bookId: string) => openRoute(`/book/${bookId}`);

/** The log tab. It starts over when the scope changes, say to another family. */
export const ReadScreen = () => <LogTab key={useSignal(scopeEpoch)} />;

/**
 * `ReadScreen` uses the scope's epoch as the key, so a new epoch mounts this component afresh, and
 * an open sheet or a log being edited goes with the old scope.
 */
function LogTab() {
  const t = useStrings();
  const s = useStyles();
  const { top } = useSafeAreaInsets();
  const access = useMyAccess();
  const log = useLog();
  const { data } = log.load;
  const awaitsSync = useAwaitingFirstSync();
  const { noChild } = useNoChild();
  const stocksFirst = useStocksFirst(access, awaitsSync);
  const [sheet, setSheet] = useState<'backfill' | 'manual' | null>(null);
  // Stands above the early returns, as hooks must run in each render, so the action is set on the
  // waiting page too.
  usePageAction({
    key: 'read',
    ...logAction({ t, access, noChild, stocksFirst, logByHand: () => setSheet('manual') }),
  });

  // False while `data` is missing: a log that has not loaded is not an empty one.
  const isEmpty = data?.children.length === 0;
  // When the first sync has brought a child, it takes another moment to load it here. Until then, the
  // log counts as not loaded.
  const awaitsChild = awaitsSync || access.hasChild;
  // An empty log waits here as long as a child may still turn up. While access is pending it goes
  // on to the card below instead, which has a hint for that case. The load is passed on without
  // its data, so that `PageState` gets an empty log as one that has not loaded.
  if (!data || (isEmpty && !access.pending && awaitsChild)) {
    return (
      <View style={[s.page, { paddingTop: top }]}>
        <FirstSyncWait unless={!data}>
          <PageState of={{ ...log.load, data: undefined }} embedded />
        </FirstSyncWait>
      </View>
    );
  }
  // Sets both the wording of the hint and the arrow, so the two invite to add a child only if a
  // manager is looking and the first sync is over.
  const addsChild = noChild && access.isManager && !awaitsSync;
  const none = stocksFirst ? t.logsPage.emptyStock : t.logsPage.empty;
  const page = { paddingTop: top + 8 };
  if (isEmpty) {
    return (
      <FocusFadeIn fadeKey="no child">
        <View style={[s.page, s.sides, page]}>
          <Title data={data} isGuest={access.isGuest} />
          <NoChildCard isPending={access.pending} addsChild={addsChild} />
        </View>
        <CapsuleGuideArrow visible={addsChild} />
      </FocusFadeIn>
    );
  }
  // An empty list first says that it is being prepared. Only after the sync does it give the
  // regular text, and the picture waits for settled access as well.
  return (
    <View style={[s.page, page]}>
      <View style={s.sides}>
        <Title data={data} isGuest={access.isGuest} />
      </View>
      <FocusFadeIn fadeKey={data.childId}>
        <Readings
          log={log}
          data={data}
          access={access}
          empty={{
            text: awaitsSync ? t.home.preparing : none,
            art: !access.pending && !awaitsSync,
          }}
          sheet={sheet}
          setSheet={setSheet}
        />
      </FocusFadeIn>
      <CapsuleGuideArrow visible={stocksFirst} />
    </View>
  );
}

/** Whether the shelf should be stocked first. With only a few books, there is little to log. */
function useStocksFirst(access: AccessRecord, awaitsSync: boolean): boolean {
  // A count of null means that the number is not known, which must not pass for an empty shelf.
  // The sync has to be over for the same reason: a shelf that is still filling looks short of
  // books. A count equal to the limit is enough.
  const count = useShelfCount();
  const mayStock = access.hasChild && isGrownUp(access) && access.perms.inventory;
  return mayStock && !awaitsSync && count !== null && count < STOCK_FIRST_BELOW;
}

/**
 * The title and the number of this month's readings. The number stands below the title if the
 * child's name at the top right leaves no room beside it.
 */
function Title({ data, isGuest }: { data: LogData; isGuest: boolean }) {
  const s = useStyles();
  const { logsPage, readPage } = useStrings();
  const marginRight = useHeaderRoom();
  // What the column leaves after both page margins and the room kept free at the right. The
  // title's size is fitted to this width, and the head gets the same right margin.
  const room = useColumn().width - 2 * Space.page - marginRight;
  const fontSize = boldSizeToFit(logsPage.title, room, 26, 0.7);
  return (
    <View style={[s.head, { marginRight }]}>
      <Text accessibilityRole="header" style={[s.title, { fontSize }]}>
        {logsPage.title}
      </Text>
      {data.children.length > 0 && !isGuest && (
        <Text style={s.month}>{readPage.monthCount(data.figures.month)}</Text>
      )}
    </View>
  );
}

/**
 * Pending access goes first: the missing child is not mentioned then, and `addsChild` has no
 * effect.
 */
function NoChildCard({ isPending, addsChild }: { isPending: boolean; addsChild: boolean }) {
  const s = useStyles();
  const { pendingCardHint, noChildProfileHint } = useStrings();
  return (
    <Card style={s.noChild}>
      {!isPending && <EmptyStateArt kind="noChildProfile" />}
      <Text style={[s.hint, !isPending && s.centred]}>
        {isPending ? pendingCardHint : noChildProfileHint(addsChild)}
      </Text>
    </Card>
  );
}

type OpenSheet = 'backfill' | 'manual' | null;

interface ReadingsProps {
  log: ReturnType<typeof useLog>;
  data: LogData;
  access: AccessRecord;
  empty: { text: string; art: boolean };
  sheet: OpenSheet;
  setSheet: (sheet: OpenSheet) => void;
}

/** The books of these readings, each with the time of its latest one. */
function recentBooks(rows: ListedLog[]): BookChoice[] {
  // The first row of a book wins, so `rows` has to come newest first. Readings of A at 10:00, B at
  // 9:00 and A at 8:00 give A with 10:00, then B with 9:00, as a Map keeps the order of insertion.
  const books = new Map<string, BookChoice>();
  for (const { book_id: id, title, cover_url, read_at } of rows)
    if (!books.has(id)) books.set(id, { id, title, cover_url, read_at });
  return [...books.values()];
}

function Readings({ log, data, access, empty, sheet, setSheet }: ReadingsProps) {
  const { rows, reload } = log;
  const { isChild } = access;
  // The log in the edit sheet, or null if none is being edited. It is separate from `sheet`, which
  // the page action can set from outside.
  const [edited, setEdited] = useState<ListedLog | null>(null);
  const changes = useLogChanges(data, isChild, reload);
  const edit = useHandler(setEdited);
  // The swiped row and the edit sheet both delete through this.
  const remove = useHandler(changes.remove);
  const close = () => setSheet(null);
  // Drawn from the rows loaded so far, so a book read longer ago is missing until `loadMore` has
  // brought its reading.
  const recent = recentBooks(rows);
  const byHand = logsByHand(access);
  return (
    <>
      <LogList
        data={data}
        rows={rows}
        access={access}
        header={<LogHeader data={data} access={access} onBackfill={() => setSheet('backfill')} />}
        footer={byHand ? null : <Footer log={log} data={data} isChild={isChild} />}
        empty={empty}
        onMode={log.chooseMode}
        onEnd={log.loadMore}
        onEdit={edit}
        onDelete={remove}
        onOpenBook={openBook}
      />
      <EditLogSheet
        log={edited}
        members={data.members}
        recentNames={recentReaderNames(rows, data.members)}
        rights={{ isChild, manualLog: byHand, canEditReader: data.canEditReader }}
        onClose={() => setEdited(null)}
        onSaved={(saved) => {
          setEdited(null);
          changes.edited(saved);
        }}
        onDelete={remove}
        onOpenBook={openBook}
      >
        {data.children}
      </EditLogSheet>
      <BackfillSheet
        visible={sheet === 'backfill'}
        childId={data.childId}
        recent={recent}
        onClose={close}
        onLogged={(book, logId, draft) => {
          close();
          changes.backfilled(book, logId, draft);
        }}
        onScan={() => openRoute(`/scan?mode=checkin&date=${yesterday()}`)}
      />
      <ManualLogSheet
        visible={sheet === 'manual'}
        childId={data.childId}
        recent={recent.map(({ read_at: _, ...book }) => book)}
        onClose={close}
        onSaved={(book) => {
          close();
          changes.loggedByHand(book);
        }}
      />
    </>
  );
}

interface FooterProps {
  log: ReturnType<typeof useLog>;
  data: LogData;
  isChild: boolean;
}

function Footer({ log, data, isChild }: FooterProps) {
  const s = useStyles();
  const { logsPage: t } = useStrings();
  // Reached only by a child that may not log by hand, as `Readings` leaves out the footer for one
  // that may.
  if (isChild)
    return <Text style={s.childHint}>{`${t.editHintChild}\n${t.offDeviceHintChild}`}</Text>;
  // These books belong below the oldest reading. Shown while more can be loaded, the card would be
  // pushed down by each new batch.
  if (log.hasMore || data.readBefore.length === 0) return null;
  return <ReadBeforeCard books={data.readBefore} onOpenBook={openBook} />;
}

const useStyles = themedStyles((c) => ({
  page: { flex: 1, backgroundColor: c.ground },
  sides: Column,
  head: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'baseline',
    columnGap: 10,
    marginBottom: 14,
  },
  title: { fontFamily: Font.bold, lineHeight: 36, color: c.ink },
  month: { fontFamily: Font.regular, fontSize: 13, lineHeight: 18, color: c.ink3 },
  noChild: { gap: 14, paddingVertical: 26 },
  hint: { fontFamily: Font.regular, fontSize: 15, lineHeight: 23, color: c.ink2 },
  centred: { textAlign: 'center' },
  childHint: {
    marginTop: 18,
    fontFamily: Font.regular,
    fontSize: 13,
    lineHeight: 20,
    color: c.ink3,
    textAlign: 'center',
  },
}));
