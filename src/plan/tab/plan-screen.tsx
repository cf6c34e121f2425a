/*
 * Builds the plan tab in steps: the loaded data becomes facts, the facts give the capsule's
 * action, and facts and action together give a view that says which parts to show. `PlanTab` owns
 * loading, settings, generation and the flight animation, while `Content` lays out the title and
 * the scrolling page, and `Week` the days. Changes go back through the `plan` state, which these
 * parts share. Until there is a view, a waiting or loading state takes the place of the page.
 */
import { useEffect, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { type AccessRecord, useMyAccess } from '@/api/access';
import { notify } from '@/capsule';
import { scopeEpoch } from '@/lib/scope';
import { useSignal } from '@/lib/signal';
import { DurationSheet } from '@/log/entry/duration-sheet';
import { currentStrings } from '@/strings';
import { useAwaitingFirstSync, useNoChild } from '@/sync/first-sync';
import { useServiceOffers } from '@/sync/service-offers';
import { useShelfCount } from '@/sync/shelf-count';
import { CapsuleGuideArrow } from '@/ui/capsule-guide-arrow';
import { Card } from '@/ui/card';
import { EmptyStateArt } from '@/ui/empty-state-art';
import { FirstSyncWait } from '@/ui/first-sync-wait';
import { FocusFadeIn } from '@/ui/focus-fade-in';
import { useHeaderRoom } from '@/ui/header-room';
import { openRoute } from '@/ui/open-route';
import { PageState } from '@/ui/page-state';
import { Text } from '@/ui/text';
import { Column, Font, themedStyles, useCapsuleInset } from '@/ui/theme';
import { useColumn } from '@/ui/use-column';
import { usePageAction } from '@/ui/use-page-action';
import { useStrings } from '@/ui/use-strings';

import { useCandidateCount } from '../card-sizes';
import { WeeklyListBlock } from '../lanes/weekly-list-block';
import { SettingsSheet } from '../settings/settings-sheet';
import { useSettings } from '../settings/use-settings';
import { prefetchSchoolCandidates } from '../solo/candidates';
import { SchoolPlan } from '../solo/school-plan';
import { EntryCard } from '../style/entry-card';
import { type PlanStyle, PlanStyleTitle } from '../style/plan-style-title';
import { markPlanStyleSeen } from '../style/style-seen';
import { useSoloEntry } from '../style/use-solo-entry';
import { type PlanData } from '../facts/load-plan';
import { listsPerWeek, type PlanFacts, planFacts } from '../facts/plan-facts';
import { type PlanState, usePlan } from '../facts/use-plan';
import { DayPager } from '../week/day-pager';
import { FlightGhost, useFlight } from '../week/flight-ghost';
import { NeedBooks } from '../week/need-books';
import { planListCounts } from '../week/plan-list-counts';
import { SwapSheet } from '../week/swap-sheet';
import { CompleteCard, ThemeCard } from '../week/theme-card';
import { useCheckIn } from '../week/use-check-in';
import { useGenerate } from '../week/use-generate';
import { useSwap } from '../week/use-swap';
import { WeekStrip } from '../week/week-strip';
import { planAction } from './page-action';
import { type PlanView, planView } from './plan-view';

/** The plan tab, which starts afresh for another family or account. */
export const PlanScreen = () => <PlanTab key={useSignal(scopeEpoch)} />;

function PlanTab() {
  const s = useStyles();
  const t = useStrings();
  const { top } = useSafeAreaInsets();
  const access = useMyAccess();
  const plan = usePlan();
  const { data } = plan;
  const liveCount = useShelfCount();
  // Derived anew on each render, so a changed shelf count takes effect without loading the plan
  // again. It is null exactly when `data` is.
  const facts = data ? planFacts(data, access, liveCount) : null;
  const solo = facts?.solo ?? false;
  const awaitsSync = useAwaitingFirstSync();
  // A missing child counts only once the data is there and the first sync is no longer awaited.
  // Otherwise the page would ask for a child that is still on its way.
  const noChild = useNoChild().noChild && !!data && !awaitsSync;
  const { flight, land, takeOff } = useFlight();

  const generate = useGenerate();
  // Also gets `takeOff`, so the settings can start the same flight that `makePlan` starts.
  const settings = useSettings({
    plan,
    solo,
    canPlan: !!facts?.canPlan,
    generating: generate.busy,
    fly: takeOff,
  });
  const openSettings = () => settings.openAt('main');
  const makePlan = () => {
    // Generation needs a child to plan for; without one, neither the sheet nor the animation is
    // touched.
    if (!data?.child) return;
    settings.leave();
    takeOff();
    generate.run(data.child, () => {
      // Left a second time because the sheet can be opened again during the generation, for
      // example from the weekly lists. The reload then brings the new plan onto the page.
      settings.leave();
      plan.reload();
    });
  };
  // Must come before `planView`, which needs to know whether the action has a label. During
  // generation there is none, and a second run can't be reached from the capsule.
  const action = planAction({
    t,
    access,
    facts,
    hasPlan: !!data?.plan,
    noChild,
    generating: generate.busy,
    openSettings,
  });
  usePageAction({ key: 'plan', ...action });
  // Stands before the early return below, as do the other hooks, because React needs them in the
  // same order on every render.
  usePrefetch(data, facts);

  const view =
    data && facts
      ? planView({
          data,
          facts,
          access,
          noChild,
          awaitsSync,
          hasAction: !!action.label,
        })
      : null;
  // The first two checks go together and mostly help the type checker. `view` can be empty with
  // the data loaded, as when a child or books are still to come with the first sync.
  if (!data || !facts || !view) {
    return (
      <View style={[s.page, { paddingTop: top }]}>
        <FirstSyncWait unless={!data}>
          <PageState of={{ ...plan.load, data: undefined }} embedded />
        </FirstSyncWait>
      </View>
    );
  }
  return (
    <View style={[s.page, { paddingTop: top + 8 }]}>
      <Content
        view={view}
        plan={plan}
        data={data}
        facts={facts}
        access={access}
        openLists={() => settings.openAt('list', true)}
      />
      {flight && <FlightGhost flight={flight} insetTop={0} onLanded={land} />}
      <SettingsSheet
        plan={plan}
        data={data}
        settings={settings}
        access={access}
        solo={solo}
        generating={generate.busy}
        onGenerate={makePlan}
      />
      <CapsuleGuideArrow visible={view.arrow} />
    </View>
  );
}

/** If the user may change to the plan for reading alone, its first books are fetched ahead. */
function usePrefetch(data: PlanData | undefined, facts: PlanFacts | null): void {
  const count = useCandidateCount();
  const childId = data?.child?.id ?? null;
  // Someone already on the solo plan, with a child too young for it or without the right to edit,
  // can't make the switch, so the fetch would be wasted.
  const wanted = !!facts && !facts.solo && facts.oldEnough && facts.canEdit;
  useEffect(() => {
    // Runs again for another child or another candidate count, and also when the switch becomes
    // possible later.
    if (childId && wanted) void prefetchSchoolCandidates(childId, count);
  }, [childId, wanted, count]);
}

interface ContentProps {
  view: PlanView;
  plan: PlanState;
  data: PlanData;
  facts: PlanFacts;
  access: AccessRecord;
  /**
   * Opens the settings at the lists; the weekly lists and the solo plan share it.
   */
  openLists: () => void;
}

/**
 * Keeps the state that belongs to scrolling. Which main part appears is decided by `view.main`, so
 * a new kind of page needs a branch here as well as in `planView`.
 */
function Content({ view, plan, data, facts, access, openLists }: ContentProps) {
  const s = useStyles();
  const t = useStrings();
  const bottom = useCapsuleInset();
  const headerRoom = useHeaderRoom();
  const { margin } = useColumn();
  const { school, title: plain } = t.planPage;
  // The keys are the values `view.title` can take, not translated words.
  const titles = { plain, school: school.styleSchool, weekly: school.styleWeekly };
  const { main } = view;
  const { child, goals } = data;
  const childId = child?.id ?? null;
  const entry = useSoloEntry(childId);
  // True while the day pager asks for the outer scrolling to stop, so that a sideways swipe
  // doesn't also move the page.
  const [locked, setLocked] = useState(false);
  // The strip's top edge within the scrolled content, or null until it has been laid out. Cards
  // above it can change their height, and the layout callback then updates it.
  const [stripAt, setStripAt] = useState<number | null>(null);
  // Whether the strip has scrolled off the top. With the strip at 120, an offset of 120 leaves it
  // unpinned and 121 pins the copy.
  const [pinned, setPinned] = useState(false);

  // Both ways of switching end here: the title's menu with `invited` false, and the entry card
  // with true.
  const setStyle = (plan_style: PlanStyle, invited: boolean) => {
    // Written before the goals change, because the title reads the mark again as soon as the style
    // is another. The menu needs no such step, having set the mark when it was opened.
    if (invited) void markPlanStyleSeen(childId);
    plan.updateGoals({ plan_style });
    // Runs for a switch in either direction, so the invitation doesn't return after somebody goes
    // back to the weekly plan.
    entry.end();
    // The message is for those who came through the card; a choice in the menu changes the plan
    // without one.
    if (!invited) return;
    const texts = currentStrings().planPage.school;
    notify(texts.switchedToast, {
      tone: 'success',
      detail: texts.switchedDetail,
      route: '/(tabs)/plan',
    });
  };
  // One element used in two places, in the page and in the pinned bar. Both copies read the same
  // selected day and so can't get out of step.
  const strip = <WeekStrip days={data.days} selected={plan.selected} onSelect={plan.select} />;
  return (
    <>
      <View style={s.title}>
        <View style={{ marginRight: headerRoom }}>
          <PlanStyleTitle
            title={titles[view.title]}
            current={facts.solo ? 'school' : 'weekly'}
            canSwitch={view.canSwitch}
            nudge={facts.oldEnough}
            childId={childId}
            isSqueezed={access.isGuest}
            onPick={(style) => setStyle(style, false)}
          />
        </View>
      </View>
      <FocusFadeIn fadeKey={childId}>
        <ScrollView
          key={childId}
          scrollEnabled={!locked}
          keyboardShouldPersistTaps="handled"
          showsVerticalScrollIndicator={false}
          scrollEventThrottle={16}
          onScroll={({ nativeEvent }) =>
            setPinned(stripAt !== null && nativeEvent.contentOffset.y > stripAt)
          }
          // As wide as the window, so that a finger can swipe the days everywhere on Android, too.
          contentContainerStyle={[s.content, { paddingHorizontal: margin, paddingBottom: bottom }]}
        >
          {view.mayInvite && entry.invites && (
            <EntryCard onTry={() => setStyle('school', true)} onDismiss={entry.dismiss} />
          )}
          {main === 'noChild' && <NoChild access={access} withArt={view.art} />}
          {main === 'solo' && (
            <SchoolPlan
              childId={childId}
              goals={goals}
              canLog={access.canLog}
              canEditPlan={facts.canEdit}
              onOpenLists={openLists}
              reloadKey={plan.reloadKey}
              candKey={plan.candKey}
              isChild={access.isChild}
            />
          )}
          {main === 'week' && (
            <>
              <ThemeCard plan={data.plan} facts={facts} />
              {facts.complete && !facts.longOver && (
                <CompleteCard childId={childId} spare={facts.spare} />
              )}
              <View onLayout={({ nativeEvent }) => setStripAt(nativeEvent.layout.y)}>{strip}</View>
              <Week
                plan={plan}
                data={data}
                access={access}
                canEdit={facts.canEdit}
                onLock={setLocked}
              />
            </>
          )}
          {main === 'needBooks' && <NeedBooks facts={facts} access={access} withArt={view.art} />}
          {main === 'noPlan' && <NoPlan childName={child?.name ?? null} withArt={view.art} />}
          {childId && view.lists && (
            <WeeklyListBlock
              childId={childId}
              lists={data.lists}
              planBookIds={data.planned}
              listCounts={planListCounts(data.days)}
              perWeek={listsPerWeek(goals)}
              canEdit={facts.canEdit}
              onManage={openLists}
              reloadKey={plan.reloadKey}
            />
          )}
        </ScrollView>
        {main === 'week' && pinned && (
          <View style={s.pinned}>
            <View style={Column}>{strip}</View>
          </View>
        )}
      </FocusFadeIn>
    </>
  );
}

interface WeekProps {
  plan: PlanState;
  data: PlanData;
  access: AccessRecord;
  canEdit: boolean;
  /**
   * Passes the pager's wish to hold the page still up to the scroll view in `Content`.
   */
  onLock: (locked: boolean) => void;
}

/**
 * The days of the weekly plan with the sheets they open. Check-ins and swaps each have a hook that
 * works on the shared `plan`, and the pager merely calls into them.
 */
function Week({ plan, data, access, canEdit, onLock }: WeekProps) {
  const s = useStyles();
  const t = useStrings();
  const { margin } = useColumn();
  const checkIn = useCheckIn(plan, access);
  const swap = useSwap(plan);
  // Looked up by list id, both in the pager and in the swap sheet.
  const listTitles = new Map(data.lists.map(({ id, title }) => [id, title]));
  // The first 16 characters of an ISO time reach to the minute, so YYYY-MM-DDTHH:MM:SS becomes
  // YYYY-MM-DD HH:MM. The text is only cut, not converted to the phone's time zone. Without a plan
  // it is empty.
  const made = data.plan?.created_at.slice(0, 16).replace('T', ' ') ?? '';
  const tips = data.plan?.plan.tips;
  // The negative margin undoes the padding of the scrolled content, which lets the pager reach the
  // window's edges. `onCoread` and `onSwap` are undefined where the user lacks the right, while
  // opening a book is open to everybody.
  return (
    <>
      <View style={{ marginHorizontal: -margin }}>
        <DayPager
          days={data.days}
          selected={plan.selected}
          onSelect={plan.select}
          picks={data.picks}
          pickIds={new Set(data.picks.map(({ book_id }) => book_id))}
          listTitles={listTitles}
          t={t}
          onOpenBook={(id) => openRoute(`/book/${id}`)}
          onCoread={access.canLog ? (id) => openRoute(`/coread/${id}`) : undefined}
          onCheck={checkIn.check}
          onSwap={canEdit ? swap.open : undefined}
          onLockOuterScroll={onLock}
        />
      </View>
      <Text style={s.made}>{`${t.planPage.generatedAt(made)}${tips ? `\n${tips}` : ''}`}</Text>
      <DurationSheet visible={checkIn.isOpen} onSubmit={checkIn.submit} onCancel={checkIn.close} />
      <SwapSheet swap={swap} listTitles={listTitles} />
    </>
  );
}

/**
 * Serves two situations: a family without a child, and a member who is still waiting to be let in.
 * The hint gets true only for a manager who also sees the picture.
 */
function NoChild({ access, withArt }: { access: AccessRecord; withArt: boolean }) {
  const s = useStyles();
  const t = useStrings();
  return (
    <Card style={s.card}>
      {withArt && <EmptyStateArt kind="noChildProfile" />}
      <Text style={[s.body, withArt && s.centred]}>
        {access.pending ? t.pendingCardHint : t.noChildProfileHint(withArt && access.isManager)}
      </Text>
    </Card>
  );
}

function NoPlan({ childName, withArt }: { childName: string | null; withArt: boolean }) {
  const s = useStyles();
  const { planPage: t, byHand } = useStrings();
  const { evaluates } = useServiceOffers();
  // Both candidates are functions of the child's name, which may be null. The choice depends on
  // whether the service offers evaluation.
  const body = evaluates ? t.emptyBody : byHand.emptyPlan;
  return (
    <Card style={s.card}>
      {withArt && <EmptyStateArt kind="readingPlan" />}
      <Text accessibilityRole="header" style={[s.emptyTitle, withArt && s.centred]}>
        {t.emptyTitle}
      </Text>
      <Text style={[s.body, withArt && s.centred]}>{body(childName)}</Text>
    </Card>
  );
}

const useStyles = themedStyles((c) => ({
  page: { flex: 1, backgroundColor: c.ground },
  title: { ...Column, paddingBottom: 10 },
  content: { gap: 18, paddingTop: 4 },
  pinned: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    paddingVertical: 8,
    backgroundColor: c.ground,
  },
  made: {
    textAlign: 'center',
    fontFamily: Font.regular,
    fontSize: 12.5,
    lineHeight: 19,
    color: c.ink3,
  },
  card: { gap: 10 },
  emptyTitle: { fontFamily: Font.bold, fontSize: 18, lineHeight: 25, color: c.ink },
  body: { fontFamily: Font.regular, fontSize: 14, lineHeight: 22, color: c.ink2 },
  centred: { textAlign: 'center' },
}));
