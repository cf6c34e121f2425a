/*
 * Draws a bar at the bottom of its parent with a text field, a confirm button inside the field, a
 * delete button beside it and one line of hint. It keeps no text of its own: each edit goes out
 * through `onName` and shows once it comes back as `name`. The keyboard's height drives two
 * things, an animated move upwards and the padding at the bottom. The keyboard's done key and the
 * confirm button both end in `onDone`.
 */
import { useEffect } from 'react';
import { Pressable, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { Limits } from '@/constants/limits';
import { keepFocus } from '@/platform/browser-styles';
import { LIFT } from '@/ui/capsule';
import { IconCheck, IconTrash } from '@/ui/icons';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Font, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

interface NameDockProps {
  /**
   * Shown as it is; when empty, the field falls back to `unnamed` as its placeholder.
   */
  name: string;
  /** What the spot is called without a name. */
  unnamed: string;
  /**
   * Height the dock has to clear; 0 stands for a closed keyboard.
   */
  keyboard: number;
  /**
   * Gets the whole text after each edit, not just the final one.
   */
  onName: (name: string) => void;
  onDone: () => void;
  onDelete: () => void;
}

/** Asks for a spot's name, right above the keyboard. */
export function NameDock({ name, unnamed, keyboard, onName, onDone, onDelete }: NameDockProps) {
  const s = useStyles();
  const c = useColors();
  const t = useStrings().shelfSpots;
  const { bottom } = useSafeAreaInsets();
  // Starts at the present height, so a dock that mounts with the keyboard already up stands in
  // place without sliding.
  const lift = useSharedValue(keyboard);
  // A new height sets a new target, and the animation goes on from wherever the dock is at that
  // moment.
  useEffect(() => lift.set(withTiming(keyboard, LIFT)), [keyboard, lift]);
  // The minus is needed because `translateY` grows downwards: a keyboard of 300 moves the dock 300
  // up from the bottom edge.
  const lifted = useAnimatedStyle(() => ({ transform: [{ translateY: -lift.get() }] }));
  // With the keyboard up, the safe area below is covered, so 12 of padding is enough. Closed, with
  // an inset of 34, the padding is 46, which keeps the hint clear of the screen's edge.
  return (
    <Animated.View style={[s.dock, { paddingBottom: keyboard > 0 ? 12 : bottom + 12 }, lifted]}>
      <View style={s.inner}>
        <View style={s.row}>
          <View style={s.field}>
            <TextField
              autoFocus
              selectTextOnFocus
              label={t.namePh}
              placeholder={unnamed}
              maxLength={Limits.locationName}
              returnKeyType="done"
              value={name}
              onChangeText={onName}
              onSubmitEditing={onDone}
              style={s.input}
            />
            <Pressable
              {...keepFocus}
              accessibilityRole="button"
              accessibilityLabel={t.nameDone}
              hitSlop={8}
              onPress={onDone}
              style={s.done}
            >
              <IconCheck size={16} strokeWidth={2.6} color={c.onAccent} />
            </Pressable>
          </View>
          <Pressable
            {...keepFocus}
            accessibilityRole="button"
            accessibilityLabel={t.remove}
            hitSlop={6}
            onPress={onDelete}
            style={s.trash}
          >
            <IconTrash size={20} color={c.danger} />
          </Pressable>
        </View>
        <Text numberOfLines={1} style={s.hint}>
          {t.nameHint}
        </Text>
      </View>
    </Animated.View>
  );
}

/**
 * The input's right padding of 52 keeps long names from running under the confirm button, which
 * takes 8 + 32 = 40 from the right edge and so leaves a gap of 12. Change these numbers together.
 */
const useStyles = themedStyles((c) => ({
  dock: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    alignItems: 'center',
    paddingTop: 12,
    paddingHorizontal: 16,
    backgroundColor: c.sheet,
  },
  inner: { width: '100%', maxWidth: 480, gap: 6 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  field: { flex: 1, justifyContent: 'center' },
  input: { minHeight: 48, paddingRight: 52 },
  done: {
    position: 'absolute',
    right: 8,
    width: 32,
    height: 32,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 16,
    backgroundColor: c.accent,
  },
  trash: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 22,
    backgroundColor: c.dangerTint,
  },
  hint: { fontFamily: Font.regular, fontSize: 12, lineHeight: 16, color: c.ink3 },
}));
