/*
 * Shows where the evaluation of a book stands: a waiting card, an error to press, or an offer with
 * a button. The branches are tried in that order and the first that fits wins; in the remaining
 * cases nothing is drawn. Presses go through run to the functions in analyze, which start the
 * work.
 */
import { ActivityIndicator, Pressable } from 'react-native';

import { aiErrorText } from '@/jobs/ai-errors';
import { isPlaceholderVolume } from '@/lib/book-title';
import { Card } from '@/ui/card';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';

import { useBookPage } from '../page/book-page';
import { analyzeOnline, askToAnalyze } from './analyze';

/** Says that the evaluation is on its way or has failed; if nobody has asked for one, offers it. */
export function AnalysisState() {
  const page = useBookPage();
  const { book, access, insight, analyzing, unidentified, unidentifiedIdle } = page;
  const { readingPages, evaluates, run, t } = page;
  const s = useStyles();
  const c = useColors();
  // This comes before the tests for insight and for a child, so a child also sees the waiting
  // card, and so does a book that is being evaluated anew.
  if (analyzing) {
    return (
      <Card style={s.waiting}>
        <ActivityIndicator color={c.accentText} />
        <Text style={[s.body, s.fill]}>{evaluates ? t.analyzing : t.pendingBookHint}</Text>
      </Card>
    );
  }
  // Beyond this point the component only deals with starting an evaluation, so it stops for a
  // child, for a book that already has one, and where evaluates is false.
  if (insight || access.isChild || !evaluates) return null;
  if (book.ai_error) {
    // unidentifiedIdle is also the condition for IdentificationCard, so the error gives way to
    // that card's offers.
    if (unidentifiedIdle) return null;
    // A retry goes straight to analyzeOnline, without the question about pages.
    return (
      <Pressable
        accessibilityRole="button"
        onPress={() => run(analyzeOnline)}
        style={({ pressed }) => [s.failed, pressed && s.pressed]}
      >
        <Text style={s.failedText}>{t.analyzeFailed(aiErrorText(book.ai_error, t))}</Text>
      </Pressable>
    );
  }
  // The error is tested earlier, so it can still show for a restricted book, which gets no offer
  // here.
  if (unidentified || isPlaceholderVolume(book) || book.audience === 'restricted') return null;
  const isAdult = book.audience === 'adult';
  const { title, body, action } = isAdult ? t.adultCard : t.notAnalyzedCard;
  // A book for adults goes straight to analyzeOnline, while others get the choice in askToAnalyze.
  // While pages are being read, a line of text takes the place of the button, so no second
  // evaluation starts from here; a book for adults keeps its button.
  return (
    <Card style={s.card}>
      <Text style={s.title}>{title}</Text>
      <Text style={s.body}>{body}</Text>
      {readingPages && !isAdult ? (
        <Text style={s.body}>{t.pageEvidence.task(1)}</Text>
      ) : (
        <Pressable
          accessibilityRole="button"
          onPress={() => run(isAdult ? analyzeOnline : askToAnalyze)}
          style={({ pressed }) => [s.button, pressed && s.pressed]}
        >
          <Text style={s.buttonText}>{action}</Text>
          <MIcon name="chevronRight" size={18} color={c.tintInk} />
        </Pressable>
      )}
    </Card>
  );
}

const useStyles = themedStyles((c) => ({
  waiting: { flexDirection: 'row', alignItems: 'center', gap: 14 },
  fill: { flex: 1 },
  card: { gap: 8 },
  title: { fontFamily: Font.bold, fontSize: 17, lineHeight: 24, color: c.ink },
  body: { fontFamily: Font.regular, fontSize: 13.5, lineHeight: 21, color: c.ink2 },
  button: {
    alignSelf: 'flex-start',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 2,
    marginTop: 4,
    paddingVertical: 9,
    paddingLeft: 16,
    paddingRight: 10,
    borderRadius: Radius.pill,
    backgroundColor: c.tint,
  },
  buttonText: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 19, color: c.tintInk },
  pressed: { opacity: 0.7 },
  failed: { padding: 16, borderRadius: Radius.card, backgroundColor: c.dangerTint },
  failedText: { fontFamily: Font.medium, fontSize: 13.5, lineHeight: 20, color: c.danger },
}));
