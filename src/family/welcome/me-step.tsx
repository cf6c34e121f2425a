/*
 * Asks for a nickname and an optional photo, and can make up a nickname by chance. Name and photo
 * belong to the parent: typing and rolling both end in `onName`, so a rolled name is treated just
 * like a typed one. The count of dice turns is the one thing kept here, and it serves the
 * animation alone.
 */
import { type Ref, useState } from 'react';
import { Pressable, type TextInput, View } from 'react-native';
import Animated from 'react-native-reanimated';

import { Limits } from '@/constants/limits';
import { type UiStrings } from '@/strings';
import { IconDice } from '@/ui/icons';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { PhotoButton } from './photo-button';
import { useStepStyles } from './step-styles';

interface MeStepProps {
  /**
   * Owned by the parent, which can put the cursor into the field when the nickname is missing.
   */
  field: Ref<TextInput>;
  name: string;
  photo: string | null;
  /** "Next" was tapped without a nickname. */
  nudged: boolean;
  onName: (name: string) => void;
  onPhoto: () => void;
}

/** Asks new users for a nickname and a photo. */
export function MeStep({ field, name, photo, nudged, onName, onPhoto }: MeStepProps) {
  const { welcome: t } = useStrings();
  const step = useStepStyles();
  const s = useStyles();
  const { accentText } = useColors();
  // Counts up and does not flip between two values, so the dice keeps turning the same way: one
  // press gives 180deg, two give 360deg, three give 540deg.
  const [turns, setTurns] = useState(0);
  const roll = () => {
    setTurns(turns + 1);
    // Passes the present name along so that the roll brings a visible change. If no try fits, the
    // dice still turns but the name stays.
    onName(rollNickname(name, t));
  };
  return (
    <View>
      <Text accessibilityRole="header" style={step.title}>
        {t.meTitle}
      </Text>
      <Text style={step.sub}>{t.meSub}</Text>
      <View style={s.photo}>
        <PhotoButton
          photo={photo}
          size={112}
          hint={photo ? t.avatarTapChange : t.avatarOptional}
          onPress={onPhoto}
        />
      </View>
      <Text style={step.label}>{t.nameLabel}</Text>
      <View style={s.row}>
        <TextField
          ref={field}
          label={t.nameLabel}
          placeholder={t.namePh}
          maxLength={Limits.displayName}
          returnKeyType="done"
          lit={nudged}
          value={name}
          onChangeText={onName}
          style={s.field}
        />
        <Pressable accessibilityRole="button" hitSlop={6} onPress={roll} style={s.dice}>
          <Animated.View
            style={{
              transform: [{ rotate: `${turns * 180}deg` }],
              transitionProperty: 'transform',
              transitionDuration: 350,
              transitionTimingFunction: 'ease-out',
            }}
          >
            <IconDice size={18} color={accentText} />
          </Animated.View>
          <Text style={s.diceLabel}>{t.randomName}</Text>
        </Pressable>
      </View>
      {nudged && (
        <Text accessibilityRole="alert" style={s.nudge}>
          {t.nameNeeded}
        </Text>
      )}
    </View>
  );
}

/**
 * Bounds the search. With very few words, or words too long for the limit, a loop without an end
 * could hang the screen.
 */
const TRIES = 20;
/**
 * `Math.random()` stays below 1, so the index stays within the list: with 3 words, 0.99 gives 2.97
 * and thus index 2. The list must not be empty, since the `!` merely hides the undefined from the
 * type checker.
 */
const oneOf = (words: readonly string[]) => words[Math.floor(Math.random() * words.length)]!;

/** A random nickname that differs from the present one. If none fits, the present one stays. */
function rollNickname(now: string, t: UiStrings['welcome']): string {
  for (let turn = 0; turn < TRIES; turn += 1) {
    const name = `${oneOf(t.nickAdjs)}${t.nickJoiner}${oneOf(t.nickNouns)}`;
    // The length is checked here because `maxLength` on the field limits typing, not a value set
    // by code. A name that is too long is dropped and rolled again, never cut.
    if (name !== now && name.length <= Limits.displayName) return name;
  }
  return now;
}

/**
 * The dice button lies over the right end of the field. The `paddingRight` of 112 keeps the
 * nickname from running beneath it, so a wider button needs more padding too.
 */
const useStyles = themedStyles((c) => ({
  photo: { marginVertical: 18 },
  row: { justifyContent: 'center' },
  field: { paddingRight: 112 },
  dice: {
    position: 'absolute',
    right: 8,
    minHeight: 38,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 12,
    borderRadius: Radius.pill,
    backgroundColor: c.tint,
  },
  diceLabel: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.accentText },
  nudge: {
    marginTop: 8,
    fontFamily: Font.medium,
    fontSize: 13,
    lineHeight: 18,
    color: c.accentText,
  },
}));
