/*
 * Draws the inbox as a bottom sheet: pinned bulletins first, then scan drafts and running tasks,
 * then the feed by day. Taps come back on two paths. `follow` opens a route and leaves the inbox
 * open, unless the route is a tab, while `closeThen` closes the sheet first and runs the action
 * from `onClosed`. Whether the inbox is open is the caller's state, so closing here only means
 * calling `onClose`.
 */
import { useDeferredValue, useEffect, useRef, useState } from 'react';
import { Pressable, View } from 'react-native';

import { type CapsuleTask, clearInbox, markInboxSeen, useCapsule } from '@/capsule';
import { dismissAllAnalysisWatches } from '@/jobs/analysis-watch';
import { dismissAllIdentifyWatches } from '@/jobs/identify-watch';
import { type ScanDraft, subscribeScanDrafts } from '@/jobs/scan-drafts';
import { useLoad } from '@/lib/use-load';
import { getScanShots } from '@/store/scan-shots';
import { BottomSheet } from '@/ui/bottom-sheet';
import { FadeScroll } from '@/ui/fade-scroll';
import { isTabRoute } from '@/ui/navigation';
import { isWebRoute, openRoute } from '@/ui/open-route';
import { isSure } from '@/ui/questions';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, ShadowBleed, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { groupByDay } from './days';
import { DraftCard } from './draft-card';
import { FeedEntry } from './feed-entry';
import { isPinned, PinCard } from './pin-card';
import { type DraftWays } from './refused-draft';
import { useKeptPages } from './resend-pages';
import { TaskRow } from './task-row';

/**
 * Limits only the scrolling part. The head lies outside it, so the title and the clear button stay
 * in place while the list scrolls.
 */
const TALLEST = 460;

interface InboxSheetProps {
  visible: boolean;
  onClose: () => void;
  /**
   * While this is true, opening the inbox doesn't mark its entries as seen. `InboxSlot` sets it
   * when its page isn't in front, and also during the capsule's hand-off.
   */
  suspended?: boolean;
  /**
   * Separate from `suspended`, because during the hand-off the page is in front: `suspended` is
   * true then, but this stays false.
   */
  suspendBack?: boolean;
  /** Called before a page opens over the inbox, which stays open below it. */
  onStayOpen?: () => void;
}

export function InboxSheet({ onStayOpen, ...sheet }: InboxSheetProps) {
  const { visible, suspended = false, onClose } = sheet;
  const s = useStyles();
  const t = useStrings();
  const { tasks, inbox, pins } = useCapsule();
  const { drafts, scanShots } = useDrafts();
  const pages = useKeptPages();
  // Runs again when a suspension ends, so entries that came in while a page covered the inbox
  // count as seen only once the user is back.
  useEffect(() => {
    if (visible && !suspended) markInboxSeen();
  }, [visible, suspended]);

  // The action that waits for the sheet to be gone. It is a ref because setting it needs no
  // render. A second call of `closeThen` before the sheet has closed replaces the first action.
  const afterwards = useRef<() => void>(undefined);
  const closeThen = (then: () => void) => {
    afterwards.current = then;
    onClose();
  };
  // A tab can't lie over the inbox like a page on the stack, so the sheet has to be gone before
  // the tab opens.
  const follow = (route: string) => {
    if (isTabRoute(route)) {
      closeThen(() => openRoute(route));
      return;
    }
    // Has to come before `openRoute`: `InboxSlot` starts a wait of 800 ms here, which the next
    // change of the stack ends. Started after that change, the wait would run out and close the
    // inbox under the new page. A web route is left out because the wait would close the inbox if
    // no page came.
    if (!isWebRoute(route)) onStayOpen?.();
    openRoute(route);
  };

  // The drafts have cards of their own, so their summary task is dropped. With 3 drafts and the
  // tasks "scan-drafts" and "identify", the heading counts 3 + 1 = 4.
  const running = tasks.filter(({ id }) => id !== 'scan-drafts');
  return (
    <BottomSheet
      {...sheet}
      inline
      overlayLock
      action={{ label: t.common.back, icon: 'back', onPress: onClose }}
      onClosed={() => {
        // Emptied before the action runs, so that closing the inbox later with "Back" doesn't
        // repeat an old action.
        const then = afterwards.current;
        afterwards.current = undefined;
        then?.();
      }}
    >
      <Head canClear={inbox.length > 0} />
      <FadeScroll
        style={{ maxHeight: TALLEST }}
        showsVerticalScrollIndicator={false}
        containerStyle={s.bleed}
        contentContainerStyle={s.list}
      >
        {pins.filter(isPinned).map((pin) => (
          <PinCard key={pin.id} pin={pin} onFollow={follow} />
        ))}
        {drafts.length + running.length > 0 && (
          <Ongoing count={drafts.length + running.length} tasks={running} />
        )}
        <DraftCards
          drafts={drafts}
          scanShots={scanShots}
          follow={follow}
          leaveTo={(route) => closeThen(() => openRoute(route))}
        />
        {running.map((task) => (
          <TaskRow key={task.id} task={task} onAct={closeThen} />
        ))}
        <Text accessibilityRole="header" style={s.section}>
          {t.capsule.inboxFeed}
        </Text>
        {inbox.length === 0 && <Text style={s.empty}>{t.capsule.inboxEmpty}</Text>}
        {groupByDay(inbox).map(({ day, entries }) => (
          <View key={day}>
            <Text style={s.day}>{t.capsule[day]}</Text>
            {entries.map((entry) => (
              <FeedEntry key={entry.id} entry={entry} day={day} pages={pages} onFollow={follow} />
            ))}
          </View>
        ))}
      </FadeScroll>
    </BottomSheet>
  );
}

