/** Each weight is a font family of its own: a text picks its weight by `fontFamily`. */
export const Font = {
  regular: 'Archivo_400Regular',
  medium: 'Archivo_500Medium',
  semibold: 'Archivo_600SemiBold',
  bold: 'Archivo_700Bold',
};
