/*
 * Draws a summary with a link that starts or ends tidying and, while tidying is on, chips that
 * pick many wishes in one tap. It holds no state: the picks, counts and callbacks all come from
 * `tidy`, the value returned by useTidy. `shown` should be the list that useTidy was given, or the
 * summary and the chips would count different wishes.
 */
import { Pressable, View } from 'react-native';

import { type WishItem } from '@/store/wishlist';
import { FilterChip } from '@/ui/filter-chip';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { type Tidy } from './use-tidy';
import { isSettled } from './wishes';

/** Says how many wishes there are, and leads into and out of tidying them. */
export function TidyBar({ tidy, shown }: { tidy: Tidy; shown: readonly WishItem[] }) {
  const s = useStyles();
  const { wishlistPage: t, common } = useStrings();
  // With 5 wishes shown and 2 of them settled, the summary gets 3 and 2. Wishes that wait for an
  // answer are counted here, but `tidy.settled.count` leaves them out, so the two numbers can
  // differ.
  const settled = shown.filter(isSettled).length;
  const { isOn, every } = tidy;
  // The second chip is never drawn as active, because its label already changes between picking
  // all and none.
  return (
    <View style={s.frame}>
      <View style={s.bar}>
        <Text accessibilityLiveRegion="polite" style={s.summary}>
          {isOn ? t.tidyPicked(tidy.count) : t.tidySummary(shown.length - settled, settled)}
        </Text>
        <Pressable accessibilityRole="button" hitSlop={12} onPress={isOn ? tidy.end : tidy.begin}>
          <Text style={s.link}>{isOn ? common.done : t.tidy}</Text>
        </Pressable>
      </View>
      {isOn && (
        <View style={s.chips}>
          {tidy.settled.count > 0 && (
            <FilterChip
              label={t.tidyPickSettled(tidy.settled.count)}
              active={tidy.settled.all}
              onPress={() => tidy.settled.pick(!tidy.settled.all)}
            />
          )}
          <FilterChip
            label={every.all ? t.tidyPickNone : t.tidyPickAll}
            active={false}
            onPress={() => every.pick(!every.all)}
          />
        </View>
      )}
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  frame: { gap: 10 },
  bar: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  summary: { flex: 1, fontFamily: Font.medium, fontSize: 13.5, lineHeight: 20, color: c.ink2 },
  link: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.accentText },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
}));
