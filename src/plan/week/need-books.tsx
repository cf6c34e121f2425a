/*
 * Tells the user how many books are still needed for a plan, and draws the progress as a row of
 * book spines that fill up. The numbers come from the facts passed in, while the access record
 * decides which hints follow below the shelf.
 */
import { Pressable, View } from 'react-native';

import { type AccessRecord } from '@/api/access';
import { EmptyStateArt } from '@/ui/empty-state-art';
import { openRoute } from '@/ui/open-route';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { BOOKS_TO_PLAN, type PlanFacts } from '../facts/plan-facts';

/**
 * The heights of the drawn spines, uneven like real books. The row is as long as this list,
 * whatever BOOKS_TO_PLAN is.
 */
const SPINES = [52, 60, 47, 56, 50];

interface NeedBooksProps {
  facts: PlanFacts;
  access: AccessRecord;
  withArt: boolean;
}

/** The shelf holds too few books for a plan. */
export function NeedBooks({ facts, access, withArt }: NeedBooksProps) {
  const s = useStyles();
  const { planPage: t } = useStrings();
  // A count that isn't known yet is drawn as an empty shelf. With 3 books, the spines 0, 1 and 2
  // are filled and the last two stay dashed; from 5 on, all are filled.
  const have = facts.shelfCount ?? 0;
  // Used twice: as the visible text, and as the label of the whole shelf, which a screen reader
  // takes as one element.
  const progress = t.needBooksProgress(have, BOOKS_TO_PLAN);
  // The two hints at the end are independent: someone without the inventory permission who may log
  // sees both.
  return (
    <View style={s.page}>
      {withArt && <EmptyStateArt kind="shelf" />}
      <Text accessibilityRole="header" style={s.title}>
        {t.needBooksTitle(facts.needed)}
      </Text>
      <Text style={s.body}>{t.needBooksBody}</Text>
      <View accessible accessibilityLabel={progress} style={s.shelf}>
        <View style={s.spines}>
          {SPINES.map((height, no) => (
            <View key={no} style={[s.spine, { height }, no < have && s.filled]} />
          ))}
        </View>
        <View style={s.board} />
        <Text style={s.progress}>{progress}</Text>
      </View>
      {!access.perms.inventory && <Text style={s.body}>{t.needBooksAskAdmin}</Text>}
      {access.canLog && (
        <Pressable
          accessibilityRole="link"
          hitSlop={8}
          onPress={() => openRoute('/scan?mode=checkin')}
        >
          <Text style={s.escape}>{t.needBooksEscape}</Text>
        </Pressable>
      )}
    </View>
  );
}

/**
 * The spines line up at their lower ends to stand on the board. Five of them take 5 × 20 + 4 × 6 =
 * 124, so the board of 168 sticks out by 22 on either side.
 */
const useStyles = themedStyles((c) => ({
  page: { alignItems: 'center', gap: 10, paddingVertical: 18 },
  title: {
    fontFamily: Font.bold,
    fontSize: 19,
    lineHeight: 27,
    color: c.ink,
    textAlign: 'center',
  },
  body: {
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 21,
    color: c.ink2,
    textAlign: 'center',
  },
  shelf: { alignItems: 'center', marginVertical: 12 },
  spines: { flexDirection: 'row', alignItems: 'flex-end', gap: 6 },
  spine: {
    width: 20,
    borderWidth: 1.5,
    borderStyle: 'dashed',
    borderColor: c.hairline,
    borderRadius: 4,
  },
  filled: { borderStyle: 'solid', borderColor: c.accent, backgroundColor: c.accent },
  board: { width: 168, height: 5, borderRadius: 3, backgroundColor: c.track },
  progress: {
    marginTop: 10,
    fontFamily: Font.medium,
    fontSize: 13,
    lineHeight: 18,
    color: c.ink3,
  },
  escape: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.accentText },
}));
