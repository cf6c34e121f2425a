/*
 * Shows reading statistics for one child, or for several side by side. The outer component loads
 * the data and decides between the two modes; `Findings` then derives a report or a comparison
 * from it and turns that into cards. Which sections exist is decided from the whole history, while
 * the cards follow the chosen time range. Nearly everything is recomputed at render from the
 * loaded data and a few choices, so there are no derived copies to keep in step.
 */
import { router, useLocalSearchParams, useNavigation } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { ScrollView, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useMyAccess } from '@/api/access';
import { setCurrentChildId } from '@/api/current-child';
import { scopeEpoch } from '@/lib/scope';
import { useSignal } from '@/lib/signal';
import { leavePageOr } from '@/ui/leave-page';
import { BackButton } from '@/ui/back-button';
import { ChildSwitcher } from '@/ui/child-switcher';
import { ChipScroll } from '@/ui/chip-scroll';
import { FitText } from '@/ui/fit-text';
import { FocusFadeIn } from '@/ui/focus-fade-in';
import { backToTabs } from '@/ui/navigation';
import { openRoute } from '@/ui/open-route';
import { useOptionSheet } from '@/ui/option-sheet';
import { PageState } from '@/ui/page-state';
import { useSwipeTabs } from '@/ui/swipes';
import { Text } from '@/ui/text';
import { Column, Font, Space, themedStyles, useCapsuleInset, useColors } from '@/ui/theme';
import { useBackToTop } from '@/ui/use-back-to-top';
import { usePageAction } from '@/ui/use-page-action';
import { useStrings, useUiLang } from '@/ui/use-strings';

import {
  compareAvailable,
  type CompareMember,
  computeCompare,
  defaultPicks,
} from '../figures/compare';
import { analyticsUnlocked } from '../figures/days';
import { GATE, RANGE_KEYS, type RangeKey } from '../figures/limits';
import { computeReport, unreadCountOf } from '../figures/report';
import { MemberChip } from '../kit/compare-charts';
import { compareCards, type Section } from './compare-cards';
import { contentCards } from './content-cards';
import { Controls } from './controls';
import { HelpSheet } from './help-sheet';
import { NotEnoughCard } from './not-enough-card';
import { rhythmCards } from './rhythm-cards';
import { useSectionStyles } from './section-styles';
import { AnalyticsShareSheet } from './share-sheet';
import { tasteCards } from './taste-cards';
import { type Insights, useInsights } from './use-insights';
import { useSection } from './use-section';

/**
 * Stands in the child switcher's list beside real child ids, so it must never equal one of them.
 * It also marks the comparison in the key that fades the page.
 */
const COMPARE = '__compare__';

/**
 * Shared by the back button and the capsule, so both lead to the same place.
 */
const leave = () => leavePageOr('/(tabs)/logs');
const openBook = (bookId: string) => openRoute(`/book/${bookId}`);

/** What a child's reading shows, or several children side by side. */
export const AnalyticsScreen = () => <InsightsOfFamily key={useSignal(scopeEpoch)} />;

