/*
 * Lays out the bar over the camera: a way out at the left, the caller's content in the middle and
 * the torch at the right. Both buttons are the same round one, and the torch's state comes from
 * the caller, so a press just calls `toggle`. Text in the middle shares its shadow with the page
 * title.
 */
import { type ReactElement, type ReactNode } from 'react';
import { Pressable, View } from 'react-native';

import { asChosen } from '@/platform/as-chosen';
import { IconChevronLeft, IconClose, IconFlash } from '@/ui/icons';
import { Text } from '@/ui/text';
import { blackA, Column, Font, themedStyles, useColors, WHITE } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { READABLE } from './page-title';

interface RoundButtonProps {
  label: string;
  icon: ReactElement;
  /**
   * Left out for a plain button; `false` means a switch that is off, and a screen reader is told
   * so.
   */
  lit?: boolean;
  onPress: () => void;
}

/**
 * Tests `lit` against undefined rather than for truth, or a torch that is off would lose its
 * chosen state.
 */
function RoundButton({ label, icon, lit, onPress }: RoundButtonProps) {
  const s = useStyles();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      {...(lit === undefined ? null : asChosen(lit))}
      hitSlop={6}
      onPress={onPress}
      style={({ pressed }) => [s.round, lit && s.lit, pressed && s.pressed]}
    >
      {icon}
    </Pressable>
  );
}

interface TopBarProps {
  /** Whether the way out is an arrow back to the barcodes, not a cross that closes the page. */
  back?: boolean;
  onLeave: () => void;
  children?: ReactNode;
  /** Null when the camera has no light. */
  torch: { on: boolean; toggle: () => void } | null;
}

/** Over the camera: the way out, what the page is about, and the light. */
export function TopBar({ back = false, onLeave, children, torch }: TopBarProps) {
  const { common, scan: t } = useStrings();
  const c = useColors();
  const s = useStyles();
  // Capitalised because JSX takes a lower-case name for a built-in element. The spoken label below
  // follows the same `back`.
  const Out = back ? IconChevronLeft : IconClose;
  return (
    <View style={s.bar}>
      <RoundButton
        label={back ? common.back : common.cancel}
        icon={<Out size={20} color={WHITE} strokeWidth={2} />}
        onPress={onLeave}
      />
      <View style={s.middle}>{children}</View>
      {torch ? (
        <RoundButton
          label={t.torch}
          icon={<IconFlash size={20} color={torch.on ? c.onAccent : WHITE} />}
          lit={torch.on}
          onPress={torch.toggle}
        />
      ) : (
        <View style={s.none} />
      )}
    </View>
  );
}

/**
 * Kept to one line, so that a long title is cut short instead of making the bar higher.
 */
export function TopTitle({ children }: { children: string }) {
  const s = useStyles();
  return (
    <Text numberOfLines={1} style={s.title}>
      {children}
    </Text>
  );
}

/**
 * `none` is as wide as `round`, 44, which keeps the middle centred when there is no torch.
 */
const useStyles = themedStyles((c) => ({
  bar: {
    ...Column,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    marginTop: 12,
    paddingHorizontal: 22,
  },
  middle: { flex: 1, alignItems: 'center' },
  round: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 22,
    backgroundColor: blackA(0.36),
  },
  lit: { backgroundColor: c.accent },
  pressed: { opacity: 0.7 },
  none: { width: 44 },
  title: { fontFamily: Font.semibold, fontSize: 16, lineHeight: 22, color: WHITE, ...READABLE },
}));
