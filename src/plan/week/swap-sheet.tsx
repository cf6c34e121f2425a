/*
 * Lets the user swap a planned book: the sheet asks for a reason and, for a book from a list,
 * whether the new one comes from that list or from the shelf. All state lives in the swap object
 * passed in. Taps on the chips and rows change it, the sheet draws what it then holds, and the
 * button at the bottom runs the swap.
 */
import { View } from 'react-native';

import { PLAN_SWAP_REASONS } from '@/lib/plan-lang';
import { BottomSheet } from '@/ui/bottom-sheet';
import { GoalChip } from '@/ui/goal-chip';
import { RadioRow } from '@/ui/radio-row';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { SourceTag } from './source-tag';
import { isListBook, type Swap } from './use-swap';

interface SwapSheetProps {
  swap: Swap;
  listTitles: ReadonlyMap<string, string>;
}

export function SwapSheet({ swap, listTitles }: SwapSheetProps) {
  const s = useStyles();
  const t = useStrings();
  const { planPage, lanes } = t;
  // Without a subject the sheet is closed, but this component still renders, so the title and the
  // why need a fallback.
  const { subject, next, target } = swap;
  const why = subject?.why ?? null;
  // The check also narrows the type of why, which lets the rows below read its list_id without
  // testing for null again.
  const fromList = isListBook(why);
  // A running swap comes first. The button names the next book only if that is what the user will
  // get: with the shelf as target, or no next book in the list, it falls back to the general
  // title.
  const label = swap.busy
    ? planPage.swapping
    : fromList && target === 'list' && next
      ? lanes.swapToBook(next.title)
      : planPage.swapTitle;
  return (
    <BottomSheet
      visible={subject !== null}
      onClose={swap.close}
      closeX
      scroll
      action={{ label, icon: 'refresh', busy: swap.busy, onPress: swap.run }}
    >
      <SheetTitle>{planPage.swapTitle}</SheetTitle>
      <Text numberOfLines={2} style={s.sub}>
        {`${t.common.bookTitle(subject?.title ?? '')} · ${planPage.swapSub}`}
      </Text>
      {fromList && <SourceTag why={why} listTitles={listTitles} t={t} />}
      <View style={s.reasons}>
        {PLAN_SWAP_REASONS.map((reason) => (
          <GoalChip
            key={reason}
            label={planPage.swapReasons[reason]}
            active={swap.reason === reason}
            onPress={() => swap.chooseReason(reason)}
          />
        ))}
      </View>
      {fromList && (
        <View style={s.targets} accessibilityRole="radiogroup">
          <Text style={s.label}>{lanes.swapTo}</Text>
          {next && (
            <Target
              title={next.title}
              sub={lanes.swapNextMeta(listTitles.get(why.list_id) ?? '', next.n)}
              chosen={target === 'list'}
              onPress={() => swap.setTarget('list')}
            />
          )}
          <Target
            title={lanes.swapShelf}
            sub={lanes.swapShelfSub}
            chosen={target === 'shelf'}
            onPress={() => swap.setTarget('shelf')}
          />
        </View>
      )}
    </BottomSheet>
  );
}

/**
 * One place the new book can come from. The row keeps no choice itself: chosen follows the target
 * in the swap object, so choosing one row clears the other.
 */
interface TargetProps {
  title: string;
  sub: string;
  chosen: boolean;
  onPress: () => void;
}

function Target({ title, sub, chosen, onPress }: TargetProps) {
  const s = useStyles();
  return (
    <RadioRow chosen={chosen} onPress={onPress}>
      <View style={s.texts}>
        <Text numberOfLines={1} style={s.targetTitle}>
          {title}
        </Text>
        <Text numberOfLines={1} style={s.targetSub}>
          {sub}
        </Text>
      </View>
    </RadioRow>
  );
}

/**
 * The texts of a target take the width left in the row, so that a long title is cut off at one
 * line.
 */
const useStyles = themedStyles((c) => ({
  sub: {
    marginTop: 4,
    marginBottom: 4,
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 20,
    color: c.ink2,
  },
  reasons: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, marginTop: 14 },
  targets: { gap: 8, marginTop: 20 },
  label: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.inkMid },
  texts: { flex: 1, gap: 2 },
  targetTitle: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  targetSub: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 18, color: c.ink3 },
}));