function InsightsOfFamily() {
  const s = useStyles();
  const { analytics: t } = useStrings();
  const { top } = useSafeAreaInsets();
  const { compare } = useLocalSearchParams<{ compare?: string }>();
  const load = useInsights();
  const { data } = load;
  // The route's parameter only sets the first value; after that the user's choice counts. The wish
  // is kept apart from `isComparing` because the data may not be there yet: a link with
  // `compare=1` takes effect as soon as the loaded members allow a comparison, and until then a
  // single child is shown.
  const [wantsCompare, setWantsCompare] = useState(compare === '1');
  const canCompare = !!data?.compare && compareAvailable(data.compare.members);
  const isComparing = wantsCompare && canCompare;
  // Runs before the data has arrived, too. The count is then 0, which makes the capsule a way
  // back.
  useUnreadAction(data ? unreadCountOf(data.input) : 0);

  // The comparison isn't a child and must not be stored as the current one. Choosing a child ends
  // the comparison and changes the current child for the whole app, not just for this page.
  // Nothing waits for that to finish.
  const choose = (id: string) => {
    setWantsCompare(id === COMPARE);
    if (id !== COMPARE) void setCurrentChildId(id);
  };
  return (
    <View style={[s.page, { paddingTop: top + 10 }]}>
      <View style={s.head}>
        <BackButton onPress={leave} />
        <View accessibilityRole="header" style={s.fill}>
          <FitText size={20} least={0.7} style={s.title}>
            {t.title}
          </FitText>
        </View>
        <ChildSwitcher
          currentId={isComparing ? COMPARE : (data?.childId ?? null)}
          extraOption={canCompare ? { id: COMPARE, label: t.compareOption } : undefined}
          onSelect={choose}
        >
          {data?.children ?? []}
        </ChildSwitcher>
      </View>
      {data ? (
        <Findings
          data={data}
          canCompare={canCompare}
          isComparing={isComparing}
          onCompare={() => setWantsCompare(true)}
        />
      ) : (
        <PageState of={load} embedded />
      )}
    </View>
  );
}

/** The capsule leads to the books that are still unread, or back if there are none. */
function useUnreadAction(unread: number): void {
  const { common, analytics } = useStrings();
  const { pending } = useMyAccess();
  // A member who still waits for approval gets the way back as well, even if books are counted as
  // unread.
  usePageAction({
    key: 'analytics',
    ...(pending || unread === 0
      ? { label: common.back, icon: 'back', onPress: leave }
      : {
          label: analytics.actionUnread,
          icon: 'book',
          // Goes back to the tabs with the filter in the route, so the shelf opens on the unread
          // books.
          onPress: () => backToTabs(router, '/(tabs)?filter=unread'),
        }),
  });
}

interface FindingsProps {
  data: Insights;
  canCompare: boolean;
  isComparing: boolean;
  onCompare: () => void;
}

