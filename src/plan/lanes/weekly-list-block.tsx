/*
 * Draws one card with a row for each followed list: its title, a line about this week, and the
 * child's progress. The lanes are loaded here, while the week's numbers come from the parent as
 * props, so a changed plan alters the week line without needing a load. Where books are missing
 * that nobody has wished for, an editor gets a pill that opens the missing sheet, and changes made
 * there load the lanes again.
 */
import { View } from 'react-native';

import { type ListSummary } from '@/store/book-lists';
import { type UiStrings } from '@/strings';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { ListLegend, ListProgressBar } from '../list-parts/list-progress';
import { FollowedBlock, LaneTitle, PillLink } from './block-parts';
import { type ListLane, weeklyNext } from './list-lane';
import { loadListLanes } from './load-lanes';
import { useKeptLoad } from './use-kept-load';
import { useMissingSheet } from './use-missing-sheet';

interface WeeklyListBlockProps {
  childId: string;
  lists: ListSummary[];
  /**
   * Handed to `weeklyNext`, which picks the item whose title the week line names.
   */
  planBookIds: ReadonlySet<string>;
  /** How many of the week's books come from each list. */
  listCounts: ReadonlyMap<string, number>;
  /**
   * With 0, the week line says that the list just shows progress.
   */
  perWeek: number;
  canEdit: boolean;
  onManage: () => void;
  reloadKey: number;
}

/** Shows for each followed list how many of the week's books it adds, and how far the child is. */
export function WeeklyListBlock(props: WeeklyListBlockProps) {
  const { childId, lists, canEdit, onManage } = props;
  const s = useStyles();
  const t = useStrings();
  const { data: lanes, reload } = useKeptLoad(
    () => loadListLanes(childId, lists),
    childId,
    props.reloadKey,
  );
  const missing = useMissingSheet(childId, reload);
  // Covers both lanes that aren't loaded yet and a child without lists. It has to follow the hooks
  // above.
  if (!lanes?.length) return null;
  return (
    <FollowedBlock onManage={canEdit ? onManage : null}>
      <View style={s.card}>
        {lanes.map((lane, no) => {
          // The pill states the number of missing books, so the legend leaves that number out
          // while the pill is there. With 4 missing and none unwished there is no pill, and the
          // legend shows the 4.
          const offers = canEdit && lane.missingUnwished > 0;
          return (
            <View key={lane.list.id} style={[s.row, no > 0 && s.line]}>
              <LaneTitle list={lane.list} />
              <Text numberOfLines={1} style={s.week}>
                {weekLine(lane, props, t)}
              </Text>
              <ListProgressBar counts={lane.counts} height={6} />
              <ListLegend counts={lane.counts} withMissing={!offers} />
              {offers && (
                <PillLink
                  label={t.bookLists.missPill(lane.counts.missing)}
                  onPress={() => missing.open(lane.list)}
                />
              )}
            </View>
          );
        })}
      </View>
      {missing.sheet}
    </FollowedBlock>
  );
}

/**
 * The order of the checks matters: a week without books comes first, so an empty shelf isn't
 * mentioned when nothing is planned anyway.
 */
function weekLine(
  { list, items, onShelf }: ListLane,
  { perWeek, planBookIds, listCounts }: WeeklyListBlockProps,
  { lanes: t }: UiStrings,
): string {
  if (perWeek === 0) return t.progressOnly;
  if (onShelf === 0) return t.weekNoneAtHome;
  // A list that adds nothing this week may have no entry in the map and counts as 0. If
  // `weeklyNext` finds no item, the title is undefined and the string function has to cope with
  // that.
  return t.weekLine(listCounts.get(list.id) ?? 0, weeklyNext(items, planBookIds)?.title);
}

/**
 * The rows carry the vertical padding, so the separator line between two rows has 14 of space on
 * both sides.
 */
const useStyles = themedStyles((c, shadows) => ({
  card: {
    paddingHorizontal: 16,
    borderRadius: Radius.card,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  row: { gap: 8, paddingVertical: 14 },
  line: { borderTopWidth: 1, borderTopColor: c.line },
  week: { fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink2 },
}));
