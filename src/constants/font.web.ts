/** The browser takes letters that Archivo lacks, such as Chinese, from the system's own font. */
const FALLBACK = ', system-ui, sans-serif';

export const Font = {
  regular: `Archivo_400Regular${FALLBACK}`,
  medium: `Archivo_500Medium${FALLBACK}`,
  semibold: `Archivo_600SemiBold${FALLBACK}`,
  bold: `Archivo_700Bold${FALLBACK}`,
};
