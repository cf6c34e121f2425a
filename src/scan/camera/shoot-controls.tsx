/*
 * Draws the controls under a camera picture: a caption, a row with the library button, the shutter
 * and a slot for the caller, and an optional hint. Pressing the shutter runs `onShoot` through
 * `useAction`, whose busy flag turns the disc into a spinner and is also passed on to screen
 * readers. The side button is exported too, so that a caller can fill the slot with one that
 * matches.
 */
import { type ReactNode } from 'react';
import { ActivityIndicator, type LayoutChangeEvent, Pressable, View } from 'react-native';

import { useAction } from '@/lib/use-action';
import { IconPhoto } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, WHITE, whiteA } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

interface ShootControlsProps {
  caption: string;
  /**
   * Hidden from screen readers, so it should hold nothing that they need to be told.
   */
  hint?: string;
  onLibrary: () => void;
  /** The shutter is shown as busy until this promise ends. */
  onShoot: () => Promise<unknown>;
  /** At the right of the shutter. */
  end: ReactNode;
  /**
   * Reports the size of the whole block, caption and hint included.
   */
  onLayout?: (event: LayoutChangeEvent) => void;
}

export function ShootControls(props: ShootControlsProps) {
  const { caption, hint, onLibrary, onShoot, end, onLayout } = props;
  const { scan: t } = useStrings();
  const s = useStyles();
  // The promise has to be returned here, since the busy state lasts as long as it does.
  const shooting = useAction(() => onShoot());
  return (
    <View onLayout={onLayout} style={s.block}>
      <Text style={s.caption}>{caption}</Text>
      <View style={s.row}>
        <SideButton label={t.fromLibrary} onPress={onLibrary}>
          <IconPhoto size={22} color={WHITE} />
        </SideButton>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t.shutter}
          aria-busy={shooting.busy}
          onPress={shooting.run}
          style={s.ring}
        >
          {({ pressed }) =>
            shooting.busy ? (
              <ActivityIndicator size="large" color={WHITE} />
            ) : (
              <View style={[s.disc, pressed && s.pressedDisc]} />
            )
          }
        </Pressable>
        {end}
      </View>
      {hint && (
        <Text aria-hidden style={s.hint}>
          {hint}
        </Text>
      )}
    </View>
  );
}

interface SideButtonProps {
  label: string;
  onPress: () => void;
  children: ReactNode;
}

/**
 * The label is spoken but not drawn, so `children` must make sense by sight alone.
 */
export function SideButton({ label, onPress, children }: SideButtonProps) {
  const s = useStyles();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      hitSlop={10}
      onPress={onPress}
      style={({ pressed }) => [s.side, pressed && s.pressed]}
    >
      {children}
    </Pressable>
  );
}

/** Keeps the shutter in the middle. */
export const NoSideButton = () => <View style={{ width: 48 }} />;

/**
 * The ring's border of 4 on both sides leaves 70 inside, so the disc of 62 has a gap of 4 all
 * round.
 */
const useStyles = themedStyles(() => ({
  block: { gap: 16, paddingHorizontal: 22 },
  caption: {
    fontFamily: Font.medium,
    fontSize: 13,
    lineHeight: 19,
    color: whiteA(0.9),
    textAlign: 'center',
  },
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-evenly' },
  ring: {
    width: 78,
    height: 78,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 39,
    borderWidth: 4,
    borderColor: WHITE,
  },
  disc: { width: 62, height: 62, borderRadius: 31, backgroundColor: WHITE },
  pressedDisc: { opacity: 0.7, transform: [{ scale: 0.92 }] },
  side: {
    minWidth: 48,
    height: 48,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: Radius.pill,
    backgroundColor: whiteA(0.16),
  },
  pressed: { opacity: 0.7 },
  hint: {
    fontFamily: Font.regular,
    fontSize: 12,
    lineHeight: 17,
    color: whiteA(0.66),
    textAlign: 'center',
  },
}));
