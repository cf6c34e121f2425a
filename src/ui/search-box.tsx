import { type Ref, useImperativeHandle, useRef, useState } from 'react';
import {
  Pressable,
  TextInput,
  type TextInputProps,
  type TextInputSubmitEditingEvent,
  View,
} from 'react-native';

import { Limits } from '@/constants/limits';
import { keepFocus } from '@/platform/browser-styles';
import { keyboardHeight } from '@/platform/keyboard';
import { selectAll } from '@/platform/select-all';

import { sizeToFit } from './capsule/fit-one-line';
import { IconClose, IconSearch } from './icons';
import { Font, themedStyles, useColors } from './theme';
import { useStrings } from './use-strings';

interface SearchBoxProps extends Omit<TextInputProps, 'style' | 'placeholder'> {
  /** Stands in the empty box, and is its name for screen readers. */
  hint: string;
  /** Has a button that empties the box. */
  clears?: boolean;
  onChangeText: (text: string) => void;
  ref?: Ref<TextInput>;
}

const SIZE = 15;

export function SearchBox({ hint, clears, ref, ...input }: SearchBoxProps) {
  const c = useColors();
  const s = useStyles();
  const { capsule } = useStrings();
  const [room, setRoom] = useState(Infinity);
  const field = useRef<TextInput>(null);
  useImperativeHandle(ref, () => field.current!);
  const submit = (event: TextInputSubmitEditingEvent) => {
    input.onSubmitEditing?.(event);
    // A keyboard on the screen goes, since it covers what was found. With a real one, the next
    // search can be typed at once. Hand-held scanners type like that: a barcode, Enter, the next one.
    if (keyboardHeight() > 0) field.current?.blur();
    else if (field.current) selectAll(field.current, event.nativeEvent.text);
  };
  return (
    <View style={s.box}>
      <IconSearch size={17} color={c.ink3} />
      <TextInput
        accessibilityLabel={hint}
        allowFontScaling={false}
        maxLength={Limits.search}
        placeholder={hint}
        placeholderTextColor={c.ink4}
        returnKeyType="search"
        onLayout={({ nativeEvent }) => setRoom(nativeEvent.layout.width)}
        {...input}
        ref={field}
        blurOnSubmit={false}
        onSubmitEditing={submit}
        // A long hint is written smaller, because phones would cut it.
        style={[s.input, { fontSize: input.value ? SIZE : sizeToFit(hint, room, SIZE, 0.8) }]}
      />
      {clears && !!input.value && (
        <Pressable
          {...keepFocus}
          accessibilityRole="button"
          accessibilityLabel={capsule.inboxClear}
          hitSlop={10}
          onPress={() => input.onChangeText('')}
          style={s.clear}
        >
          <IconClose size={10} color={c.surface} strokeWidth={3} />
        </Pressable>
      )}
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  box: {
    height: 40,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 14,
    borderRadius: 20,
    backgroundColor: c.surface,
  },
  input: {
    flex: 1,
    minWidth: 0,
    height: '100%',
    padding: 0,
    fontFamily: Font.regular,
    color: c.ink,
    outlineStyle: 'solid',
    outlineWidth: 0,
  },
  clear: {
    width: 18,
    height: 18,
    borderRadius: 9,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: c.ink4,
  },
}));
