import { Pressable } from 'react-native';

import { IconChevronLeft } from './icons';
import { themedStyles, useColors } from './theme';
import { useStrings } from './use-strings';

/** The round one at the head of a page. */
export function BackButton({ onPress }: { onPress: () => void }) {
  const s = useStyles();
  const { ink } = useColors();
  const { common } = useStrings();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={common.back}
      hitSlop={8}
      onPress={onPress}
      style={s.button}
    >
      <IconChevronLeft size={20} color={ink} />
    </Pressable>
  );
}

const useStyles = themedStyles((c, shadows) => ({
  button: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 20,
    backgroundColor: c.surface,
    ...shadows.card,
  },
}));
