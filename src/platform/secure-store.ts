import { deleteItemAsync, getItemAsync, setItemAsync } from 'expo-secure-store';

export const readSecret = (name: string): Promise<string | null> => getItemAsync(name);

/** Null removes the entry. */
export const writeSecret = (name: string, value: string | null): Promise<void> =>
  value === null ? deleteItemAsync(name) : setItemAsync(name, value);
