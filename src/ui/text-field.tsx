import { type Ref, use } from 'react';
import { TextInput, type TextInputProps } from 'react-native';

import { digitsIn } from '@/lib/digits';
import { darkField } from '@/platform/dark-field';
import { growing } from '@/platform/growing';

import { SheetOpen } from './sheet/open';
import { Font, ON_DARK, Radius, themedStyles, useColors } from './theme';

interface TextFieldProps extends TextInputProps {
  /** What a screen reader calls it. */
  label: string;
  /** Its frame is lit even while somebody writes elsewhere. */
  lit?: boolean;
  /** Stands on a dark sheet. */
  dark?: boolean;
  ref?: Ref<TextInput>;
}

/** A text on a sheet: one line, or with `multiline` as many as are written, up to a height. */
export function TextField({ label, lit = false, dark = false, style, ...input }: TextFieldProps) {
  const s = useStyles();
  const { ink4 } = useColors();
  const { keyboardType, maxLength, onChangeText, onSubmitEditing } = input;
  const isOpen = use(SheetOpen);
  const isNumber = keyboardType === 'number-pad';
  // A computer's keyboard has more than numbers, and what is pasted has signs around them.
  const typeNumber = (text: string) => onChangeText?.(digitsIn(text, maxLength));
  return (
    <TextInput
      accessibilityLabel={label}
      allowFontScaling={false}
      placeholderTextColor={dark ? ON_DARK.ink3 : ink4}
      {...input}
      maxLength={isNumber ? undefined : maxLength}
      onChangeText={isNumber ? typeNumber : onChangeText}
      onSubmitEditing={onSubmitEditing && ((event) => isOpen.current && onSubmitEditing(event))}
      style={[s.field, input.multiline && s.lines, dark && s.dark, lit && s.lit, style]}
    />
  );
}

const useStyles = themedStyles((c) => ({
  field: {
    minHeight: 52,
    paddingHorizontal: 16,
    borderRadius: Radius.inner,
    borderWidth: 1,
    borderColor: c.hairline,
    outlineColor: c.accent,
    backgroundColor: c.surface,
    fontFamily: Font.medium,
    fontSize: 16,
    color: c.ink,
  },
  lines: {
    minHeight: 120,
    maxHeight: 240,
    paddingVertical: 14,
    fontFamily: Font.regular,
    lineHeight: 23,
    textAlignVertical: 'top',
    ...growing,
  },
  dark: {
    backgroundColor: ON_DARK.fill,
    borderColor: ON_DARK.line,
    color: ON_DARK.ink,
    ...darkField,
  },
  lit: { borderColor: c.accent },
}));
