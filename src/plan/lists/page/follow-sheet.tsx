/*
 * Shows a bottom sheet with a checkbox row for each child and hands the complete set of ticked
 * children to `onSave`. A tick has two sources: the entry in `chosen` if there is one, otherwise
 * whether the child follows the list now. Opening the sheet fills `chosen` anew, so taps from a
 * cancelled visit don't come back. The sheet itself stores nothing; saving and closing are up to
 * its caller.
 */
import { useState } from 'react';
import { Pressable, View } from 'react-native';

import { ageMonthsAt } from '@/lib/day';
import { useOnOpen } from '@/lib/use-on-open';
import { type ListSummary } from '@/store/book-lists';
import { type Child } from '@/store/children';
import { Avatar } from '@/ui/avatar';
import { BottomSheet } from '@/ui/bottom-sheet';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { listFitsMonths, listTooOld } from '../../list-parts/counts';
import { Tick } from '../../tick';
import { facts, listAges } from '../list-facts';
import { type ListPage } from './list-page';

interface FollowSheetProps {
  visible: boolean;
  list: ListSummary;
  kids: readonly Child[];
  /**
   * Maps a child's id to the lists this child follows. A child without an entry counts as
   * following none.
   */
  followingOf: ListPage['follows'];
  onClose: () => void;
  /** Gets all children that are to follow the list. */
  onSave: (childIds: string[]) => void;
}

/** Chooses the children that follow a list. */
export function FollowSheet(props: FollowSheetProps) {
  const { visible, list, kids, followingOf, onClose, onSave } = props;
  const s = useStyles();
  const { bookLists: t, common } = useStrings();
  const follows = ({ id }: Child) => !!followingOf.get(id)?.some((other) => other.id === list.id);
  /**
   * Holds only the children who were suggested or tapped. So what another parent changes for the
   * other children in the meantime stays.
   */
  const [chosen, setChosen] = useState<ReadonlyMap<string, boolean>>(new Map());
  // Suggestions are made only while no child follows the list. If it then fits the age of one
  // child out of two, just that one starts out ticked. As soon as somebody follows, the map starts
  // empty and the ticks show the present state.
  useOnOpen(visible, () => {
    const suggested = kids.filter(({ birthday }) => listFitsMonths(list, ageMonthsAt(birthday)));
    setChosen(new Map(kids.some(follows) ? [] : suggested.map(({ id }) => [id, true])));
  });
  // It has to be `??` and not `||`: an entry of false must win over `follows`, or a follower could
  // never be unticked.
  const isTicked = (child: Child) => chosen.get(child.id) ?? follows(child);
  // Compares the outcome and not the taps, so ticking a child and unticking it again leaves
  // nothing to save. A suggested tick does count as a change and can be saved without any tap.
  const changed = kids.some((child) => isTicked(child) !== follows(child));
  return (
    <BottomSheet
      visible={visible}
      onClose={onClose}
      scroll
      action={{
        label: t.followSave,
        icon: 'check',
        disabled: !changed,
        // Includes the followers who stay as they are, because the receiver takes off every child
        // that the array lacks.
        onPress: () => onSave(kids.filter(isTicked).map(({ id }) => id)),
      }}
      secondary={{ kind: 'dismiss', label: common.cancel, onPress: onClose }}
    >
      <SheetTitle>{t.followTitle}</SheetTitle>
      <Text style={s.line}>{facts([list.title, listAges(list, t)])}</Text>
      <View style={s.rows}>
        {kids.map((child) => (
          <ChildRow
            key={child.id}
            child={child}
            list={list}
            follows={follows(child)}
            others={(followingOf.get(child.id) ?? []).filter(({ id }) => id !== list.id)}
            ticked={isTicked(child)}
            onToggle={() => setChosen(new Map(chosen).set(child.id, !isTicked(child)))}
          />
        ))}
      </View>
    </BottomSheet>
  );
}

interface ChildRowProps {
  child: Child;
  list: ListSummary;
  follows: boolean;
  /**
   * The lists that the child follows besides this one.
   */
  others: { title: string }[];
  ticked: boolean;
  onToggle: () => void;
}

function ChildRow({ child, list, follows, others, ticked, onToggle }: ChildRowProps) {
  const s = useStyles();
  const { bookLists: t, lanes } = useStrings();
  // Only dims the row and adds a hint; the child can still be ticked.
  const tooYoung = listTooOld(list, ageMonthsAt(child.birthday));
  // A child who already follows gets just that text. Otherwise up to two hints are joined, and
  // when neither applies the empty result leaves out the line below the name.
  const meta = follows
    ? t.currentFollow
    : facts([
        tooYoung && t.followYoung,
        others.length > 0 && lanes.followAlso(others.map(({ title }) => title).join(t.nameSep)),
      ]);
  return (
    <Pressable
      accessibilityRole="checkbox"
      accessibilityState={{ checked: ticked }}
      aria-checked={ticked}
      onPress={onToggle}
      style={[s.row, tooYoung && s.young]}
    >
      <Avatar name={child.name} size={38} selected={ticked} />
      <View style={s.texts}>
        <Text numberOfLines={1} style={s.name}>
          {child.name}
        </Text>
        {meta !== '' && (
          <Text numberOfLines={2} style={s.meta}>
            {meta}
          </Text>
        )}
      </View>
      <Tick on={ticked} size={24} radius={8} />
    </Pressable>
  );
}

const useStyles = themedStyles((c) => ({
  line: { marginTop: 4, fontFamily: Font.regular, fontSize: 14, lineHeight: 20, color: c.ink3 },
  rows: { gap: 8, marginTop: 16 },
  row: {
    minHeight: 64,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 14,
    paddingVertical: 10,
    borderRadius: Radius.inner,
    backgroundColor: c.surface,
  },
  young: { opacity: 0.55 },
  texts: { flex: 1, gap: 2 },
  name: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  meta: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 17, color: c.ink3 },
}));
