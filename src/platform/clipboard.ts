import { setStringAsync } from 'expo-clipboard';

/** Fails when the phone refuses. */
export async function copyText(text: string): Promise<void> {
  await setStringAsync(text);
}
