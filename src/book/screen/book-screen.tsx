/*
 * Loads one book and draws its page, or a loading, error or not-found state while the phone has no
 * data on it. `BookScreen` joins the phone's facts with what the service says, and `Book` merges
 * these with answers, work in progress and flags into one `page` object. The sections and sheets
 * get that object through context instead of props. Callbacks that run later read it from the
 * `latest` ref, which is renewed after each drawing. Sections low on the page and all sheets are
 * drawn a moment after the top.
 */
import { router, useLocalSearchParams } from 'expo-router';
import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { ScrollView, View } from 'react-native';
import Animated, { css } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useMyAccess } from '@/api/access';
import { failureSlot } from '@/lib/failure';
import { localizedInsight, resolveContentLang } from '@/lib/insight';
import { useSignal } from '@/lib/signal';
import { useLocationChooser } from '@/places/use-location-chooser';
import { useServiceOffers } from '@/sync/service-offers';
import { useCapsuleBaseBottom } from '@/ui/capsule';
import { leavePage } from '@/ui/leave-page';
import { useOptionSheet } from '@/ui/option-sheet';
import { PageState } from '@/ui/page-state';
import { CapsuleHeight, Column, Space, themedStyles } from '@/ui/theme';
import { useMounted } from '@/ui/use-mounted';
import { useReloadOnReturn } from '@/ui/use-reload-on-return';
import { useStrings, useUiLang } from '@/ui/use-strings';

import { Contributors } from '../around/contributors';
import { Disclaimer } from '../around/disclaimer';
import { Editions } from '../around/editions';
import { Series } from '../around/series';
import { AgeFit } from '../head/age-fit';
import { BookHeader } from '../head/book-header';
import { LoggedBanner } from '../head/logged-banner';
import { SetCrumb } from '../head/set-crumb';
import { TopBar } from '../head/top-bar';
import { HomeCard } from '../home/home-card';
import { WaitingRow } from '../home/waiting-row';
import { IdentificationCard } from '../identify/identification-card';
import { AnalysisState } from '../insight/analysis-state';
import { InsightBlock } from '../insight/insight-block';
import { type BookPage, BookPageContext, type LivePage } from '../page/book-page';
import { flagsOf } from '../page/flags';
import { type BookFacts } from '../page/load-book';
import { type BookParams } from '../page/params';
import { type RemoteFacts } from '../page/remote-facts';
import { createSheets } from '../page/sheets';
import { useBookWork } from '../page/use-work';
import { choosePlace, movedTo, putAt } from '../place/place-actions';
import { OffShelfLink } from '../shelve/off-shelf-link';
import { Proposals } from '../splitting/proposal-rows';
import { SetHintCard } from '../splitting/set-hint-card';
import { SetVolumes } from '../volumes/page-volumes';
import { BookSheets } from './book-sheets';
import { useBookAnswers, usePagesShotBefore } from './use-answers';
import { useBookFacts, useBookService } from './use-book';
import { useCapsuleAction } from './use-capsule-action';
import { useBookParams, useEntryRequests } from './use-entry';
import { useLeaveAsk } from './use-leave-ask';
import { useRunner } from './use-runner';
import { useUpkeep } from './use-upkeep';

/** Everything about one book: what it is, and what the family has and does with it. */
export function BookScreen() {
  // The address may hold an id that the book has since lost. `useBookFacts` turns it into the
  // present one, and everything below uses that `id`, not `opened`.
  const { id: opened } = useLocalSearchParams<{ id: string }>();
  const params = useBookParams();
  const t = useStrings();
  const { id, facts } = useBookFacts(opened);
  const { fetched, remote } = useBookService(id);
  const { data } = facts;
  if (!data) {
    // A book that the phone doesn't know may still come from the service.
    const error = facts.error ?? fetched.error;
    // Two loads are shown as one: the page counts as loading while either runs, and the phone's
    // error goes before the service's. `reload` repeats the load whose error is shown. If only
    // `fetchBook` failed, trying again asks the service and doesn't just read the phone once more.
    const state = {
      data: error ? undefined : data,
      error,
      loading: facts.loading || fetched.loading,
      reload: error === facts.error ? facts.reload : fetched.reload,
    };
    return <PageState of={state} gone={t.openBook.notFound} />;
  }
  return <Book id={id} facts={data} remote={remote} params={params} reload={facts.reload} />;
}

/**
 * What `BookScreen` has already loaded. `facts` is never null here, so `Book` and its sections
 * needn't handle a missing book.
 */
interface BookProps {
  id: string;
  facts: BookFacts;
  remote: RemoteFacts;
  params: BookParams;
  reload: () => void;
}

/**
 * Puts the page object together and draws the sections. The order of the hooks matters: answers
 * need the facts, flags need the answers, and `usePagesShotBefore` needs the flags, so its result
 * joins the page only at the end.
 */