/**
 * One shared map stands in until the shots have loaded. Looking up a book in it gives undefined,
 * so the card gets no shot.
 */
const NO_SHOTS = new Map<string, string>();

/** All scan drafts, and the camera's pictures of those books that have no other picture. */
function useDrafts() {
  const [drafts, setDrafts] = useState<readonly ScanDraft[]>([]);
  useEffect(() => subscribeScanDrafts(setDrafts), []);
  const bare = drafts.filter(({ coverUrl, photoUri }) => !coverUrl && !photoUri);
  const ids = bare.map(({ bookId }) => bookId);
  // The ids are joined because a string stays equal from render to render as long as the same
  // books need a shot, while `ids` is a new array each time.
  const { data: scanShots = NO_SHOTS } = useLoad(() => getScanShots(ids), ids.join(' '));
  return { drafts, scanShots };
}

/** More than a phone shows at once. */
const FIRST_CARDS = 8;

/** Hundreds of drafts may wait. The inbox opens with the first few, and draws the others later. */
function DraftCards({ drafts, scanShots, ...ways }: ReturnType<typeof useDrafts> & DraftWays) {
  // The deferred length starts at 0. With 300 drafts the first pass draws max(0, 8) = 8 cards, and
  // a later pass of lower priority draws all 300, so the sheet needn't wait for them.
  const drawn = useDeferredValue(drafts.length, 0);
  return drafts
    .slice(0, Math.max(drawn, FIRST_CARDS))
    .map((draft) => (
      <DraftCard key={draft.id} draft={draft} scanShot={scanShots.get(draft.bookId)} {...ways} />
    ));
}

/**
 * Tasks that follow the service's work on books. After "Mark all as read" the app stops following
 * that work, so no notice tells the result.
 */
const WATCHES = new Set(['analysis-watch', 'identify']);

/**
 * `count` includes the drafts, but `tasks` doesn't. The button therefore depends on the running
 * tasks alone.
 */
function Ongoing({ count, tasks }: { count: number; tasks: readonly CapsuleTask[] }) {
  const s = useStyles();
  const t = useStrings().capsule;
  const markAll = () => {
    markInboxSeen();
    void dismissAllAnalysisWatches();
    void dismissAllIdentifyWatches();
  };
  return (
    <View style={s.ongoing}>
      <Text accessibilityRole="header" style={s.section}>
        {t.inboxOngoing(count)}
      </Text>
      {tasks.some(({ id }) => WATCHES.has(id)) && (
        <Text accessibilityRole="button" onPress={markAll} style={s.markAll}>
          {t.inboxMarkAllRead}
        </Text>
      )}
    </View>
  );
}

/**
 * `canClear` looks at the feed only. Pins, drafts or running tasks by themselves don't bring up
 * the clear button.
 */
function Head({ canClear }: { canClear: boolean }) {
  const s = useStyles();
  const { ink3 } = useColors();
  const { capsule: t } = useStrings();
  const clear = async () => {
    const question = { title: t.inboxClearAsk, text: t.inboxClearBody, label: t.inboxClear };
    if (await isSure({ ...question, kind: 'destructive' })) clearInbox();
  };
  return (
    <View style={s.head}>
      <Text accessibilityRole="header" style={s.title}>
        {t.inboxTitle}
      </Text>
      <Text style={s.keep}>{t.inboxKeep}</Text>
      {canClear && (
        <Pressable
          accessibilityRole="button"
          hitSlop={10}
          onPress={() => void clear()}
          style={s.clear}
        >
          <MIcon name="delete" size={16} color={ink3} />
          <Text style={s.keep}>{t.inboxClear}</Text>
        </Pressable>
      )}
    </View>
  );
}

/**
 * `bleed` widens the scroll area by the same amount that `list` pads it. The cards keep their
 * place, but their shadows have room before the scroll area cuts them off. Change both together.
 */
const useStyles = themedStyles((c) => ({
  head: { flexDirection: 'row', alignItems: 'center', gap: 12, marginBottom: 8 },
  title: { flex: 1, fontFamily: Font.bold, fontSize: 20, lineHeight: 28, color: c.ink },
  keep: { fontFamily: Font.regular, fontSize: 13, lineHeight: 18, color: c.ink3 },
  clear: { flexDirection: 'row', alignItems: 'center', gap: 3 },
  bleed: { marginHorizontal: -ShadowBleed },
  list: { paddingHorizontal: ShadowBleed, paddingBottom: 12 },
  section: {
    marginTop: 12,
    marginBottom: 8,
    fontFamily: Font.semibold,
    fontSize: 13,
    lineHeight: 18,
    color: c.ink3,
  },
  ongoing: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  markAll: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.accentText },
  day: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.ink2, marginTop: 6 },
  empty: { fontFamily: Font.regular, fontSize: 14, lineHeight: 21, color: c.ink3 },
}));
