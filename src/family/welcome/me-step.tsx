import { type Ref, useState } from 'react';
import { Pressable, type TextInput, View } from 'react-native';
import Animated from 'react-native-reanimated';

import { Limits } from '@/constants/limits';
import { IconDice } from '@/ui/icons';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { rollNickname } from './nickname';
import { PhotoButton } from './photo-button';
import { useStepStyles } from './step-styles';

interface MeStepProps {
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
  const strings = useStrings();
  const { welcome: t } = strings;
  const step = useStepStyles();
  const s = useStyles();
  const { accentText } = useColors();
  const [turns, setTurns] = useState(0);
  const roll = () => {
    setTurns(turns + 1);
    onName(rollNickname(name, strings));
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
