/*
 * Draws what stands at the foot of the sign-in page around the capsule: the band behind it with
 * the agreement, and the guests' link under it. Both are placed from the same `base`, so they keep
 * their distance when it changes. The band works out its height from the capsule and the measured
 * agreement, and reports it so that the page can leave room below its fields. Failures to open a
 * legal page go to the caller as text.
 */
import { useState } from 'react';
import { Pressable, View } from 'react-native';

import { CapsuleHeight } from '@/constants/metrics';
import { ScrollFade } from '@/ui/scroll-fade';
import { Text } from '@/ui/text';
import { Font, Space, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { type LegalPage, useLegalPages } from '@/ui/use-legal-pages';
import { Fading } from './fading';
import { signsUp } from './modes';
import { type Service } from './use-service';

/** The capsule stands this much higher than usual, to leave room for the guests' link below it. */
export const CAPSULE_LIFT = 40;
/**
 * The space between the capsule's top and the agreement. It counts in the band's height and in the
 * agreement's position, which have to agree.
 */
const GAP = 14;

interface FootBandProps {
  /** Where a capsule usually stands. */
  base: number;
  service: Service;
  hidden: boolean;
  onHeight: (height: number) => void;
  onError: (text: string) => void;
}

/**
 * A band that hides what scrolls behind the capsule. If signing in can make a new account, the
 * agreement stands on the band.
 */
export function FootBand({ base, service, hidden, onHeight, onError }: FootBandProps) {
  const s = useStyles();
  const { ground } = useColors();
  // A first guess of two lines at the line height of 19, used until the agreement has been
  // measured. Longer text or a narrow window then corrects it.
  const [agreementHeight, setAgreementHeight] = useState(38);
  const agrees = signsUp(service.mode);
  const capsuleTop = base + CAPSULE_LIFT + CapsuleHeight;
  // With `capsuleTop` at 100 and an agreement of 38, the band is 100 + 14 + 38 + 4 = 156 high. In
  // a mode that can't make an account, it is 104.
  const height = capsuleTop + (agrees ? GAP + agreementHeight : 0) + 4;

  // The height that is reported is the computed one, without the fade, which reaches 12 above the
  // band.
  return (
    <Fading hidden={hidden} style={s.place}>
      <View style={[s.band, { height }]} onLayout={() => onHeight(height)}>
        <View style={s.fade}>
          <ScrollFade height={12} color={ground} />
        </View>
        {agrees && (
          <View
            style={[s.agreement, { bottom: capsuleTop + GAP }]}
            onLayout={({ nativeEvent }) => setAgreementHeight(nativeEvent.layout.height)}
          >
            <Agreement service={service} onError={onError} />
          </View>
        )}
      </View>
    </Fading>
  );
}

interface GuestLinkProps {
  base: number;
  hidden: boolean;
  isGuest: boolean;
  entering: boolean;
  disabled: boolean;
  onPress: () => void;
}

/** The link below the capsule that lets a visitor look around as a guest. */
export function GuestLink({ base, hidden, isGuest, entering, ...rest }: GuestLinkProps) {
  const s = useStyles();
  const t = useStrings().loginPage;
  const disabled = entering || rest.disabled;
  // The button is 36 high and so reaches from `base - 8` to `base + 28`. The capsule begins at
  // `base + CAPSULE_LIFT`, which is `base + 40`, so 12 stay free between them.
  return (
    <Fading hidden={hidden} style={[s.guest, { bottom: base - 8 }]}>
      <Pressable
        accessibilityRole="button"
        aria-disabled={disabled}
        disabled={disabled}
        onPress={rest.onPress}
        style={s.guestButton}
      >
        <Text style={s.guestLabel}>
          {entering ? t.guestPreparing : isGuest ? t.guestBack : t.guestEnter}
        </Text>
      </Pressable>
    </Fading>
  );
}

function Agreement({ service, onError }: Pick<FootBandProps, 'service' | 'onError'>) {
  const s = useStyles();
  const t = useStrings().loginPage;
  const openLegal = useLegalPages(service.server, service.config ? 'known' : '');
  // There are two ways to fail: a false result means that there is no server to ask, and a thrown
  // error that the page couldn't be opened. Both are caught here, since the tap doesn't wait for
  // the promise.
  const open = async (page: LegalPage) => {
    try {
      if (!(await openLegal(page))) onError(t.noServer);
    } catch {
      onError(t.legalOpenFail);
    }
  };
  const link = (page: LegalPage, name: string) => (
    <Text accessibilityRole="link" style={s.link} onPress={() => void open(page)}>
      {name}
    </Text>
  );
  // The links are texts within a text, so they wrap with the sentence like other words.
  return (
    <Text style={s.agreementText}>
      {t.agreePrefix}
      {link('terms', t.agreeTerms)}
      {t.agreeAnd}
      {link('privacy', t.agreePrivacy)}
    </Text>
  );
}

const useStyles = themedStyles((c) => ({
  place: { position: 'absolute', left: 0, right: 0, bottom: 0 },
  band: { backgroundColor: c.ground },
  fade: { position: 'absolute', left: 0, right: 0, top: -12, height: 12 },
  agreement: { position: 'absolute', left: Space.page, right: Space.page },
  agreementText: {
    fontFamily: Font.regular,
    fontSize: 13,
    lineHeight: 19,
    color: c.ink3,
    textAlign: 'center',
  },
  link: { fontFamily: Font.medium, color: c.accentText },
  guest: { position: 'absolute', alignSelf: 'center' },
  guestButton: { height: 36, paddingHorizontal: 20, justifyContent: 'center' },
  guestLabel: { fontFamily: Font.semibold, fontSize: 15, color: c.ink2 },
}));