function Findings({ data, canCompare, isComparing, onCompare }: FindingsProps) {
  const s = useStyles();
  const c = useColors();
  const cardStyles = useSectionStyles();
  const t = useStrings();
  const uiLang = useUiLang();
  const bottom = useCapsuleInset();
  const rangeSheet = useOptionSheet();
  // One value for three sheets, so two of them can't be open at once.
  const [open, setOpen] = useState<'abilities' | 'slots' | 'share' | null>(null);
  // Taste keeps a range of its own, which starts with the whole history, while the other sections
  // share one that starts at `d90`. Changing one leaves the other alone. `rangeOf` picks between
  // them.
  const [range, setRange] = useState<RangeKey>('d90');
  const [tasteRange, setTasteRange] = useState<RangeKey>('all');
  const { input, childId } = data;
  const members = data.compare?.members ?? [];
  const { picks, toggle } = usePicks(members);

  const isUnlocked = analyticsUnlocked(input.logs);
  // The assertion holds because `isComparing` implies `canCompare`, which requires `data.compare`.
  // From here on, a non-null `picked` means comparison mode. The filter keeps the order of
  // `members`.
  const picked = isComparing
    ? { ...data.compare!, members: members.filter(({ child }) => picks.includes(child.id)) }
    : null;
  // Computed over the whole history on purpose: with the shown range, a short one without data
  // could make a section vanish, and its tab with it. The second call is skipped while comparing,
  // and also when there are too few logs for a report.
  const offered = offeredSections(
    picked && computeCompare(picked, 'all'),
    isUnlocked && !picked ? computeReport(input, 'all', uiLang) : null,
  );
  // Two values come back: `selected` feeds the controls, and `displayed` the cards and the scroll
  // position. Keep them apart, as the cards fade when the section changes.
  const section = useSection(offered);
  const scroll = useRef<ScrollView>(null);
  useBackToTop(section.displayed, () => scroll.current?.scrollTo({ y: 0, animated: false }));
  // With the starting values, taste gives `all` and rhythm gives `d90`. In a comparison the answer
  // is `range` for every section.
  const rangeOf = (of: Section) => (of === 'taste' && !isComparing ? tasteRange : range);
  const shownRange = rangeOf(section.displayed);
  // A comparison has its controls even if the current child has too few logs for a report.
  const hasControls = isUnlocked || isComparing;
  const swipes = useSwipeTabs({
    enabled: hasControls && offered.length > 1,
    onNext: section.next,
    onPrev: section.previous,
  });
  // Without controls there are no sections to swipe through, so the system's back gesture may stay
  // on.
  useBackSwipe(!hasControls || section.isFirst);

  // At most one of `report` and `comparison` is set, since the first needs `picked` to be null and
  // the second needs it to be there.
  const report = isUnlocked && !picked ? computeReport(input, shownRange, uiLang) : null;
  const comparison = picked && computeCompare(picked, shownRange);
  // An empty list has two meanings. With controls it says that the chosen range holds nothing, and
  // a line of text appears instead. Without them there is no report at all, and `NotEnoughCard`
  // takes the place of the cards.
  const cards = () => {
    if (picked)
      return comparison
        ? compareCards(c, cardStyles, comparison, picked, section.displayed, t, uiLang, openBook)
        : [];
    if (!report) return [];
    if (section.displayed === 'rhythm')
      return rhythmCards(c, cardStyles, report, t, () => setOpen('slots'));
    return section.displayed === 'taste'
      ? tasteCards(c, cardStyles, report, t, input.child)
      : contentCards(c, cardStyles, report, t, input.child, openBook, () => setOpen('abilities'));
  };
  const shown = cards();

  // Reads and writes the range of the selected section, not the displayed one, to agree with what
  // the controls show. The condition when a range is stored must match the one in `rangeOf`;
  // otherwise the sheet would mark one range and change another.
  const chooseRange = () =>
    rangeSheet.show({
      title: t.analytics.rangeTitle,
      options: RANGE_KEYS.map((key) => ({
        label: t.analytics.ranges[key],
        selected: key === rangeOf(section.selected),
        onPress: () =>
          section.selected === 'taste' && !isComparing ? setTasteRange(key) : setRange(key),
      })),
    });
  // Children other than the current one who have at least one log. They are named on the card for
  // too few logs, but only if a comparison is possible.
  const others = members.filter(({ child, logs }) => child.id !== childId && logs.length > 0);
  return (
    <View style={s.fill} {...swipes}>
      {hasControls && (
        <View style={s.controls}>
          <Controls
            sections={offered}
            selected={section.selected}
            onSelect={section.select}
            range={rangeOf(section.selected)}
            onRange={chooseRange}
            onShare={() => setOpen('share')}
          />
          {isComparing && members.length > 2 && (
            <ChipScroll ownSwipe>
              {members.map(({ child }) => {
                // The place among the picks is also the chip's colour, so colours move up when an
                // earlier child is removed: with A, B and C picked, B has colour 1, and 0 once A
                // is gone. A child who isn't picked gets no colour, and its chip is disabled while
                // the picks are full. With just two members there is nothing to choose, so no
                // chips are shown.
                const at = picks.indexOf(child.id);
                return (
                  <MemberChip
                    key={child.id}
                    name={child.name}
                    colorIndex={at < 0 ? null : at}
                    disabled={at < 0 && picks.length >= GATE.compareMax}
                    onPress={() => toggle(child.id)}
                  />
                );
              })}
            </ChipScroll>
          )}
        </View>
      )}
      <FocusFadeIn
        fadeKey={`${isComparing ? `${COMPARE}:${picks.join()}` : childId}:${shownRange}`}
      >
        <ScrollView ref={scroll} contentContainerStyle={[s.content, { paddingBottom: bottom }]}>
          <Animated.View style={[s.cards, section.fade]}>
            {hasControls ? (
              shown
            ) : (
              <NotEnoughCard
                name={input.child?.name ?? null}
                others={canCompare ? others.map(({ child }) => child.name) : []}
                onCompare={onCompare}
              />
            )}
            {hasControls && shown.length === 0 && (
              <Text style={s.empty}>{t.analytics.rangeEmpty}</Text>
            )}
          </Animated.View>
        </ScrollView>
      </FocusFadeIn>
      {rangeSheet.element}
      <HelpSheet
        visible={open === 'abilities'}
        onClose={() => setOpen(null)}
        title={t.analytics.abilitiesHelpTitle}
        body={t.analytics.abilitiesHelpBody}
      />
      <HelpSheet
        visible={open === 'slots'}
        onClose={() => setOpen(null)}
        title={t.analytics.slotsHelpTitle}
        body={t.analytics.slotsHelpBody}
      />
      <AnalyticsShareSheet
        visible={open === 'share'}
        onClose={() => setOpen(null)}
        uiLang={uiLang}
        single={isUnlocked && !isComparing ? { input, range } : null}
        compare={isComparing ? { input: data.compare!, picks, range } : null}
      />
    </View>
  );
}

