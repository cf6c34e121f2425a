import { Archivo_400Regular } from '@expo-google-fonts/archivo/400Regular';
import { Archivo_500Medium } from '@expo-google-fonts/archivo/500Medium';
import { Archivo_600SemiBold } from '@expo-google-fonts/archivo/600SemiBold';
import { Archivo_700Bold } from '@expo-google-fonts/archivo/700Bold';
import { Asset } from 'expo-asset';

import { LONGEST_START_MS } from '@/lib/ready';
import { signal, useSignal } from '@/lib/signal';
import { within } from '@/lib/within';

const ready = signal(false);

const faces = Object.entries({
  Archivo_400Regular,
  Archivo_500Medium,
  Archivo_600SemiBold,
  Archivo_700Bold,
}).map(([family, file]) => ({
  family,
  weight: family.replace(/\D/g, ''),
  source: `url("${Asset.fromModule(file).uri}")`,
}));

/**
 * Each face says its weight, or the browser would thicken the bold ones once more. They stand in a
 * style sheet, where the capture of a card for sharing looks for its fonts.
 */
const sheet = document.createElement('style');
sheet.textContent = faces
  .map(
    ({ family, weight, source }) =>
      `@font-face{font-family:${family};font-weight:${weight};src:${source}}`,
  )
  .join('');
document.head.append(sheet);

// The fonts are asked for only when the style sheet is complete: Safari never answers for a font
// whose sheet has changed since.
const loads = faces.map(({ family, weight }) => document.fonts.load(`${weight} 1em ${family}`));
void within(LONGEST_START_MS, Promise.allSettled(loads), null).then(() => ready.set(true));

/** True once the app's fonts are there, or cannot be had. */
export const useAppFonts = (): boolean => useSignal(ready);
