import { AFTER_FIRST_UNLOCK, deleteItemAsync, getItemAsync, setItemAsync } from 'expo-secure-store';

/**
 * Lets the app read its secrets while the phone is locked, since iOS may then start it to report
 * that an upload has ended.
 */
const OPTIONS = { keychainAccessible: AFTER_FIRST_UNLOCK };

export const readSecret = (name: string): Promise<string | null> => getItemAsync(name);

/** Null removes the entry. */
export const writeSecret = (name: string, value: string | null): Promise<void> =>
  value === null ? deleteItemAsync(name) : setItemAsync(name, value, OPTIONS);
