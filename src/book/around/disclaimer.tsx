import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';

import { useBookPage } from '../page/book-page';

/** Who wrote the evaluation, and what to do about a mistake in it. */
export function Disclaimer() {
  const { insight, canReport, contributors, sheets, uiLang, t } = useBookPage();
  const s = useStyles();
  if (!insight) return null;
  if (!canReport) {
    // Nothing could be found out about the book, so there is no evaluation to comment on.
    return insight.evidence_level === 'none' ? null : <Text style={s.text}>{t.disclaimer}</Text>;
  }
  return (
    <Text accessibilityRole="button" style={s.text} onPress={() => sheets.open('report')}>
      {t.disclaimer}
      {contributors?.copied ? t.copiedNote : uiLang === 'en' && ' '}
      {t.sharedNote}
      <Text style={s.action}>{t.reportAction}</Text>
      {t.fixNote}
    </Text>
  );
}

const useStyles = themedStyles((c) => ({
  text: {
    paddingHorizontal: 4,
    fontFamily: Font.regular,
    fontSize: 12,
    lineHeight: 18,
    color: c.ink3,
  },
  action: { fontFamily: Font.semibold, color: c.accentText },
}));
