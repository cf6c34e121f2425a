/*
 * Lists lenders with a line of facts under each name. A short list is returned as plain rows,
 * while a longer one goes into a scrolling box of limited height. The menu handler decides whether
 * rows can be pressed: without it, they lose both the press and the icon.
 */
import { View } from 'react-native';

import { type Lender } from '@/store/lenders';
import { FadeScroll } from '@/ui/fade-scroll';
import { MaybeButton } from '@/ui/maybe-button';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

const ROW = 60;
const MOST_STILL = 3;
/**
 * Two and a half rows of 60, so that a row cut in half hints at more below.
 */
const SCROLLING = 150;

interface LenderRowsProps {
  lenders: Lender[];
  /** Undefined when the user may not change the lenders. */
  onMenu?: (lender: Lender) => void;
}

export function LenderRows({ lenders, onMenu }: LenderRowsProps) {
  const { surface } = useColors();
  const rows = lenders.map((lender, at) => (
    <LenderRow
      key={lender.id}
      lender={lender}
      first={at === 0}
      onMenu={onMenu && (() => onMenu(lender))}
    />
  ));
  // Three rows need 180 and are shown in full, although that is more than the height of the
  // scrolling box.
  if (rows.length <= MOST_STILL) return rows;
  return (
    <FadeScroll
      nestedScrollEnabled
      fadeColor={surface}
      fadeHeight={40}
      showsVerticalScrollIndicator={false}
      containerStyle={{ maxHeight: SCROLLING }}
    >
      {rows}
    </FadeScroll>
  );
}

interface LenderRowProps {
  lender: Lender;
  /**
   * The first row has no dividing line above it.
   */
  first: boolean;
  onMenu?: () => void;
}

function LenderRow({ lender, first, onMenu }: LenderRowProps) {
  const s = useStyles();
  const c = useColors();
  const t = useStrings();
  const { name, at_home: atHome, returned } = lender;
  // Leaves out a zero, unless both counts are zero. With none at home and two returned, only the
  // returned ones are named; with zero for both, the line still says that none are at home, so it
  // is never blank.
  const facts = [
    (atHome > 0 || returned === 0) && t.lenderAtHome(atHome),
    returned > 0 && t.lenderReturned(returned),
  ].filter(Boolean);
  return (
    <MaybeButton onPress={onMenu} style={[s.row, !first && s.line]}>
      <View style={s.texts}>
        <Text numberOfLines={1} style={s.name}>
          {name || t.locationUnnamed}
        </Text>
        <Text numberOfLines={1} style={s.facts}>
          {facts.join(' · ')}
        </Text>
      </View>
      {onMenu && <MIcon name="moreHoriz" size={20} color={c.ink3} />}
    </MaybeButton>
  );
}

const useStyles = themedStyles((c) => ({
  row: { height: ROW, flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 4 },
  line: { borderTopWidth: 1, borderTopColor: c.line },
  texts: { flex: 1, gap: 2 },
  name: { fontFamily: Font.medium, fontSize: 15, lineHeight: 20, color: c.ink },
  facts: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
}));
