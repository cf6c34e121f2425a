import { useState } from 'react';

/**
 * What a field for a number or code gets, so that its page only sees the digits 0 to 9. The field
 * keeps the digits as they were typed, such as wide or Arabic ones. If they changed there, a keyboard
 * that composes its text, such as a Japanese one, would write them a second time.
 */
export function useTypedDigits(
  value: string,
  digitsOf: (text: string) => string,
  onChange: (digits: string) => void,
) {
  const [typed, setTyped] = useState('');
  const isSame = typed.length === value.length && digitsOf(typed) === value;
  return {
    value: isSame ? typed : value,
    onChangeText(text: string) {
      setTyped(text);
      onChange(digitsOf(text));
    },
  };
}
