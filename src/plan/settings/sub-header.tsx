/*
 * Draws a back button beside a one-line title and leaves it to the caller what going back means.
 */
import { Pressable, View } from 'react-native';

import { IconChevronLeft } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

/** Stands above each further page of the settings. */
export function SubHeader({ title, onBack }: { title: string; onBack: () => void }) {
  const s = useStyles();
  const { ink } = useColors();
  // The button contains only an icon, so the accessibility label is what a screen reader can
  // announce.
  return (
    <View style={s.header}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={useStrings().common.back}
        hitSlop={12}
        onPress={onBack}
      >
        <IconChevronLeft size={22} strokeWidth={2} color={ink} />
      </Pressable>
      <Text accessibilityRole="header" numberOfLines={1} style={s.title}>
        {title}
      </Text>
    </View>
  );
}

/**
 * `flex: 1` limits the title to the width beside the button, so that a long one is cut short.
 */
const useStyles = themedStyles((c) => ({
  header: { flexDirection: 'row', alignItems: 'center', gap: 8, marginBottom: 14 },
  title: { flex: 1, fontFamily: Font.bold, fontSize: 20, lineHeight: 28, color: c.ink },
}));
