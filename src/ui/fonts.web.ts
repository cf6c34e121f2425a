import { Archivo_400Regular } from '@expo-google-fonts/archivo/400Regular';
import { Archivo_500Medium } from '@expo-google-fonts/archivo/500Medium';
import { Archivo_600SemiBold } from '@expo-google-fonts/archivo/600SemiBold';
import { Archivo_700Bold } from '@expo-google-fonts/archivo/700Bold';
import { Asset } from 'expo-asset';

import { signal, useSignal } from '@/lib/signal';

const ready = signal(false);

const sheet = document.head.appendChild(document.createElement('style'));

/**
 * Each face says its weight, or the browser would thicken the bold ones once more. They stand in a
 * style sheet, where pictures of a view find them.
 */
const faces = Object.entries({
  Archivo_400Regular,
  Archivo_500Medium,
  Archivo_600SemiBold,
  Archivo_700Bold,
}).map(([family, file]) => {
  const weight = family.replace(/\D/g, '');
  const source = `url("${Asset.fromModule(file).uri}")`;
  sheet.append(`@font-face{font-family:${family};font-weight:${weight};src:${source}}`);
  return document.fonts.load(`${weight} 1em ${family}`);
});
void Promise.allSettled(faces).then(() => ready.set(true));

/** True once the app's fonts are there, or cannot be had. */
export const useAppFonts = (): boolean => useSignal(ready);
