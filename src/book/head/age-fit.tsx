/*
 * Tells a grown-up in one line whether the book suits the child's present age, and opens the age
 * view when tapped. `judge` makes the verdict and its sentence from the page's data, or null if
 * something it needs is missing. `AgeFit` then draws the sentence with the child's name picked
 * out, or nothing at all.
 */
import { Pressable, View } from 'react-native';

import { type AgeFit as Fit, ageFit, ageMonths, formatAge } from '@/api/current-child';
import { SHORT_PAGES } from '@/constants/short-book';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';

import { percent, reactionSplit } from '../ages/reaction-split';
import { type BookPage, useBookPage } from '../page/book-page';

/** A child who is so many years too young gets nothing out of a book's pictures either. */
const FAR_TOO_EARLY = 2;

/**
 * Children never get a verdict. The early returns also ensure that `fit` is one of the three keys
 * of `says` below.
 */
function judge(page: BookPage): { fit: Fit; name: string; text: string } | null {
  const { access, book, child, insight, unidentified, community, uiLang, t } = page;
  const ages = insight?.listen_age;
  const age = child && formatAge(child.birthday, uiLang);
  if (access.isChild || !child || !age || !ages || unidentified) return null;
  const fit = ageFit(child, ages.min, ages.max);
  if (fit === 'unknown') return null;
  const months = ageMonths(child.birthday);
  // A set never counts as a novel, and a book with an unknown number of pages counts as short.
  const isNovel = book.kind !== 'set' && (book.pages ?? 0) > SHORT_PAGES;
  // Matters only for a child who is too young. For a book from 4 years and a child of 18 months, 4
  // - 1.5 = 2.5 reaches the limit of 2, so the text is `ageJudgeLater`; at 30 months the
  // difference is 1.5, and a short book gets `ageJudgeYoung`.
  const canWait = isNovel || ages.min - months! / 12 >= FAR_TOO_EARLY;
  const says = {
    fit: t.ageJudgeFit,
    young: canWait ? t.ageJudgeLater : t.ageJudgeYoung,
    old: t.ageJudgeOld,
  }[fit];
  // May give nothing to report; the verdict then stands alone, without a separator.
  const liked = reactionSplit(community, months === null ? null : months / 12, t);
  const loved =
    liked && t.ageReal.reactionLine(liked.label, percent(liked.counts.loved, liked.total));
  return {
    fit,
    name: child.name,
    text: [says(child.name, age), loved].filter(Boolean).join(' · '),
  };
}

/** Whether the book suits the child now; leads to the ruler that shows why. */
export function AgeFit() {
  const page = useBookPage();
  const s = useStyles();
  const c = useColors();
  const judged = judge(page);
  if (!judged) return null;
  const { fit, name, text } = judged;
  const fits = fit === 'fit';
  // Cuts the sentence around the name to style it separately. For a three-letter name at position
  // 5, the parts are 0 to 5, the name, and 8 to the end.
  const at = text.indexOf(name);
  return (
    <Pressable
      accessibilityRole="button"
      onPress={page.showAges}
      style={({ pressed }) => [s.strip, !fits && s.plain, pressed && s.pressed]}
    >
      <View style={[s.dot, !fits && s.dimDot]} />
      <Text style={s.text}>
        {text.slice(0, at)}
        <Text style={[s.name, !fits && s.plainName]}>{name}</Text>
        {text.slice(at + name.length)}
      </Text>
      <MIcon name="chevronRight" size={18} color={fits ? c.accentText : c.chevron} />
    </Pressable>
  );
}

/**
 * The base styles are for a book that fits; `plain`, `dimDot` and `plainName` come later in the
 * style arrays and override only the colours.
 */
const useStyles = themedStyles((c) => ({
  strip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingVertical: 12,
    paddingHorizontal: 14,
    borderRadius: Radius.inner,
    backgroundColor: c.tint,
  },
  plain: { backgroundColor: c.softCard },
  pressed: { opacity: 0.7 },
  dot: { width: 8, height: 8, borderRadius: 4, backgroundColor: c.accent },
  dimDot: { backgroundColor: c.dotOff },
  text: { flex: 1, fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink2 },
  name: { fontFamily: Font.bold, color: c.accentText },
  plainName: { color: c.ink2 },
}));
