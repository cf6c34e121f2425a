/*
 * Puts a back button, a title of up to two lines and an optional element in one row. Going back is
 * left to the caller through `onBack`.
 */
import { type ReactNode } from 'react';
import { View } from 'react-native';

import { IconChevronLeft } from '../icons';
import { RoundButton } from '../round-button';
import { Text } from '../text';
import { Font, themedStyles, useColors } from '../theme';
import { useStrings } from '../use-strings';

interface SubPageHeaderProps {
  title: string;
  onBack: () => void;
  right?: ReactNode;
}

export function SubPageHeader({ title, onBack, right }: SubPageHeaderProps) {
  const s = useStyles();
  const { ink } = useColors();
  const { common } = useStrings();
  return (
    <View style={s.header}>
      <RoundButton label={common.back} size={36} onPress={onBack}>
        <IconChevronLeft size={18} color={ink} strokeWidth={2} />
      </RoundButton>
      {!!title && (
        <Text accessibilityRole="header" numberOfLines={2} style={s.title}>
          {title}
        </Text>
      )}
      {right}
    </View>
  );
}

/**
 * The title's `flex: 1` pushes `right` to the far edge. With an empty title no text is drawn, and
 * `right` follows the back button directly.
 */
const useStyles = themedStyles((c) => ({
  header: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  title: { flex: 1, fontFamily: Font.bold, fontSize: 20, lineHeight: 28, color: c.ink },
}));
