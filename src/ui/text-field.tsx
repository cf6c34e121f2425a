import { type Ref, use } from 'react';
import { TextInput, type TextInputProps } from 'react-native';

import { digitsIn } from '@/lib/digits';
import { darkField, growing } from '@/platform/browser-styles';

import { SheetOpen } from './sheet/open';
import { Font, ON_DARK, Radius, themedStyles, useColors } from './theme';
import { useTypedDigits } from './use-typed-digits';

interface TextFieldProps extends TextInputProps {
  /** The field's name for screen readers. */
  label: string;
  /** The frame has the accent colour, whether or not the field has the focus. */
  lit?: boolean;
  /** Stands on a dark sheet. */
  dark?: boolean;
  ref?: Ref<TextInput>;
}

/** A field for one line of text, or with `multiline` for as many as are written, up to a height. */
export function TextField({ label, lit = false, dark = false, style, ...input }: TextFieldProps) {
  const s = useStyles();
  const { ink4 } = useColors();
  const { keyboardType, maxLength, value = '', onChangeText, onSubmitEditing } = input;
  const isOpen = use(SheetOpen);
  // Keeps only the digits: a computer's keyboard has other keys, too, and a pasted number may have
  // signs around it.
  const digits = useTypedDigits(
    value,
    (text) => digitsIn(text, maxLength),
    (typed) => onChangeText?.(typed),
  );
  return (
    <TextInput
      accessibilityLabel={label}
      allowFontScaling={false}
      placeholderTextColor={dark ? ON_DARK.ink3 : ink4}
      {...input}
      {...(keyboardType === 'number-pad' && { ...digits, maxLength: undefined })}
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
