import { useState } from 'react';
import { type KeyboardTypeOptions } from 'react-native';

import { BottomSheet } from './bottom-sheet';
import { SheetTitle } from './sheet-title';
import { Text } from './text';
import { TextField } from './text-field';
import { Font, themedStyles } from './theme';
import { useStrings } from './use-strings';

interface PromptModalProps {
  visible: boolean;
  title: string;
  description?: string;
  placeholder?: string;
  initialValue?: string;
  keyboardType?: KeyboardTypeOptions;
  maxLength?: number;
  /** For a text of several lines. */
  multiline?: boolean;
  confirmLabel?: string;
  /**
   * Gets the text as it was typed, untrimmed, and the text that stood there at first: the other
   * parent may have changed the stored one since. The caller has to hide the prompt.
   */
  onSubmit: (text: string, before: string) => void;
  onCancel: () => void;
  onClosed?: () => void;
}

/** Asks for a text, of one line unless more are wanted. */
export function PromptModal({
  visible,
  title,
  description,
  placeholder,
  initialValue = '',
  keyboardType = 'default',
  maxLength,
  multiline = false,
  confirmLabel,
  onSubmit,
  onCancel,
  onClosed,
}: PromptModalProps) {
  const s = useStyles();
  const { common } = useStrings();
  const [text, setText] = useState(initialValue);
  const [before, setBefore] = useState(initialValue);
  const [wasVisible, setWasVisible] = useState(visible);
  if (visible !== wasVisible) {
    setWasVisible(visible);
    if (visible) {
      setText(initialValue);
      setBefore(initialValue);
    }
  }
  const submit = () => onSubmit(text, before);
  return (
    <BottomSheet
      visible={visible}
      onClose={onCancel}
      onClosed={onClosed}
      scroll
      avoidKeyboard
      takesFocus
      action={{ label: confirmLabel ?? common.ok, icon: 'check', onPress: submit }}
      secondary={{ kind: 'dismiss', label: common.cancel, onPress: onCancel }}
    >
      <SheetTitle>{title}</SheetTitle>
      {!!description && <Text style={s.description}>{description}</Text>}
      <TextField
        autoFocus
        label={title}
        placeholder={placeholder}
        keyboardType={keyboardType}
        maxLength={maxLength}
        multiline={multiline}
        returnKeyType={multiline ? 'default' : 'done'}
        value={text}
        onChangeText={setText}
        onSubmitEditing={multiline ? undefined : submit}
        style={s.field}
      />
    </BottomSheet>
  );
}

const useStyles = themedStyles((c) => ({
  description: {
    marginTop: 6,
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 21,
    color: c.ink2,
  },
  field: { marginTop: 16 },
}));
