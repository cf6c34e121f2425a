import { Pressable, View } from 'react-native';

import { IconCamera, IconPencil } from '@/ui/icons';
import { Text } from '@/ui/text';
import { blackA, Font, Radius, themedStyles, useColors, WHITE } from '@/ui/theme';

export interface BannerContent {
  text: string;
  /** The capsule has already had a screen reader say the text. */
  isHeard?: boolean;
  /** Leads to where a cover is photographed, a title is typed or a volume is picked. */
  action?: {
    label: string;
    types?: boolean;
    /** The book without a name that the banner is about. */
    bookId?: string;
    onPress: () => void;
  } | null;
}

/** Short news over the camera. Swipes go through it to the page; only its button takes touches. */
export function ScanBanner({ banner }: { banner: BannerContent }) {
  const c = useColors();
  const s = useStyles();
  const { text, isHeard, action } = banner;
  const Icon = action?.types ? IconPencil : IconCamera;
  return (
    <View style={s.banner}>
      <Text accessibilityRole={isHeard ? undefined : 'alert'} style={s.text}>
        {text}
      </Text>
      {action && (
        <Pressable
          accessibilityRole="button"
          hitSlop={10}
          onPress={action.onPress}
          style={({ pressed }) => [s.button, pressed && s.pressed]}
        >
          <Icon size={15} color={c.onAccent} />
          <Text style={s.label}>{action.label}</Text>
        </Pressable>
      )}
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  banner: {
    alignSelf: 'center',
    maxWidth: '88%',
    alignItems: 'center',
    gap: 10,
    paddingHorizontal: 16,
    paddingVertical: 11,
    borderRadius: 18,
    backgroundColor: blackA(0.72),
    pointerEvents: 'box-none',
  },
  text: {
    fontFamily: Font.medium,
    fontSize: 14,
    lineHeight: 20,
    color: WHITE,
    textAlign: 'center',
    pointerEvents: 'none',
  },
  button: {
    height: 34,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 14,
    borderRadius: Radius.pill,
    backgroundColor: c.accent,
  },
  pressed: { opacity: 0.75 },
  label: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.onAccent },
}));
