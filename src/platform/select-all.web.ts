/*
 * Selects through the DOM element itself, which needs no text length.
 */
import { type TextInput } from 'react-native';

export const selectAll = (field: TextInput, _text: string): void =>
  (field as unknown as HTMLInputElement).select();
