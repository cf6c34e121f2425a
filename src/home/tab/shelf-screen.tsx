/*
 * Decides what the home tab shows: a loading page until the shelf's snapshot is there, a waiting
 * page while the member's access is pending, and the shelf itself after that. Loading and waiting
 * both register the page's main action, so the button is there early. The snapshot's arrival also
 * triggers the signal that the home page is ready, whichever page is shown next.
 */
import { useEffect } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { scopeEpoch } from '@/lib/scope';
import { useSignal } from '@/lib/signal';
import { markHomeReady } from '@/lib/ready';
import { whenDrawn } from '@/lib/when-drawn';
import { startAutoSync } from '@/sync';
import { FocusFadeIn } from '@/ui/focus-fade-in';
import { PageLoading } from '@/ui/page-loading';
import { Text } from '@/ui/text';
import { Column, Font, Radius, Space, themedStyles } from '@/ui/theme';
import { usePageAction } from '@/ui/use-page-action';
import { useStrings } from '@/ui/use-strings';

import { shelfFlags } from '../facts/facts';
import { type FamilyFacts, useFamilyFacts } from '../facts/use-family-facts';
import { useShelfSnapshot } from '../facts/use-snapshot';
import { mainAction } from '../pane/page-action';
import { ShelfPages } from './shelf-pages';

/** The home tab. It starts over when the scope changes, say to another family. */
export const ShelfScreen = () => <ShelfTab key={useSignal(scopeEpoch)} />;

/**
 * The order of the checks matters: a pending member also sees the loading page first, until there
 * is a snapshot. From the third return on, TypeScript knows that `snapshot` is not null, which
 * `ShelfPages` requires.
 */
function ShelfTab() {
  const family = useFamilyFacts();
  const library = useShelfSnapshot();
  const { snapshot } = library;
  // Called before the early returns, as a hook must be, and therefore also reached while nothing
  // is loaded.
  useHomeReady(snapshot !== null);

  if (!snapshot) return <LoadingPage family={family} />;
  if (family.access.pending) return <PendingPage family={family} />;
  return (
    <FocusFadeIn fadeKey={snapshot.currentChild?.id ?? null}>
      <ShelfPages family={family} {...library} snapshot={snapshot} />
    </FocusFadeIn>
  );
}

function useHomeReady(isLoaded: boolean) {
  useEffect(() => {
    // Waits until the content is drawn, not just loaded. What `whenDrawn` returns becomes the
    // effect's cleanup, which React calls if the tab goes away or starts over.
    if (isLoaded) return whenDrawn(markHomeReady);
  }, [isLoaded]);
}

/** Offers the page's main action before any book is known. */
function useEarlyAction(family: FamilyFacts) {
  const t = useStrings();
  // A null snapshot stands for "no books known yet". Everything else comes from the family's
  // facts, so the action can already suit the member's access.
  const flags = shelfFlags({ ...family, snapshot: null, subTab: 'shelf', filter: 'all' });
  // There is no list to create and no child to fill in at this stage, so these two callbacks do
  // nothing.
  const nothing = () => {};
  // `guided` is taken out because the rest is passed on whole as the page action.
  const { guided: _, ...action } = mainAction({
    t,
    flags,
    access: family.access,
    createList: nothing,
    fillChild: nothing,
  });
  usePageAction({ key: 'shelf', ...action });
}

function LoadingPage({ family }: { family: FamilyFacts }) {
  const s = useStyles();
  const { top } = useSafeAreaInsets();
  useEarlyAction(family);
  return (
    <View style={[s.page, { paddingTop: top }]}>
      <PageLoading />
    </View>
  );
}

/** Somebody who has just been let in shouldn't wait minutes for the next usual sync. */
const PENDING_SYNC_MS = 10_000;

/** A member who waits for approval sees nothing of the family yet. */
function PendingPage({ family }: { family: FamilyFacts }) {
  const { home, pendingCardHint } = useStrings();
  const s = useStyles();
  const { top } = useSafeAreaInsets();
  useEarlyAction(family);
  // Starts the faster sync once, when the page appears. Its return value serves as the effect's
  // cleanup, so the quick rhythm belongs to this page and isn't carried on to the shelf. Approval
  // arrives through the family's facts, and `ShelfTab` then replaces this page.
  useEffect(() => startAutoSync(PENDING_SYNC_MS), []);
  return (
    <FocusFadeIn fadeKey="pending">
      <View style={[s.page, { paddingTop: top + 8 }]}>
        <View style={Column}>
          <Text accessibilityRole="header" style={s.title}>
            {home.shelfTitle}
          </Text>
          <View style={s.card}>
            <Text style={s.hint}>{pendingCardHint}</Text>
          </View>
        </View>
      </View>
    </FocusFadeIn>
  );
}

/**
 * `page` serves the loading and the waiting page. The top padding is added where it is used,
 * because it depends on the device's safe area.
 */
const useStyles = themedStyles((c, shadows) => ({
  page: { flex: 1, backgroundColor: c.ground },
  title: { fontFamily: Font.bold, fontSize: 26, lineHeight: 36, color: c.ink, marginBottom: 14 },
  card: {
    padding: Space.cardPad,
    borderRadius: Radius.card,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  hint: { fontFamily: Font.regular, fontSize: 15, lineHeight: 23, color: c.ink2 },
}));
