/*
 * Puts the sign-in page together and holds what its parts share: the alert's text, which sheet is
 * open, the height of the foot band and the ref to the code field. `useService` supplies the mode
 * and the server's details, `useSignIn` acts on them, and both go down to the rows, the other ways
 * in and the capsule. Errors from all these parts end in the same alert. The page reports itself
 * ready for the splash once it is laid out, the service is known well enough to show, and the logo
 * is drawn or has taken too long.
 */
import { router } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { type TextInput, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useIsGuest } from '@/api/guest';
import { markLoginReady } from '@/lib/ready';
import { whenDrawn } from '@/lib/when-drawn';
import { AlertModal } from '@/ui/alert-modal';
import { BrandLogo } from '@/ui/brand';
import { useCapsuleBaseBottom } from '@/ui/capsule';
import { dismissKeyboard } from '@/ui/dismiss-keyboard';
import { LangToggle } from '@/ui/lang-toggle';
import { backToTabs } from '@/ui/navigation';
import { Text } from '@/ui/text';
import { Column, Font, Space, themedStyles } from '@/ui/theme';
import { TypingScroll } from '@/ui/typing-scroll';
import { useKeyboardHeight } from '@/ui/use-keyboard-height';
import { useLowWindow } from '@/ui/use-low-window';
import { useStrings } from '@/ui/use-strings';

import { FootBand, GuestLink } from './foot-band';
import { GuestSheet, useGuestEntry } from './guest-sheet';
import { SignInRows } from './sign-in-rows';
import { SubmitCapsule } from './submit-capsule';
import { PairingSheet } from './pairing-sheet';
import { useService } from './use-service';
import { useSignIn } from './use-sign-in';
import { WaysIn } from './ways-in';

/** If the window is less high than this, the logo and the space around the name are smaller. */
const LOW = 700;
/** After this time, the splash doesn't wait for the logo any longer. */
const LOGO_WITHIN_MS = 600;

/** Signing in, signing up, a forgotten password, a child's device, and a look around. */
export function LoginScreen() {
  const s = useStyles();
  const { top } = useSafeAreaInsets();
  const { height } = useWindowDimensions();
  // A window 667 high gets the small logo of 48, and one of 700 or more gets the logo of 64.
  const isLow = height < LOW;
  /** The fields stand beside the name, since there is no room for them under it. */
  const isBeside = useLowWindow();
  const [alert, setAlert] = useState('');
  // One value for both sheets, so that they can't be open at the same time.
  const [sheet, setSheet] = useState<'pairing' | 'guest' | null>(null);
  const close = () => setSheet(null);

  // Shared by the rows, which attach it to the input, and by `useSignIn`, which can then reach
  // that input.
  const codeField = useRef<TextInput>(null);
  const service = useService();
  const signIn = useSignIn({ service, codeField, onError: setAlert });
  const guest = useGuestEntry(close, setAlert);
  const isGuest = useIsGuest();
  // Someone who is a guest already has the sample family, so they go straight back to the tabs
  // without the sheet.
  const lookAround = () => {
    dismissKeyboard();
    if (isGuest) backToTabs(router);
    else setSheet('guest');
  };

  // Stays 0 until the band has reported its height. The scroll view adds 12 to it, which is as far
  // as the band's fade reaches above the band.
  const [bandHeight, setBandHeight] = useState(0);
  const keyboard = useKeyboardHeight();
  const base = useCapsuleBaseBottom();
  const ready = useReady(service.shown);

  // Until the service can be shown, the fields are laid out but transparent and deaf to touches,
  // so they don't shift the page when they appear. The band and the guests' link are left out
  // altogether until then.
  return (
    <View style={[s.page, { paddingTop: top }]} onLayout={ready.laidOut}>
      <TypingScroll style={[s.content, isBeside && s.beside]} below={bandHeight + 12}>
        <View style={isBeside && s.half}>
          <View style={s.top}>
            <BrandLogo style={isLow ? s.smallLogo : s.logo} onDisplay={ready.logoDrawn} />
            <LangToggle />
          </View>
          <Brand isLow={isLow} />
        </View>
        <View
          style={[
            {
              opacity: service.shown ? 1 : 0,
              pointerEvents: service.shown ? 'auto' : 'none',
            },
            isBeside && s.half,
          ]}
        >
          <SignInRows service={service} signIn={signIn} codeField={codeField} />
          <WaysIn
            service={service}
            signIn={signIn}
            onPair={() => setSheet('pairing')}
            hidden={keyboard > 0}
          />
        </View>
      </TypingScroll>
      {service.shown && (
        <FootBand
          base={base}
          service={service}
          hidden={keyboard > 0}
          onHeight={setBandHeight}
          onError={setAlert}
        />
      )}
      <SubmitCapsule service={service} signIn={signIn} />
      {service.shown && (
        <GuestLink
          base={base}
          hidden={keyboard > 0}
          isGuest={isGuest}
          entering={guest.busy}
          disabled={signIn.busy}
          onPress={lookAround}
        />
      )}
      <AlertModal visible={!!alert} message={alert} onClose={() => setAlert('')} />
      <PairingSheet visible={sheet === 'pairing'} onClose={close} />
      <GuestSheet visible={sheet === 'guest'} entry={guest} />
    </View>
  );
}

