/*
 * Renders the picker in which a tap on a list card reports a choice or its removal to the parent.
 * Chips set the tab and the age filter, `arrangePicker` turns them into sections and groups, and
 * `pickerLine` words the summary from the same view. The choice itself isn't held here: a tap
 * calls `onToggle`, and the card shows as selected once `followed` comes back changed. Skeletons
 * stand in until the data, the measured width and the sheet are ready.
 */
import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import Animated, { css, FadeOut } from 'react-native-reanimated';

import { toggled } from '@/lib/toggled';
import { type ListSummary } from '@/store/book-lists';
import { useSheetSettled } from '@/ui/bottom-sheet';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { listFitsMonths } from '../list-parts/counts';
import {
  FoldingGroup,
  ListGridGroup,
  NewListCard,
  useGridCardWidth,
} from '../list-parts/list-grid';
import { ListGridCard } from '../list-parts/list-grid-card';
import { DetailButton } from '../list-parts/list-pills';
import { FilterChips } from '../list-parts/side-scroll';
import { arrangePicker, listCardMeta, pickerLine, type PickerTab } from './picker-rules';
import { ChipSkeleton, GridSkeleton } from './picker-skeletons';

/**
 * Used by both the fade-in and the skeleton's fade-out, so that cards and placeholders cross over
 * at the same pace.
 */
const FADE_MS = 240;
const BLEED = 24;

const fadeIn = {
  animationName: css.keyframes({ from: { opacity: 0 }, to: { opacity: 1 } }),
  animationDuration: FADE_MS,
};

interface ListPickerProps {
  lists: ListSummary[];
  /** The child's age. */
  months: number | null;
  /**
   * Leaves this child out of the follower names on the cards. A change of id also resets the age
   * filter.
   */
  childId: string | null;
  /**
   * Without a name there is no age filter, whatever `months` says.
   */
  childName: string | null;
  /** The lists that the child will follow once the choice is saved. */
  followed: readonly string[];
  onToggle: (listId: string) => void;
  /** Called when the user wants to start a list. */
  onCreate?: () => void;
  onOpenList: (listId: string) => void;
  loading?: boolean;
}

