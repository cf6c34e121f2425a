/*
 * Lays a panel for naming over a faded copy of the photo, with a small thumbnail, recent names and
 * links to go back to earlier steps. The pane holds no data of its own: typing and tapping a
 * recent name both go out through the same callback, and the new name comes back as a prop. Its
 * only moving part is the bottom padding, which follows the keyboard and pushes the panel up.
 */
import { Pressable, StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useEffect } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { Limits } from '@/constants/limits';
import { blackA } from '@/constants/palette';
import { CapsuleButton, FloatingCapsule, FloatingCapsuleInset, LIFT } from '@/ui/capsule';
import { Image } from '@/ui/image';
import { SheetTitle } from '@/ui/sheet-title';
import { TapAway } from '@/ui/tap-away';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Column, Font, Radius, themedStyles, WHITE } from '@/ui/theme';
import { useKeyboardHeight } from '@/ui/use-keyboard-height';
import { useStrings } from '@/ui/use-strings';

const RECENT = 3;

interface NamePaneProps {
  /** The photo, with its marks if it has any. */
  picture: string;
  /**
   * Puts a label on the thumbnail. It doesn't change the picture, which has to contain the marks
   * already.
   */
  marked: boolean;
  name: string;
  onName: (name: string) => void;
  /**
   * Only the first three become chips, so the preferred ones must come first. Each name is also
   * its chip's key, so the list must hold no duplicates.
   */
  recentNames: string[];
  saveLabel: string;
  busy: boolean;
  onCancel: () => void;
  onRetake: () => void;
  /**
   * Without this, the link for it is left out.
   */
  onRemark?: () => void;
  /**
   * Gets no name, so the caller has to save the one it passed in. An empty name isn't held back
   * here.
   */
  onSave: () => void;
}

/** Asks what the new bookcase is called. */
export function NamePane({ picture, marked, name, onName, busy, ...props }: NamePaneProps) {
  const { recentNames, saveLabel, onCancel, onRetake, onRemark, onSave } = props;
  const s = useStyles();
  const t = useStrings();
  const insets = useSafeAreaInsets();
  const keyboard = useKeyboardHeight();
  // The keyboard's height counts as the starting value on the first render only. Later changes
  // reach the padding through the effect below, which animates towards the new height.
  const lift = useSharedValue(keyboard);
  useEffect(() => lift.set(withTiming(keyboard, LIFT)), [keyboard, lift]);
  const lifted = useAnimatedStyle(() => ({ paddingBottom: lift.get() }));
  // Room under the panel's content. While the keyboard is up, 12 is enough, since the padding of
  // the whole pane already clears it. Otherwise the screen's bottom inset counts, but as at least
  // 16: an inset of 34 gives 48, and none gives 30. The capsule's own inset is added in both
  // cases, so that the button doesn't cover the links.
  const below = (keyboard > 0 ? 12 : Math.max(insets.bottom, 16) + 14) + FloatingCapsuleInset;
  return (
    <Animated.View style={[s.pane, lifted]}>
      <Image source={{ uri: picture }} contentFit="cover" style={s.behind} />
      <TapAway onPress={onCancel} style={s.away} />
      <View style={[s.panel, { paddingBottom: below }]}>
        <SheetTitle>{t.locationEditor.nameTitle}</SheetTitle>
        <TextField
          autoFocus
          label={t.locationEditor.nameTitle}
          placeholder={t.locationEditor.namePlaceholder}
          maxLength={Limits.locationName}
          returnKeyType="done"
          value={name}
          onChangeText={onName}
          style={s.field}
        />
        <View style={s.row}>
          <View style={s.thumb}>
            <Image source={{ uri: picture }} contentFit="cover" style={StyleSheet.absoluteFill} />
            {marked && <Text style={s.marked}>{t.locationEditor.marked}</Text>}
          </View>
          <View style={s.form}>
            {recentNames.length > 0 && (
              <View style={s.chips}>
                {recentNames.slice(0, RECENT).map((recent) => (
                  <Pressable
                    key={recent}
                    accessibilityRole="button"
                    onPress={() => onName(recent)}
                    style={s.chip}
                  >
                    <Text numberOfLines={1} style={s.chipLabel}>
                      {recent}
                    </Text>
                  </Pressable>
                ))}
              </View>
            )}
            <View style={s.links}>
              <Link label={t.locationEditor.retake} onPress={onRetake} />
              {onRemark && <Link label={t.locationEditor.remark} onPress={onRemark} />}
            </View>
          </View>
        </View>
      </View>
      <FloatingCapsule>
        <CapsuleButton tone="accent" icon="check" label={saveLabel} busy={busy} onPress={onSave} />
      </FloatingCapsule>
    </Animated.View>
  );
}

/**
 * The slop of 8 makes the low line of text easier to hit. Two links stand 20 apart, more than
 * twice the slop, so their touch areas don't overlap.
 */
function Link({ label, onPress }: { label: string; onPress: () => void }) {
  const s = useStyles();
  return (
    <Pressable accessibilityRole="button" hitSlop={8} onPress={onPress}>
      <Text style={s.link}>{label}</Text>
    </Pressable>
  );
}

/**
 * The backdrop is positioned absolutely, so the padding that lifts the panel doesn't move it. The
 * thumbnail clips its content, which gives the picture its round corners. The label on it uses
 * fixed black and white instead of theme colors, because it lies on a photo.
 */
const useStyles = themedStyles((c) => ({
  pane: { flex: 1 },
  behind: { ...StyleSheet.absoluteFill, opacity: 0.45 },
  away: { flex: 1 },
  panel: {
    ...Column,
    paddingTop: 24,
    paddingHorizontal: 24,
    borderTopLeftRadius: Radius.sheet,
    borderTopRightRadius: Radius.sheet,
    backgroundColor: c.sheet,
  },
  row: { flexDirection: 'row', gap: 16, marginTop: 16 },
  thumb: { width: 96, height: 128, borderRadius: Radius.inner, overflow: 'hidden' },
  marked: {
    position: 'absolute',
    left: 6,
    bottom: 6,
    paddingHorizontal: 7,
    paddingVertical: 2,
    borderRadius: 8,
    overflow: 'hidden',
    backgroundColor: blackA(0.6),
    fontFamily: Font.semibold,
    fontSize: 11,
    lineHeight: 15,
    color: WHITE,
  },
  form: { flex: 1, gap: 12 },
  field: { marginTop: 16 },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  chip: {
    maxWidth: '100%',
    height: 32,
    justifyContent: 'center',
    paddingHorizontal: 12,
    borderRadius: Radius.pill,
    backgroundColor: c.chip,
  },
  chipLabel: { fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: c.ink2 },
  links: { flexDirection: 'row', gap: 20 },
  link: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.accentText },
}));
