/*
 * Draws the page of what a family has contributed. The scope epoch is the key of PageOfFamily, so
 * a new epoch mounts the page afresh and drops its state. PageOfFamily takes everything from one
 * call of useContributionPages and hands that result down, so the hero, the filter bar, the rows
 * and the pull-down refresh agree on page, filter and waiting state. Everything below the title
 * sits in one FlatList: AboveList is its header, the filter bar its first entry, and the
 * contributions follow.
 */
import { type Href, router } from 'expo-router';
import { useRef, useState } from 'react';
import { ActivityIndicator, FlatList, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { scopeEpoch } from '@/lib/scope';
import { useSignal } from '@/lib/signal';
import { useLocalLoad } from '@/store/use-local-load';
import { SubPageHeader } from '@/ui/rows/sub-page-header';
import { usePullDown } from '@/ui/pull-down';
import { leavePageOr } from '@/ui/leave-page';
import { Text } from '@/ui/text';
import { Column, Font, Space, themedStyles, useCapsuleInset, useColors } from '@/ui/theme';
import { usePageAction } from '@/ui/use-page-action';
import { useStrings } from '@/ui/use-strings';

import { ContribBadgesCard } from '../contribution-badges/contrib-badges-card';
import { recentContrib, withTitles } from '../contribution-badges/rules';
import { useFamilyBadges } from '../contribution-badges/use-family-badges';
import { ContributionCard } from './contribution-card';
import { CountGrid, FamilyHero } from './family-hero';
import { FilterBar } from './filter-bar';
import { NameCard } from './name-card';
import { NothingGiven } from './nothing-given';
import { loadPeople, ownNickname } from './people';
import { type ContributionRow, toRows } from './rows';
import { useContributionPages } from './use-pages';

const ROW_GAP = 12;

const leave = () => leavePageOr('/(tabs)/settings');

/** What the user and the family have given to the catalogue that all families share. */
export const ContributionsScreen = () => <PageOfFamily key={useSignal(scopeEpoch)} />;

function PageOfFamily() {
  const s = useStyles();
  const t = useStrings();
  const insets = useSafeAreaInsets();
  const pages = useContributionPages();
  const { page, filter, failed } = pages;
  // Emptiness is claimed only for a loaded, unfiltered page. An empty result under 'pending' says
  // nothing about the other contributions, and the user still needs the bar to get back to 'all'.
  // A page with no items but counts for one kind isn't empty either. Until the page has loaded
  // this is false, so the page action starts out as back.
  const isEmpty =
    !!page &&
    !failed &&
    filter === 'all' &&
    page.items.length === 0 &&
    Object.keys(page.family.counts).length === 0;
  // The result has two ends: around goes to the view that wraps the list, list(0) to the FlatList
  // itself.
  const pull = usePullDown(pages.refresh);
  usePageAction({
    key: 'contributions',
    ...(isEmpty
      ? {
          label: t.contrib.startAction,
          icon: 'scan',
          onPress: () => router.push('/scan?mode=read' as Href),
        }
      : { label: t.common.back, icon: 'back', onPress: leave }),
  });
  return (
    <View style={[s.page, { paddingTop: insets.top + 10 }]}>
      <View style={s.head}>
        <SubPageHeader title={t.contrib.pageTitle} onBack={leave} />
      </View>
      <View style={s.fill} {...pull.around}>
        <ContributionList pages={pages} isEmpty={isEmpty} pull={pull.list(0)} />
      </View>
    </View>
  );
}

interface ContributionListProps {
  pages: ReturnType<typeof useContributionPages>;
  isEmpty: boolean;
  /**
   * Spread into the FlatList ahead of its own props, so a prop of the same name that is written
   * there wins.
   */
  pull: object;
}

/**
 * The bar is an entry of the list because FlatList can only make its own children stick. The
 * literal 'filter' also serves as its key, next to the ids of the items.
 */
type Entry = 'filter' | ContributionRow;

function ContributionList({ pages, isEmpty, pull }: ContributionListProps) {
  const s = useStyles();
  const { contrib: t } = useStrings();
  const inset = useCapsuleInset();
  const { page, filter, failed, waits, choose, loadMore } = pages;
  const list = useRef<FlatList<Entry>>(null);
  // A ref and not state, since it changes with every scroll event and is read only when a filter
  // is chosen. With 500 above the bar, a list scrolled to 900 jumps back to 500, while one at 200
  // stays where it is.
  const scrolled = useRef(0);
  // Measured height of the header, 0 until its first layout. It changes when the hero or the
  // badges arrive, and both the jump and the minimum height follow it.
  const [above, setAbove] = useState(0);
  // Visible height of the list. With 500 above and a height of 700, the content is at least 1200
  // high and can be scrolled by 500. As long as this is 0, no minimum is set.
  const [height, setHeight] = useState(0);

  // Doesn't depend on there being rows: a filter that finds nothing keeps its bar, so another one
  // can be chosen.
  const hasList = !!page && !isEmpty;
  // Items sent in one batch are merged, so there can be fewer rows than page.items.
  const rows = page ? toRows(page.items) : [];
  const entries: Entry[] = hasList ? ['filter', ...rows] : [];
  // Speaks only for the rows. Before the first page it stays silent, because AboveList already
  // shows the spinner or the failure. With rows, it shows nothing but the wait for more. Without
  // rows, a running filter change comes before the texts, so that "none" isn't claimed too early.
  const footer = () => {
    if (!hasList) return null;
    if (rows.length > 0) return waits === 'more' ? <Spinner /> : null;
    if (waits === 'filter') return <Spinner />;
    return <Text style={s.note}>{failed ? t.loadFailed : t.filterNone}</Text>;
  };
  return (
    <FlatList
      ref={list}
      {...pull}
      data={entries}
      keyExtractor={(entry) => (entry === 'filter' ? entry : entry.item.id)}
      renderItem={({ item: entry }) =>
        entry === 'filter' ? (
          <FilterBar
            filter={filter}
            pending={page?.mine.pending ?? 0}
            onChoose={(next) => {
              // The new rows are shown from the first one on, with the bar still at the top of the
              // screen.
              if (scrolled.current > above)
                list.current?.scrollToOffset({ offset: above, animated: false });
              choose(next);
            }}
          />
        ) : (
          <View style={s.row}>
            <ContributionCard row={entry} />
          </View>
        )
      }
      stickyHeaderIndices={hasList ? [1] : undefined}
      ListHeaderComponent={
        <View onLayout={({ nativeEvent }) => setAbove(nativeEvent.layout.height)}>
          <AboveList pages={pages} isEmpty={isEmpty} />
        </View>
      }
      ListFooterComponent={footer()}
      onEndReached={() => void loadMore()}
      onEndReachedThreshold={0.5}
      scrollEventThrottle={16}
      onScroll={({ nativeEvent }) => (scrolled.current = nativeEvent.contentOffset.y)}
      onLayout={({ nativeEvent }) => setHeight(nativeEvent.layout.height)}
      contentContainerStyle={[
        s.content,
        { paddingBottom: 40 + inset },
        // Without this, a short list could not be scrolled far enough to bring the bar to the top.
        hasList && height > 0 && { minHeight: above + height },
      ]}
    />
  );
}

/**
 * Has three shapes: a spinner or failure text without a page, the first steps for an empty family,
 * and otherwise the hero with its cards. A refresh puts its spinner on top of the latter two and
 * leaves the content in place.
 */
function AboveList({ pages, isEmpty }: Pick<ContributionListProps, 'pages' | 'isEmpty'>) {
  const s = useStyles();
  const { contrib: t } = useStrings();
  const { page, failed, waits } = pages;
  // Empty until the local load has an answer, so the hero and the name card must cope with missing
  // people.
  const people = useLocalLoad(loadPeople).data ?? {};
  // Preferred over the badges that came with the page, which fill in until this has data. If the
  // page has none either, the card gets an empty list.
  const badges = useFamilyBadges(true).data;
  // A failure replaces the content only if there is no page. With one loaded, the old content
  // stays up.
  if (!page) return failed ? <Text style={s.note}>{t.loadFailed}</Text> : <Spinner />;
  const refreshing = waits === 'refresh' && <Spinner />;
  if (isEmpty) {
    return (
      <>
        {refreshing}
        <NothingGiven />
      </>
    );
  }
  return (
    <View style={s.above}>
      {refreshing}
      <FamilyHero family={page.family} people={people} />
      <ContribBadgesCard
        list={badges ? recentContrib(badges) : withTitles(page.family.badges ?? [])}
        onPress={() => router.push('/milestones?who=me' as Href)}
      />
      <CountGrid family={page.family} />
      <NameCard nickname={ownNickname(people)} />
      <View style={s.mine}>
        <Text accessibilityRole="header" style={s.heading}>
          {t.mineSection}
        </Text>
        {page.mine.reach > 0 && <Text style={s.reach}>{t.mineReach(page.mine.reach)}</Text>}
      </View>
    </View>
  );
}

function Spinner() {
  const s = useStyles();
  const { accent } = useColors();
  return <ActivityIndicator color={accent} style={s.spinner} />;
}

/**
 * The head and the list content both take Column, which keeps the title in line with the rows.
 */
const useStyles = themedStyles((c) => ({
  page: { flex: 1, backgroundColor: c.ground },
  head: { ...Column, paddingBottom: 12 },
  fill: { flex: 1 },
  content: { ...Column, paddingTop: 4 },
  above: { gap: Space.cardGap },
  row: { paddingBottom: ROW_GAP },
  mine: {
    flexDirection: 'row',
    alignItems: 'baseline',
    justifyContent: 'space-between',
    marginTop: 8,
  },
  heading: { fontFamily: Font.bold, fontSize: 17, lineHeight: 23, color: c.ink },
  reach: { fontFamily: Font.medium, fontSize: 12, lineHeight: 17, color: c.accentText },
  note: {
    paddingVertical: 40,
    fontFamily: Font.medium,
    fontSize: 14,
    lineHeight: 21,
    color: c.ink3,
    textAlign: 'center',
  },
  spinner: { paddingVertical: 24 },
}));
