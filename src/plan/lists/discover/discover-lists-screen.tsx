/*
 * Shows the official lists as a page that can be narrowed by child, topic and source. The screen
 * loads lists and children together and hands them to `Lists`, which holds the choices. On each
 * render `arrangeDiscover` turns these choices into the groups, the tabs and the count, so nothing
 * derived is stored. With all sources shown, the groups can be folded; a single source stands as a
 * plain grid.
 */
import { useState } from 'react';
import { ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { ageMonthsAt } from '@/lib/day';
import { toggled } from '@/lib/toggled';
import { listBookLists, type ListSummary } from '@/store/book-lists';
import { type Child, listChildren } from '@/store/children';
import { useLocalLoad } from '@/store/use-local-load';
import { BackButton } from '@/ui/back-button';
import { leavePage } from '@/ui/leave-page';
import { openRoute } from '@/ui/open-route';
import { useOptionSheet } from '@/ui/option-sheet';
import { PageState } from '@/ui/page-state';
import { Text } from '@/ui/text';
import { Column, Font, themedStyles, useCapsuleInset } from '@/ui/theme';
import { usePageAction } from '@/ui/use-page-action';
import { useReloadOnReturn } from '@/ui/use-reload-on-return';
import { useStrings } from '@/ui/use-strings';

import { listFitsMonths } from '../../list-parts/counts';
import { FoldingGroup, ListGridGroup, useGridCardWidth } from '../../list-parts/list-grid';
import { ListGridCard } from '../../list-parts/list-grid-card';
import { StatusTag } from '../../list-parts/list-pills';
import { FilterChips } from '../../list-parts/side-scroll';
import { facts, followerNames, isOfficial, listAges } from '../list-facts';
import { arrangeDiscover, tagsOf, type Wanted } from './arrange-discover';

async function load() {
  // The reads run side by side, and if either fails the whole load fails. The family's own lists
  // are dropped here, so the code below needn't tell the kinds apart.
  const [lists, children] = await Promise.all([listBookLists(), listChildren()]);
  return { lists: lists.filter(isOfficial), children };
}

/** All lists that the service recommends. */
export function DiscoverListsScreen() {
  const s = useStyles();
  const { bookLists: t, common, lanes } = useStrings();
  const insets = useSafeAreaInsets();
  const bottom = useCapsuleInset();
  const loaded = useLocalLoad(load);
  useReloadOnReturn(loaded.reload);
  usePageAction({
    key: 'discover-lists',
    label: common.back,
    icon: 'back',
    onPress: leavePage,
  });
  return (
    <View style={[s.page, { paddingTop: insets.top + 12 }]}>
      <View style={s.header}>
        <BackButton onPress={leavePage} />
        <Text accessibilityRole="header" numberOfLines={1} style={s.title}>
          {t.discover}
        </Text>
      </View>
      {loaded.data ? (
        <ScrollView
          contentContainerStyle={[s.content, { paddingBottom: 60 + bottom }]}
          showsVerticalScrollIndicator={false}
        >
          {loaded.data.lists.length > 0 ? (
            <Lists {...loaded.data} />
          ) : (
            <Text style={s.empty}>{lanes.shelfEmptyTitle}</Text>
          )}
        </ScrollView>
      ) : (
        <PageState of={loaded} embedded />
      )}
    </View>
  );
}

/**
 * Mounted only when there is at least one list. The choices live here and are lost when this
 * unmounts.
 */
function Lists({ lists, children }: { lists: ListSummary[]; children: readonly Child[] }) {
  const s = useStyles();
  const { bookLists: t, lanes } = useStrings();
  const options = useOptionSheet();
  // No cards are drawn until the layout of the view around the groups has given a width above 0.
  const [cardWidth, measure] = useGridCardWidth();
  const [childId, setChildId] = useState<string | null>(null);
  const [tag, setTag] = useState<Wanted['tag']>(null);
  const [tab, setTab] = useState<Wanted['tab']>('all');
  // Holds the origins of the unfolded groups. It is kept while a single source is shown, so the
  // groups are as they were on going back to all.
  const [expanded, setExpanded] = useState<ReadonlySet<string>>(new Set());

  // A child gets a chip only if at least one list fits their age, so choosing a child with no
  // topic set can't empty the page.
  const fitting = children
    .map(({ id, name, birthday }) => ({ id, name, months: ageMonthsAt(birthday) }))
    .filter(({ months }) => lists.some((list) => listFitsMonths(list, months)));
  // Looked up by id on each render, so a reload brings the child's fresh name and age. If the
  // child is no longer among those fitting, this is `undefined`, which turns the age filter off.
  const child = fitting.find(({ id }) => id === childId);
  // Taken from all lists, not from those shown, so the topics on offer stay the same whichever
  // child or source is chosen.
  const tags = tagsOf(lists);
  const shown = arrangeDiscover(lists, { months: child?.months, tag, tab });
  // Setting state while rendering makes React render again at once, before the children. It can't
  // loop, because `all` is answered with `all`. For example, if the tab is `award` and a topic
  // leaves lists of one source only, the tab becomes `all`, and it stays so after the topic is
  // cleared.
  if (shown.tab !== tab) setTab(shown.tab);

  const chooseTag = () =>
    options.show({
      title: t.genreBtn,
      maxHeightRatio: 0.6,
      options: tags.map((key) => ({
        key,
        label: t.tagLabels[key],
        selected: key === tag,
        // A press on the chosen topic clears it, as the sheet has no separate entry for none.
        onPress: () => setTag(key === tag ? null : key),
      })),
    });
  // The children come first, then a single chip that opens the topics. That chip is left out if no
  // list has a tag, since its sheet would be empty.
  const filters = [
    ...fitting.map(({ id, name }) => ({
      key: `kid:${id}`,
      label: t.groupFit(name),
      on: id === child?.id,
      variant: 'filter' as const,
      onPress: () => setChildId(id === child?.id ? null : id),
    })),
    ...(tags.length > 0
      ? [
          {
            key: 'tag',
            icon: 'tune' as const,
            label: tag ? t.tagLabels[tag] : t.genreBtn,
            on: tag !== null,
            variant: 'filter' as const,
            onPress: chooseTag,
          },
        ]
      : []),
  ];

  // The child's line takes precedence, even when a source is chosen too. The count is what remains
  // after all the filters, the tab included.
  const line = () => {
    if (child) return lanes.browseFitSub(child.name, shown.count);
    return shown.tab === 'all' ? lanes.browseSub(shown.count) : lanes.browseTabSub(shown.count);
  };
  return (
    <>
      <Text style={s.line}>{line()}</Text>
      {filters.length > 0 && (
        <View style={s.filters}>
          <FilterChips items={filters} />
        </View>
      )}
      {shown.origins.length > 1 && (
        <View style={filters.length > 0 ? s.tabs : s.filters}>
          <FilterChips
            items={(['all', ...shown.origins] as const).map((key) => ({
              key,
              label: key === 'all' ? lanes.tabAll : lanes.originChip[key],
              on: key === shown.tab,
              // Only sources with a fitting list have a tab, and the row needs at least two of
              // them. A tab pressed here therefore passes the check in `arrangeDiscover` and isn't
              // reset while the filters stay the same.
              onPress: () => setTab(key),
            }))}
          />
        </View>
      )}
      <View onLayout={measure}>
        {shown.groups.length === 0 && <Text style={s.empty}>{t.discoverEmpty}</Text>}
        {cardWidth > 0 &&
          shown.groups.map(({ origin, lists: own }) => {
            const title = lanes.originGroup[origin];
            // A function of the width, because the folding group takes it as its child in place of
            // finished cards. The plain grid gets the cards already built at the measured width.
            const cards = (width: number) =>
              own.map((list) => <ListCard key={list.id} list={list} width={width} />);
            return shown.tab === 'all' ? (
              <FoldingGroup
                key={origin}
                title={title}
                count={own.length}
                expanded={expanded.has(origin)}
                onToggle={() => setExpanded(toggled(expanded, origin))}
                cardWidth={cardWidth}
              >
                {cards}
              </FoldingGroup>
            ) : (
              <ListGridGroup key={origin} title={title} right={null}>
                {cards(cardWidth)}
              </ListGridGroup>
            );
          })}
      </View>
      {options.element}
    </>
  );
}

function ListCard({ list, width }: { list: ListSummary; width: number }) {
  const { bookLists: t } = useStrings();
  // Followers go before the star: a list that is both followed and starred shows only who follows
  // it. With neither, the slot is null.
  const slot = () => {
    if (list.followers.length > 0) {
      return <StatusTag tone="tint" label={t.following(followerNames(list, t))} />;
    }
    return list.starred ? <StatusTag tone="grey" label={t.savedLabel} /> : null;
  };
  // `listAges` gives null if either end of the age range is unknown, and `facts` leaves that part
  // out together with its separator.
  return (
    <ListGridCard
      list={list}
      width={width}
      meta={facts([
        t.factBooks(list.item_count),
        listAges(list, t),
        t.factHave(list.on_shelf_count),
      ])}
      slot={slot()}
      onPress={() => openRoute(`/list/${list.id}`)}
    />
  );
}

const useStyles = themedStyles((c) => ({
  page: { flex: 1, backgroundColor: c.ground },
  header: {
    ...Column,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    paddingBottom: 10,
  },
  title: { flex: 1, fontFamily: Font.bold, fontSize: 22, lineHeight: 30, color: c.ink },
  content: Column,
  line: { fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink3 },
  filters: { marginTop: 12 },
  tabs: { marginTop: 8 },
  empty: {
    marginTop: 40,
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 20,
    color: c.ink3,
    textAlign: 'center',
  },
}));
