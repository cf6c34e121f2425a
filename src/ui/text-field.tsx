import { type Ref } from 'react';
import { TextInput, type TextInputProps } from 'react-native';

import { Font, Radius, themedStyles, useColors } from './theme';

interface TextFieldProps extends TextInputProps {
  /** What a screen reader calls it. */
  label: string;
  /** Its frame is lit even while somebody writes elsewhere. */
  lit?: boolean;
  ref?: Ref<TextInput>;
}

/** One line of text on a sheet. */
export function TextField({ label, lit = false, style, ...input }: TextFieldProps) {
  const s = useStyles();
  const { ink4 } = useColors();
  return (
    <TextInput
      accessibilityLabel={label}
      allowFontScaling={false}
      placeholderTextColor={ink4}
      {...input}
      style={[s.field, lit && s.lit, style]}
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
  lit: { borderColor: c.accent },
}));
