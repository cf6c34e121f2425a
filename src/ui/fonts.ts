/*
 * Loads the four weights of the app's typeface and tells the caller when it can stop waiting for
 * them.
 */
import { Archivo_400Regular } from '@expo-google-fonts/archivo/400Regular';
import { Archivo_500Medium } from '@expo-google-fonts/archivo/500Medium';
import { Archivo_600SemiBold } from '@expo-google-fonts/archivo/600SemiBold';
import { Archivo_700Bold } from '@expo-google-fonts/archivo/700Bold';
import { useFonts } from 'expo-font';

/** True once the app's fonts are there, or cannot be had. */
export function useAppFonts(): boolean {
  // The keys become the names that styles must use as `fontFamily`.
  const [loaded, error] = useFonts({
    Archivo_400Regular,
    Archivo_500Medium,
    Archivo_600SemiBold,
    Archivo_700Bold,
  });
  // An error also ends the wait, or a font that fails to load would hold up the caller for good.
  return loaded || error !== null;
}