function Brand({ isLow }: { isLow: boolean }) {
  const s = useStyles();
  const { loginPage, brand } = useStrings();
  return (
    <View style={{ marginTop: isLow ? 14 : 24, marginBottom: isLow ? 14 : 28 }}>
      <Text accessibilityRole="header" style={s.name}>
        {loginPage.brand}
      </Text>
      <Text style={s.slogan}>{brand.slogan}</Text>
    </View>
  );
}

/** The splash stays until the page and its logo are drawn. */
function useReady(shown: boolean) {
  // Layout, logo and service can come in any order; `ready` waits for all three.
  const [laidOut, setLaidOut] = useState(false);
  const [logoDrawn, setLogoDrawn] = useState(false);
  // After 600 ms the logo counts as drawn even if it never reports, so a slow picture can't hold
  // up the splash. If it has been drawn before that, setting the same value again changes nothing.
  useEffect(() => {
    const timer = setTimeout(() => setLogoDrawn(true), LOGO_WITHIN_MS);
    return () => clearTimeout(timer);
  }, []);
  const ready = laidOut && logoDrawn && shown;
  // `ready` means that the state is complete, not that it is on the screen yet, so the mark goes
  // through `whenDrawn`. Its result is handed to React as the effect's cleanup.
  useEffect(() => {
    if (ready) return whenDrawn(markLoginReady);
  }, [ready]);
  return { laidOut: () => setLaidOut(true), logoDrawn: () => setLogoDrawn(true) };
}

/**
 * `beside` comes after `content` in the style list, so its wider `maxWidth` replaces the 480 when
 * the fields stand next to the name. `half` then gives both sides an equal share.
 */
const useStyles = themedStyles((c) => ({
  page: { flex: 1, backgroundColor: c.ground },
  content: {
    width: '100%',
    maxWidth: 480,
    alignSelf: 'center',
    paddingTop: 12,
    paddingHorizontal: Space.page,
  },
  beside: { flexDirection: 'row', gap: 24, maxWidth: Column.maxWidth },
  half: { flex: 1 },
  top: { flexDirection: 'row', alignItems: 'flex-start', justifyContent: 'space-between' },
  logo: { width: 64, height: 64 },
  smallLogo: { width: 48, height: 48 },
  name: { fontFamily: Font.bold, fontSize: 30, lineHeight: 40, color: c.ink },
  slogan: { fontFamily: Font.regular, fontSize: 15, lineHeight: 22, color: c.ink3 },
}));