/** All lists as cards. A tap on a card chooses the list for the child, or takes it off again. */
export function ListPicker(props: ListPickerProps) {
  const { lists, months, childId, childName, followed, loading = false } = props;
  const s = useStyles();
  const t = useStrings();
  const { sheet } = useColors();
  const settled = useSheetSettled();
  const [cardWidth, measure] = useGridCardWidth();
  const [tab, setTab] = useState<PickerTab>('all');
  const [expanded, setExpanded] = useState<ReadonlySet<string>>(new Set());
  // Latches to true once loading has been seen and never goes back. The chips therefore fade in
  // only after a skeleton, and stand there at once when the lists were loaded from the start.
  const [wasLoading, setWasLoading] = useState(loading);
  if (loading && !wasLoading) setWasLoading(true);

  // Requires a fitting official list, so that turning the filter on can't empty every official
  // group.
  const canFit =
    !!childName && lists.some((list) => list.kind === 'official' && listFitsMonths(list, months));
  // Keeps the `canFit` and `childId` that the choice was made for. When either changes, the filter
  // returns to its default, so a filter switched off for one child doesn't stay off for the next.
  const [filter, setFilter] = useState({ canFit, childId, on: canFit });
  // Set during render rather than in an effect, so React renders again before showing the old
  // choice. The comparison stops the loop.
  if (filter.canFit !== canFit || filter.childId !== childId)
    setFilter({ canFit, childId, on: canFit });
  const fits = canFit && filter.on;

  // Remembers which lists were starred at first. Otherwise the card of a list that gets its star in
  // the meantime would move away from under the finger.
  const [savedIds, setSavedIds] = useState<ReadonlySet<string> | null>(null);
  // Runs once, on the first render that has lists and isn't loading. An empty list set leaves it
  // null, so lists that arrive later are still recorded.
  if (!savedIds && !loading && lists.length > 0)
    setSavedIds(new Set(lists.filter(({ starred }) => starred).map(({ id }) => id)));
  // The current star counts only while there is no snapshot. Afterwards `has` gives false for a
  // newly starred list, and `??` keeps that false.
  const isSaved = (list: ListSummary) => savedIds?.has(list.id) ?? list.starred;

  const view = { lists, months, fits, tab, isSaved };
  const shown = arrangePicker(view);
  // `arrangePicker` falls back to 'all' when the chosen origin has no list left, for example after
  // the filter is turned on. Storing the result ends the correction, because 'all' comes back
  // unchanged.
  if (shown.tab !== tab) setTab(shown.tab);

  const card = (list: ListSummary, width: number) => (
    <ListGridCard
      key={list.id}
      list={list}
      width={width}
      meta={listCardMeta(list, { childId, hidesAge: fits && listFitsMonths(list, months) }, t)}
      selected={followed.includes(list.id)}
      slot={<DetailButton onPress={() => props.onOpenList(list.id)} />}
      onPress={() => props.onToggle(list.id)}
    />
  );
  // `key` is what `expanded` stores, so each section folds on its own. An empty section has no
  // number in its title, but still offers the card for a new list if `onCreate` is given.
  const section = (key: string, name: string, own: ListSummary[], onCreate?: () => void) => (
    <FoldingGroup
      title={own.length > 0 ? `${name} · ${own.length}` : name}
      count={own.length}
      expanded={expanded.has(key)}
      onToggle={() => setExpanded(toggled(expanded, key))}
      cardWidth={cardWidth}
      bleed={BLEED}
    >
      {(width) => (
        <>
          {own.map((list) => card(list, width))}
          {onCreate && <NewListCard width={width} onPress={onCreate} />}
        </>
      )}
    </FoldingGroup>
  );

  // The cards need a measured width, and also wait for the sheet to settle. The chips above wait
  // for `loading` alone.
  const ready = !loading && cardWidth > 0 && settled;
  const { sections } = shown;
  return (
    <View onLayout={measure}>
      {loading ? (
        <ChipSkeleton withFilter={!!childName && months !== null} />
      ) : (
        <Fading enabled={wasLoading}>
          <FilterChips
            bleed={BLEED}
            fadeColor={sheet}
            items={[
              ...(canFit
                ? [
                    {
                      key: 'fit',
                      label: t.bookLists.groupFit(childName),
                      on: fits,
                      variant: 'filter' as const,
                      divider: true,
                      onPress: () => setFilter({ ...filter, on: !fits }),
                    },
                  ]
                : []),
              ...(['all', 'family', ...shown.origins] as const).map((key) => ({
                key,
                label: key === 'all' ? t.lanes.tabAll : t.lanes.originChip[key],
                on: shown.tab === key,
                onPress: () => setTab(key),
              })),
            ]}
          />
          <Text style={s.line}>{pickerLine(view, shown.tab, followed, childName, t.lanes)}</Text>
        </Fading>
      )}
      {ready ? (
        <Fading enabled>
          {sections && section('created', t.lanes.mineBuilt, sections.created, props.onCreate)}
          {sections &&
            sections.saved.length > 0 &&
            section('starred', t.bookLists.mineStarred, sections.saved)}
          {shown.groups.map((group) => (
            <ListGridGroup
              key={group.origin}
              title={t.lanes.originGroup[group.origin]}
              right={null}
            >
              {group.lists.map((list) => card(list, cardWidth))}
            </ListGridGroup>
          ))}
          {!sections && shown.groups.length === 0 && (
            <Text style={s.empty}>{t.bookLists.discoverEmpty}</Text>
          )}
        </Fading>
      ) : (
        <Animated.View exiting={FadeOut.duration(FADE_MS)} style={s.skeleton}>
          <GridSkeleton />
        </Animated.View>
      )}
    </View>
  );
}

/**
 * The wrapper stays when `enabled` is false and merely gets no animation.
 */
const Fading = ({ enabled, children }: { enabled: boolean; children: ReactNode }) => (
  <Animated.View style={enabled && fadeIn}>{children}</Animated.View>
);

const useStyles = themedStyles((c) => ({
  line: {
    marginTop: 10,
    fontFamily: Font.regular,
    fontSize: 12.5,
    lineHeight: 18,
    color: c.ink3,
  },
  empty: {
    marginVertical: 48,
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 20,
    color: c.ink3,
    textAlign: 'center',
  },
  skeleton: { pointerEvents: 'none' },
}));
