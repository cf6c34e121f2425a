/*
 * Takes the code that pairs this device and offers two other ways on: sending a grown-up a link,
 * or looking at the sample shelf. The code, its error and the busy flag live in the pairing hook,
 * which starts by itself once enough digits are typed, so the page needs no button to submit. Both
 * sheets hang on a single state, and the capsule and the foot come and go with overlays and the
 * keyboard. For a guest, who already has the sample, the same buttons lead elsewhere.
 */
import { router } from 'expo-router';
import { useState } from 'react';
import { Keyboard, Pressable, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useIsGuest } from '@/api/guest';
import { setAgeAnswer } from '@/store/consent';
import { CapsuleButton, FloatingCapsule, useCapsuleBaseBottom } from '@/ui/capsule';
import { LangToggle } from '@/ui/lang-toggle';
import { backToTabs, resetTo } from '@/ui/navigation';
import { useOverlayCount } from '@/ui/overlay';
import { PairCodeInput } from '@/ui/pair-code-input';
import { Text } from '@/ui/text';
import { CapsuleHeight, Column, Font, Radius, themedStyles } from '@/ui/theme';
import { TypingScroll } from '@/ui/typing-scroll';
import { useKeyboardHeight } from '@/ui/use-keyboard-height';
import { useLowWindow } from '@/ui/use-low-window';
import { useStrings } from '@/ui/use-strings';

import { SampleSheet } from './sample-sheet';
import { SendSheet } from './send-sheet';
import { ServerField } from './server-field';
import { usePairing } from './use-pairing';

/** The capsule lies higher than usual, to leave room for the button to the sample shelf. */
const CAPSULE_LIFT = 40;
/**
 * Added to the bottom inset as the room under the scrolled content, because the capsule and the
 * foot lie over the lower end of the page. An inset of 34 makes it 204.
 */
const BELOW_CONTENT = 170;

/** Where a child starts: a grown-up gives it a code. */
export function KidEntryScreen() {
  const { kidEntry: t, loginPage } = useStrings();
  const s = useStyles();
  const insets = useSafeAreaInsets();
  const base = useCapsuleBaseBottom();
  const keyboard = useKeyboardHeight();
  const isLow = useLowWindow();
  const isGuest = useIsGuest();
  // The capsule is taken away while an overlay is open and comes back when the count is 0 again.
  const isCovered = useOverlayCount() > 0;
  // `type` receives the whole text, not the last key. It stores the text, clears the old error and
  // starts pairing when the sixth digit arrives, unless the text is the same as before.
  const { code, error, busy, type } = usePairing();
  // One value for both sheets, so they can't be open at the same time; null means neither is.
  const [sheet, setSheet] = useState<'send' | 'sample' | null>(null);
  const close = () => setSheet(null);

  // The answer is cleared first, so it is already gone when a guest lands on the login page. For
  // anybody else this handler only clears the answer and doesn't navigate.
  const chooseAgain = async () => {
    await setAgeAnswer(null);
    if (isGuest) resetTo(router, '/login');
  };
  // A guest goes straight back to the tabs. Others first get the sheet that explains the sample,
  // since entering it can replace what is on the phone.
  const lookAround = () => {
    Keyboard.dismiss();
    if (isGuest) backToTabs(router);
    else setSheet('sample');
  };

  // Both text buttons are disabled while a pairing runs, so they can't lead away in the middle of
  // it. The foot is drawn only at a keyboard height of 0, which leaves the room to the code while
  // typing. Its button keeps at least 18 from the lower edge: an inset of 0 gives 16 + 2, an inset
  // of 34 gives 36. In a low window the title and the steps stand side by side.
  return (
    <View style={[s.page, { paddingTop: insets.top }]}>
      <TypingScroll style={s.content} below={insets.bottom + BELOW_CONTENT}>
        <View style={s.top}>
          <Pressable
            accessibilityRole="button"
            disabled={busy}
            hitSlop={12}
            onPress={() => void chooseAgain()}
          >
            <Text style={s.link}>{t.wrong}</Text>
          </Pressable>
          <LangToggle />
        </View>
        <View style={[s.intro, isLow && s.lowIntro]}>
          <View style={isLow && s.half}>
            <Text accessibilityRole="header" style={s.title}>
              {t.title}
            </Text>
            <Text style={s.sub}>{t.sub}</Text>
          </View>
          <View style={isLow && s.half}>
            {t.steps.map((step, at) => (
              <View key={step} style={s.step}>
                <Text style={s.number}>{at + 1}</Text>
                <Text style={s.stepText}>{step}</Text>
              </View>
            ))}
          </View>
        </View>
        <ServerField />
        <View style={s.card}>
          <Text style={s.label}>{t.codeLabel}</Text>
          <PairCodeInput label={t.codeLabel} code={code} onChange={type} />
          {busy && <Text style={s.note}>{loginPage.pairBusy}</Text>}
          {!!error && (
            <Text accessibilityRole="alert" style={[s.note, s.error]}>
              {error}
            </Text>
          )}
        </View>
      </TypingScroll>
      {keyboard === 0 && (
        <View style={[s.foot, { height: base + CAPSULE_LIFT + CapsuleHeight }]}>
          <Pressable
            accessibilityRole="button"
            disabled={busy}
            onPress={lookAround}
            style={[s.guest, { bottom: Math.max(insets.bottom, 16) + 2 }]}
          >
            <Text style={s.guestLabel}>{isGuest ? loginPage.guestBack : loginPage.guestEnter}</Text>
          </Pressable>
        </View>
      )}
      {!isCovered && (
        <FloatingCapsule lift={CAPSULE_LIFT}>
          <CapsuleButton
            tone="accent"
            label={t.send}
            icon="share"
            onPress={() => setSheet('send')}
          />
        </FloatingCapsule>
      )}
      <SendSheet visible={sheet === 'send'} onClose={close} />
      <SampleSheet visible={sheet === 'sample'} onClose={close} />
    </View>
  );
}

