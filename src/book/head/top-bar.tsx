import { type ReactElement } from 'react';
import { Pressable, View } from 'react-native';

import { isGrownUp } from '@/api/access';
import { canShareBook } from '@/lib/share-links';
import { BackButton } from '@/ui/back-button';
import { IconDots, IconShare } from '@/ui/icons';
import { Space, themedStyles, useColors } from '@/ui/theme';

import { useBookPage } from '../page/book-page';
import { menuOf, showMenu } from './book-menu';

interface TopBarProps {
  onBack: () => void;
}

export function TopBar({ onBack }: TopBarProps) {
  const page = useBookPage();
  const { book, access, sheets, run, menuDot, t } = page;
  const s = useStyles();
  const { ink } = useColors();
  return (
    <View style={s.bar}>
      <BackButton onPress={onBack} />
      <View style={s.space} />
      {isGrownUp(access) && canShareBook(book) && (
        <RoundButton
          label={t.bookShare.title}
          icon={<IconShare size={19} color={ink} />}
          onPress={() => sheets.open('share')}
        />
      )}
      {!access.isChild && menuOf(page).length > 0 && (
        <RoundButton
          label={t.menuMore}
          icon={<IconDots size={19} color={ink} />}
          dot={menuDot}
          onPress={() => run(showMenu)}
        />
      )}
    </View>
  );
}

interface RoundButtonProps {
  label: string;
  icon: ReactElement;
  dot?: boolean;
  onPress: () => void;
}

function RoundButton({ label, icon, dot = false, onPress }: RoundButtonProps) {
  const s = useStyles();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      hitSlop={8}
      onPress={onPress}
      style={s.button}
    >
      {icon}
      {dot && <View style={s.dot} />}
    </Pressable>
  );
}

const useStyles = themedStyles((c, shadows) => ({
  bar: { flexDirection: 'row', gap: 10, paddingVertical: 8, paddingHorizontal: Space.page },
  space: { flex: 1 },
  button: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 20,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  dot: {
    position: 'absolute',
    top: 1,
    right: 1,
    width: 9,
    height: 9,
    borderRadius: 5,
    backgroundColor: c.danger,
  },
}));
