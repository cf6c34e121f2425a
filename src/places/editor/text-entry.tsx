/*
 * Covers its parent with a dark layer that holds one text field and two buttons. The text lives in
 * this component until the keyboard's done key or the confirming button hands it over, and
 * cancelling passes nothing on. Closing the layer is up to the parent in both cases.
 */
import { useState } from 'react';
import { Pressable, StyleSheet, View } from 'react-native';

import { Limits } from '@/constants/limits';
import { blackA, LIGHT, WHITE, whiteA } from '@/constants/palette';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Column, Font, Radius } from '@/ui/theme';
import { useKeyboardHeight } from '@/ui/use-keyboard-height';
import { useStrings } from '@/ui/use-strings';

interface TextEntryProps {
  onCancel: () => void;
  /**
   * Receives the text just as typed, perhaps blank or with spaces around it, so the receiver has
   * to trim and check it.
   */
  onSubmit: (text: string) => void;
}

/** Asks for a text to write on the photo. */
export function TextEntry({ onCancel, onSubmit }: TextEntryProps) {
  const t = useStrings();
  const [text, setText] = useState('');
  const keyboard = useKeyboardHeight();
  const submit = () => onSubmit(text);
  // The padding takes the keyboard's height off the layer, so the field and buttons are centered
  // in the part that stays visible.
  return (
    <View style={[s.layer, { paddingBottom: keyboard }]}>
      <TextField
        autoFocus
        label={t.locationEditor.toolText}
        placeholder={t.locationEditor.textPlaceholder}
        maxLength={Limits.locationMark}
        returnKeyType="done"
        value={text}
        onChangeText={setText}
        onSubmitEditing={submit}
        style={s.field}
      />
      <View style={s.buttons}>
        <Pressable accessibilityRole="button" onPress={onCancel} style={s.button}>
          <Text style={s.cancel}>{t.common.cancel}</Text>
        </Pressable>
        <Pressable accessibilityRole="button" onPress={submit} style={[s.button, s.place]}>
          <Text style={s.placeLabel}>{t.locationEditor.textConfirm}</Text>
        </Pressable>
      </View>
    </View>
  );
}

/**
 * The layer is dark in every theme, hence the fixed palette colors. The confirming button lists
 * its own style after the shared one, so that its accent background wins.
 */
const s = StyleSheet.create({
  layer: {
    ...StyleSheet.absoluteFill,
    justifyContent: 'center',
    gap: 16,
    paddingHorizontal: 24,
    backgroundColor: blackA(0.7),
  },
  field: { alignSelf: 'center', width: '100%', maxWidth: Column.maxWidth },
  buttons: { flexDirection: 'row', justifyContent: 'center', gap: 12 },
  button: {
    minWidth: 110,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 18,
    borderRadius: Radius.pill,
    backgroundColor: whiteA(0.16),
  },
  place: { backgroundColor: LIGHT.accent },
  cancel: { fontFamily: Font.semibold, fontSize: 15, color: WHITE },
  placeLabel: { fontFamily: Font.semibold, fontSize: 15, color: LIGHT.onAccent },
});
