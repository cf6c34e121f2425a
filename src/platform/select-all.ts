import { type TextInput } from 'react-native';

/** Selects all of a field's text, so that whatever is typed next takes its place. */
export const selectAll = (field: TextInput, text: string): void =>
  field.setSelection(0, text.length);
