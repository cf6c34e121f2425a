import { Font, themedStyles } from '@/ui/theme';

/** What the steps of the welcome have in common. */
export const useStepStyles = themedStyles((c) => ({
  title: { fontFamily: Font.bold, fontSize: 27, lineHeight: 36, color: c.ink },
  sub: {
    marginTop: 6,
    marginBottom: 18,
    fontFamily: Font.regular,
    fontSize: 15,
    lineHeight: 22,
    color: c.ink2,
  },
  label: {
    marginBottom: 8,
    fontFamily: Font.semibold,
    fontSize: 13,
    lineHeight: 18,
    color: c.ink2,
  },
}));
