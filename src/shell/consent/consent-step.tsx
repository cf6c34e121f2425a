/*
 * Shows the consent text, links to the legal pages, and the buttons to agree or refuse. `minor`
 * selects the wording for a guardian, and the local `refused` switches to a second text that
 * explains why consent is needed. `failed` belongs to the links alone and shows an error if a page
 * didn't open. Agreeing and correcting the age are passed to the parent, which decides what comes
 * next.
 */
import { useState } from 'react';
import { Pressable, View } from 'react-native';

import { APP_FILING_NO } from '@/constants/edition';
import { exitApp } from '@/platform/exit';
import { FadeScroll } from '@/ui/fade-scroll';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { type LegalPage, useLegalPages } from '@/ui/use-legal-pages';

interface ConsentStepProps {
  minor: boolean;
  /**
   * Can also be called after a refusal, since the agree button stays on the second text.
   */
  onAgree: () => void;
  /** Lets the user correct the age. Null if the app hasn't just asked for it. */
  onWrongAge: (() => void) | null;
}

export function ConsentStep({ minor, onAgree, onWrongAge }: ConsentStepProps) {
  const s = useStyles();
  const c = useColors();
  const t = useStrings().consent;
  const [refused, setRefused] = useState(false);
  const [failed, setFailed] = useState(false);
  const openLegal = useLegalPages();

  // A rejected promise and a result of `false` both count as a failure. The old error is cleared
  // first, so it doesn't stand there while the next page opens.
  const open = async (page: LegalPage) => {
    setFailed(false);
    setFailed(!(await openLegal(page).catch(() => false)));
  };
  // The first press only changes the text; the second one leaves the app. Nothing sets `refused`
  // back to false, so the first text returns only with a fresh mount, for example after the age
  // was corrected.
  const refuse = () => {
    setFailed(false);
    // `exitApp` can be absent. The button is then hidden once the user has refused, so this branch
    // has nothing to do.
    if (refused) exitApp?.();
    else setRefused(true);
  };

  // A refusal takes precedence over `minor` here and leaves no points. Otherwise an adult sees the
  // camera point first, followed by `t.points` if there is a filing number, or else by `kept` and
  // `sought`. The texts double as React keys, so no two points may be equal.
  const [title, intro, points] = refused
    ? [t.needTitle, t.needBodyAndroid, []]
    : minor
      ? [t.minorTitle, t.minorIntro, t.minorPoints]
      : [t.title, t.intro, [t.camera, ...(APP_FILING_NO ? t.points : [t.kept, t.sought])]];
  const links: [LegalPage, string][] = [
    ['terms', t.terms],
    ['privacy', t.privacy],
  ];
  // A guardian sees the child rules first, then the terms and privacy. The array is made anew in
  // each render, so the extra link doesn't pile up.
  if (minor) links.unshift(['childRules', t.childRules]);
  // The order of the tests differs from that of the title: a guardian who has refused still gets
  // `minorAgree`, not `agreeContinue`.
  const agree = minor ? t.minorAgree : refused ? t.agreeContinue : t.agree;

  return (
    <>
      <FadeScroll
        fadeColor={c.surface}
        bounces={false}
        overScrollMode="never"
        contentContainerStyle={s.text}
      >
        <Text accessibilityRole="header" style={s.title}>
          {title}
        </Text>
        <Text style={s.body}>{intro}</Text>
        {points.map((point) => (
          <View key={point} style={s.point}>
            <Text style={s.body}>·</Text>
            <Text style={[s.body, s.pointText]}>{point}</Text>
          </View>
        ))}
        <View>
          {links.map(([page, name]) => (
            <Text key={page} style={s.body}>
              {t.linkPrefix}
              <Text accessibilityRole="link" style={s.link} onPress={() => void open(page)}>
                {name}
              </Text>
            </Text>
          ))}
        </View>
        {failed && (
          <Text accessibilityRole="alert" style={s.error}>
            {t.openFail}
          </Text>
        )}
        {!refused && !minor && <Text style={s.body}>{t.outro}</Text>}
      </FadeScroll>
      <View style={s.buttons}>
        {(!refused || exitApp) && (
          <Pressable accessibilityRole="button" onPress={refuse} style={[s.button, s.soft]}>
            <Text style={s.softLabel}>{refused ? t.exit : t.disagree}</Text>
          </Pressable>
        )}
        <Pressable accessibilityRole="button" onPress={onAgree} style={[s.button, s.strong]}>
          <Text style={s.strongLabel}>{agree}</Text>
        </Pressable>
      </View>
      {onWrongAge && (
        <Pressable accessibilityRole="button" onPress={onWrongAge} hitSlop={10} style={s.wrong}>
          <Text style={s.link}>{t.ageWrong}</Text>
        </Pressable>
      )}
    </>
  );
}

/**
 * Both buttons can grow and shrink, and `strong` keeps at least 49% of the row beside a long
 * refusal label. If the refusal button is hidden, `strong` fills the row.
 */
const useStyles = themedStyles((c) => ({
  text: { gap: 12, paddingBottom: 12 },
  title: { fontFamily: Font.bold, fontSize: 20, lineHeight: 28, color: c.ink },
  body: { fontFamily: Font.regular, fontSize: 15, lineHeight: 23, color: c.ink2 },
  point: { flexDirection: 'row', gap: 8 },
  pointText: { flex: 1 },
  link: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 23, color: c.accentText },
  error: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.danger },
  buttons: { flexDirection: 'row', gap: 12, marginTop: 12 },
  button: {
    flexGrow: 1,
    flexShrink: 1,
    minHeight: 50,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 10,
    paddingVertical: 8,
    borderRadius: Radius.pill,
  },
  soft: { backgroundColor: c.chip },
  softLabel: { fontFamily: Font.semibold, fontSize: 16, color: c.ink2, textAlign: 'center' },
  strong: { minWidth: '49%', backgroundColor: c.accent },
  strongLabel: { fontFamily: Font.semibold, fontSize: 16, color: c.onAccent, textAlign: 'center' },
  wrong: { alignSelf: 'center', marginTop: 16 },
}));
