import { Font, themedStyles } from '@/ui/theme';

/** Texts of the sheets over the sign-in page. */
export const useSheetText = themedStyles((c) => ({
  title: { fontFamily: Font.bold, fontSize: 20, lineHeight: 28, color: c.ink, marginBottom: 10 },
  body: { fontFamily: Font.regular, fontSize: 15, lineHeight: 23, color: c.ink2 },
  apart: { marginBottom: 22 },
  link: {
    fontFamily: Font.semibold,
    fontSize: 15,
    lineHeight: 23,
    color: c.accentText,
    marginTop: 14,
  },
  error: {
    fontFamily: Font.medium,
    fontSize: 14,
    lineHeight: 20,
    color: c.danger,
    textAlign: 'center',
    marginTop: 14,
  },
}));