/** The two to four children to compare, in the order of `members`. */
function usePicks(members: CompareMember[]) {
  const [chosen, setChosen] = useState<string[]>([]);
  // Going through `members` puts the choice in their order and drops children who are no longer
  // there. If fewer than two remain, as at the start, the default picks apply, and `chosen` itself
  // is left as it was.
  const own = members.map(({ child }) => child.id).filter((id) => chosen.includes(id));
  const picks = own.length < 2 ? defaultPicks(members) : own;
  // Works from `picks`, so the first tap builds on the defaults. If they are A and B, a tap on C
  // stores A, B, C, and a tap on A then leaves B and C. Another tap on B does nothing, because a
  // comparison needs two. When the picks are full, `slice` cuts off the child just added.
  const toggle = (id: string) => {
    if (!picks.includes(id)) setChosen([...picks, id].slice(0, GATE.compareMax));
    else if (picks.length > 2) setChosen(picks.filter((other) => other !== id));
  };
  return { picks, toggle };
}

/**
 * Rhythm is offered in any case and comes first, so the list is never empty, even if both
 * arguments are null. Taste depends on the report alone and so can't appear in a comparison.
 */
function offeredSections(
  comparison: ReturnType<typeof computeCompare>,
  report: ReturnType<typeof computeReport>,
): Section[] {
  // One card with something to show is enough. For a comparison, that is either languages or
  // usage.
  const hasContent = comparison
    ? !!comparison.lang || !!comparison.usage
    : !!report && Object.values(report.content).some((card) => card);
  return [
    'rhythm',
    ...(hasContent ? (['content'] as const) : []),
    ...(report?.tasteUnlocked ? (['taste'] as const) : []),
  ];
}

/**
 * Only on the first section does a swipe to the right leave the page. On the others it leads to the
 * section before.
 */
function useBackSwipe(enabled: boolean): void {
  const navigation = useNavigation();
  // Options belong to the navigator, so they are set in an effect and not while rendering. It runs
  // again when `enabled` changes, that is, when the user moves to or from the first section.
  useEffect(() => navigation.setOptions({ gestureEnabled: enabled }), [navigation, enabled]);
}

/**
 * The content's bottom padding is missing here because it comes from `useCapsuleInset` at render,
 * which leaves room for the capsule.
 */
const useStyles = themedStyles((c) => ({
  page: { flex: 1, backgroundColor: c.ground },
  fill: { flex: 1 },
  head: {
    ...Column,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingBottom: 12,
  },
  title: { fontFamily: Font.bold, lineHeight: 28, color: c.ink },
  controls: { ...Column, gap: 12, paddingBottom: 12 },
  content: { ...Column, flexGrow: 1, paddingTop: 2 },
  cards: { gap: Space.cardGap },
  empty: {
    paddingVertical: 60,
    paddingHorizontal: 20,
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 22,
    color: c.ink3,
    textAlign: 'center',
  },
}));
