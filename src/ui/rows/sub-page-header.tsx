import { type ReactNode } from 'react';
import { Pressable, View } from 'react-native';

import { IconChevronLeft } from '../icons';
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
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={common.back}
        hitSlop={10}
        onPress={onBack}
        style={s.back}
      >
        <IconChevronLeft size={18} color={ink} strokeWidth={2} />
      </Pressable>
      {!!title && (
        <Text accessibilityRole="header" numberOfLines={2} style={s.title}>
          {title}
        </Text>
      )}
      {right}
    </View>
  );
}

const useStyles = themedStyles((c, shadows) => ({
  header: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  back: {
    width: 36,
    height: 36,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 18,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  title: { flex: 1, fontFamily: Font.bold, fontSize: 20, lineHeight: 28, color: c.ink },
}));
