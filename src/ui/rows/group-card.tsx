import { Children, isValidElement, type ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';

import { themedStyles, wash } from '../theme';

interface GroupCardProps {
  children: ReactNode;
  style?: StyleProp<ViewStyle>;
}

/**
 * A card of rows that belong together. The inner view is cut to the round corners, so the shadow
 * needs an outer one.
 */
export function GroupCard({ children, style }: GroupCardProps) {
  const s = useStyles();
  return (
    <View style={[s.card, style]}>
      <View style={s.rows}>{children}</View>
    </View>
  );
}

/** Between two rows of a card. */
const RowDivider = () => <View style={useStyles().divider} />;

/** A card with a line between its rows. A row that is left out gets no line. */
export const RowGroup = ({ children, style }: GroupCardProps) => (
  <GroupCard style={style}>
    {Children.toArray(children).map((row, at) => (
      <View key={isValidElement(row) ? row.key : at}>
        {at > 0 && <RowDivider />}
        {row}
      </View>
    ))}
  </GroupCard>
);

const useStyles = themedStyles((c, shadows) => ({
  card: { borderRadius: 18, backgroundColor: c.surface, ...shadows.card },
  rows: { borderRadius: 18, overflow: 'hidden' },
  divider: { height: 1, marginLeft: 15, backgroundColor: wash(c, 0.07) },
}));
