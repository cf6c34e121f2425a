import { Pressable, View } from 'react-native';

import { BottomSheet } from '@/ui/bottom-sheet';
import { Text } from '@/ui/text';
import { Font, ON_DARK, Radius, themedStyles } from '@/ui/theme';

import { useSession } from './session';

interface PauseSheetProps {
  visible: boolean;
  onClose: () => void;
  onFinish: () => void;
  onQuit: () => void;
}

/** Asked on the way out while the time runs, which it goes on doing. */
export function PauseSheet({ visible, onClose, onFinish, onQuit }: PauseSheetProps) {
  const s = useStyles();
  const { coread: t } = useSession().t;
  const rows = [
    { label: t.pauseFinish, act: onFinish, style: s.label },
    { label: t.pauseQuit, act: onQuit, style: s.dim },
  ];
  return (
    <BottomSheet
      dark
      visible={visible}
      onClose={onClose}
      action={{ label: t.pauseResume, icon: 'book', onPress: onClose }}
    >
      <Text accessibilityRole="header" style={s.title}>
        {t.pauseTitle}
      </Text>
      <View style={s.rows}>
        {rows.map(({ label, act, style }) => (
          <Pressable
            key={label}
            accessibilityRole="button"
            onPress={() => {
              onClose();
              act();
            }}
            style={({ pressed }) => [s.row, pressed && s.pressed]}
          >
            <Text style={style}>{label}</Text>
          </Pressable>
        ))}
      </View>
    </BottomSheet>
  );
}

const useStyles = themedStyles(() => ({
  title: { fontFamily: Font.bold, fontSize: 22, lineHeight: 30, color: ON_DARK.ink },
  rows: {
    marginTop: 16,
    borderRadius: Radius.inner,
    overflow: 'hidden',
    backgroundColor: ON_DARK.fill,
  },
  row: { minHeight: 56, justifyContent: 'center', paddingHorizontal: 18 },
  pressed: { backgroundColor: ON_DARK.pressed },
  label: { fontFamily: Font.semibold, fontSize: 16, lineHeight: 22, color: ON_DARK.ink },
  dim: { fontFamily: Font.medium, fontSize: 16, lineHeight: 22, color: ON_DARK.ink3 },
}));