function Book({ id, facts, remote, params, reload }: BookProps) {
  const s = useStyles();
  const t = useStrings();
  const uiLang = useUiLang();
  const access = useMyAccess();
  const insets = useSafeAreaInsets();
  // Space below the last section, so that it can be scrolled clear of the capsule, with 30 to
  // spare.
  const room = useCapsuleBaseBottom() + CapsuleHeight + 30;
  const options = useOptionSheet();
  // The function itself is passed, so `createSheets` runs once and the same object serves as long
  // as the page lives. A new one at each drawing would forget which sheet is open.
  const [sheets] = useState(createSheets);
  useReloadOnReturn(sheets.comeBack);
  // Null until the first drawing is done. Code that runs during a drawing must not read it.
  const latest = useRef<Omit<LivePage, 'isOpen' | 'isFree'>>(null);
  const run = useRunner(latest);
  const scroll = useRef<ScrollView>(null);
  // Both heights are refs, not state, since nothing drawn depends on them and measuring needn't
  // draw the page again.
  const insightAt = useRef(0);
  const agesAt = useRef(0);
  // A count rather than a yes or no, so that a second flash is also a change that the place can
  // notice.
  const [placeFlash, setPlaceFlash] = useState(0);
  const work = useBookWork(id);
  const { book, location, locationChain } = facts;
  const { evaluates, readsPhotos } = useServiceOffers(book);
  const answers = useBookAnswers(id, facts, access);
  // The chooser is made before `page` exists, so its callbacks can't use `page` directly. They go
  // through `run` or `latest`, which by the time of a tap hold the page as last drawn.
  const chooser = useLocationChooser({
    canEdit: access.perms.inventory && !access.isChild,
    current: { shelfId: locationChain?.shelf.id ?? null, leafId: location?.id ?? null },
    onChosen: (placeId) => run(movedTo, placeId),
    onCreated: (shelfId) => putAt(latest.current!, shelfId),
    onRetake: () => run(choosePlace),
    onFail: (text) => failureSlot.call(new Error(text)),
  });
  const offers = { evaluates, readsPhotos };
  // With equal names, the later object wins: what the service says replaces what the phone read,
  // and the work and answers replace both.
  const known = { ...facts, ...remote, ...work, ...answers, ...offers, access, params };
  const flags = flagsOf(known);
  // An open report sheet is a reason to ask about photographed pages even when the insight is good
  // enough.
  const isReporting = useSignal(sheets.opened)?.name === 'report';
  const pagesShotBefore = usePagesShotBefore(id, known, flags, isReporting);
  const scrollTo = (y: number) => scroll.current?.scrollTo({ y, animated: true });
  const page: BookPage = {
    ...known,
    ...flags,
    id,
    pagesShotBefore,
    insight:
      book.insight &&
      localizedInsight(book.insight, resolveContentLang(book.insight, uiLang, uiLang)),
    t,
    uiLang,
    sheets,
    ask: options.show,
    run,
    reload,
    scrollTo,
    // The ages' height is added to that of the insight block, less 12 so that they don't touch the
    // upper edge. With the block at 900 and the ages at 240, the page scrolls to 1128. Near the
    // top the sum could fall below 0, hence the limit.
    showAges: () => scrollTo(Math.max(0, insightAt.current + agesAt.current - 12)),
    noteAgesAt: (y) => void (agesAt.current = y),
    flashPlace: () => setPlaceFlash((count) => count + 1),
    placeFlash,
  };
  // Without a list of dependencies this runs after every drawing. As a layout effect it comes
  // before the ordinary effects of the same drawing, so an action started by one of them already
  // finds the new page. The chooser is added only here, as `BookPage` doesn't include it.
  useLayoutEffect(() => {
    latest.current = { ...page, chooser };
  });

  useCapsuleAction(page);
  useEntryRequests(page);
  useUpkeep(page);
  const askIfDue = useLeaveAsk(page);
  const goBack = () => {
    // `useLeaveAsk` only notices a return to a page below this one. Here there is none.
    if (!router.canGoBack()) askIfDue();
    leavePage();
  };

  return (
    <BookPageContext value={page}>
      <Animated.View style={[s.page, { paddingTop: insets.top }, FADE_IN]}>
        <TopBar onBack={goBack} />
        <ScrollView
          ref={scroll}
          showsVerticalScrollIndicator={false}
          contentContainerStyle={[s.sections, { paddingBottom: room }]}
        >
          <LoggedBanner />
          <SetCrumb />
          <BookHeader />
          <AgeFit />
          <IdentificationCard />
          <Proposals />
          <SetHintCard />
          <SetVolumes />
          <WaitingRow />
          <HomeCard />
          <Later>
            <AnalysisState />
            {book.insight && (
              <View onLayout={({ nativeEvent }) => (insightAt.current = nativeEvent.layout.y)}>
                <InsightBlock />
              </View>
            )}
            <Series />
            <Editions />
            <Contributors />
            <Disclaimer />
            <OffShelfLink />
          </Later>
        </ScrollView>
      </Animated.View>
      <Later>
        <BookSheets />
        {options.element}
        {chooser.element}
      </Later>
    </BookPageContext>
  );
}

/** Draws its children a moment later, so that the upper part of the page needn't wait for them. */
function Later({ children }: { children: ReactNode }) {
  // Until `mounted` is true this gives `false`, which React draws as nothing.
  const { mounted } = useMounted(true);
  return mounted && children;
}

/**
 * Kept outside the component, so each drawing passes the same animation and not a new one.
 */
const FADE_IN = {
  animationName: css.keyframes({ from: { opacity: 0 }, to: { opacity: 1 } }),
  animationDuration: 180,
};

const useStyles = themedStyles((c) => ({
  page: { flex: 1, backgroundColor: c.ground },
  sections: { ...Column, gap: Space.cardGap, paddingTop: 8 },
}));