/**
 * A step's number becomes a disc because its radius of 13 is half its size of 26, and the line
 * height of 26 centres the digit. `box-none` on the foot lets touches through to the page behind
 * it, except on the button.
 */
const useStyles = themedStyles((c, shadows) => ({
  page: { flex: 1, backgroundColor: c.ground },
  content: { ...Column, paddingTop: 14, paddingHorizontal: 24 },
  top: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  link: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.accentText },
  intro: { marginTop: 34 },
  lowIntro: { flexDirection: 'row', gap: 24, marginTop: 16 },
  half: { flex: 1 },
  title: { fontFamily: Font.bold, fontSize: 27, lineHeight: 36, color: c.ink },
  sub: {
    marginTop: 8,
    marginBottom: 22,
    fontFamily: Font.regular,
    fontSize: 15,
    lineHeight: 23,
    color: c.ink2,
  },
  step: { flexDirection: 'row', alignItems: 'center', gap: 12, marginBottom: 12 },
  number: {
    width: 26,
    height: 26,
    borderRadius: 13,
    overflow: 'hidden',
    textAlign: 'center',
    fontFamily: Font.semibold,
    fontSize: 13,
    lineHeight: 26,
    backgroundColor: c.tint,
    color: c.tintInk,
  },
  stepText: { flex: 1, fontFamily: Font.medium, fontSize: 15, lineHeight: 22, color: c.ink },
  card: {
    alignItems: 'center',
    gap: 16,
    marginTop: 14,
    paddingHorizontal: 12,
    paddingVertical: 22,
    borderRadius: Radius.card,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  label: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.ink2 },
  note: {
    textAlign: 'center',
    fontFamily: Font.medium,
    fontSize: 14,
    lineHeight: 20,
    color: c.ink3,
  },
  error: { color: c.danger },
  // Hides what scrolls behind the capsule and the button under it.
  foot: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    backgroundColor: c.ground,
    pointerEvents: 'box-none',
  },
  guest: {
    position: 'absolute',
    alignSelf: 'center',
    minHeight: 36,
    justifyContent: 'center',
    paddingHorizontal: 16,
  },
  guestLabel: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.ink3 },
}));
