/*
 * Draws the links and pills below the sign-in form, which lead to other modes or to pairing a
 * child's device. Which of them appear depends on the mode, the edition and the service's config.
 * Apart from pairing, the invite line and the clearing of the password, a press ends in
 * service.choose, which marks the mode as chosen by hand. The form above then follows, as it reads
 * the same service state.
 */
import { Pressable, View } from 'react-native';

import { isCN } from '@/constants/edition';
import { type GlyphName, MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useBackButton } from '@/ui/use-back-button';
import { useStrings } from '@/ui/use-strings';

import { Fading } from './fading';
import { signsUp } from './modes';
import { type Service } from './use-service';
import { type SignIn } from './use-sign-in';

interface WaysInProps {
  service: Service;
  signIn: SignIn;
  onPair: () => void;
  /** The keyboard needs the room. */
  hidden: boolean;
}

/** Other ways to get in than the form above. */
export function WaysIn({ service, signIn, onPair, hidden }: WaysInProps) {
  const s = useStyles();
  const t = useStrings().loginPage;
  const { mode, sms, config, choose, chosenByHand } = service;
  // While the config is null the link shows, except in the CN edition, which never offers it.
  const mayRegister = !isCN && !config?.require_phone_on_register;
  // The other two modes, register and reset, get a way back instead of the pairing pill.
  const isSignIn = mode === 'sms' || mode === 'password';
  // Text messages come first only in the CN edition and if the service offers them. With isCN true
  // and sms false this leads to the password, as it does in every other edition.
  const backToSignIn = () => choose(isCN && sms ? 'sms' : 'password');
  // Whoever came by an invitation has begun with the sign-up. Back leads to where the link was.
  useBackButton(!isSignIn && chosenByHand, backToSignIn);
  const forget = () => {
    // The field shows only dots. The user would type the new password behind the forgotten one.
    signIn.type({ password: '' });
    // From here on the password field stands for the new password, and reset counts as chosen by
    // hand, so the back button leads to the sign-in.
    choose('reset');
  };
  // The empty View holds the left place when there is no register link. Without it, space-between
  // would move the forgot link to the left edge. The invite line is for modes that can make an
  // account, and goes away once its field is in the form. The pairing pill is disabled while a
  // sign-in runs, so that the two don't overlap.
  return (
    <>
      {mode === 'password' && (
        <View style={s.links}>
          {mayRegister ? (
            <TextLink label={t.linkRegister} onPress={() => choose('register')} />
          ) : (
            <View />
          )}
          <TextLink label={t.linkForgot} onPress={forget} />
        </View>
      )}
      <Fading hidden={hidden}>
        {signsUp(mode) && !signIn.inviteAsked && (
          <Pressable accessibilityRole="button" hitSlop={8} onPress={signIn.askInvite}>
            <Text style={s.invite}>
              <Text style={s.link}>{t.inviteAsk}</Text> {t.invitePh}
            </Text>
          </Pressable>
        )}
        <View style={s.pills}>
          {mode === 'sms' && (
            <AltPill glyph="lock" label={t.linkUsePassword} onPress={() => choose('password')} />
          )}
          {mode !== 'sms' && sms && (
            <AltPill glyph="smartphone" label={t.linkUseSms} onPress={() => choose('sms')} />
          )}
          {isSignIn ? (
            <AltPill
              glyph="tabletAndroid"
              label={t.linkChildDevice}
              disabled={signIn.busy}
              onPress={onPair}
            />
          ) : (
            <AltPill glyph="arrowBack" label={t.linkBackToLogin} onPress={backToSignIn} />
          )}
        </View>
      </Fading>
    </>
  );
}

/**
 * The text is just 20 points high; hitSlop adds 10 on each side, which makes 40 to touch.
 */
const TextLink = ({ label, onPress }: { label: string; onPress: () => void }) => (
  <Pressable accessibilityRole="button" hitSlop={10} onPress={onPress}>
    <Text style={useStyles().link}>{label}</Text>
  </Pressable>
);

interface AltPillProps {
  glyph: GlyphName;
  label: string;
  disabled?: boolean;
  onPress: () => void;
}

/**
 * `disabled` stops the press, and aria-disabled tells screen readers about it. The label stays on
 * one line and is cut off rather than making the pill higher than its fixed 46.
 */
function AltPill({ glyph, label, disabled, onPress }: AltPillProps) {
  const s = useStyles();
  const { ink2 } = useColors();
  return (
    <Pressable
      accessibilityRole="button"
      aria-disabled={disabled}
      disabled={disabled}
      onPress={onPress}
      style={({ pressed }) => [s.pill, pressed && s.pressed]}
    >
      <MIcon name={glyph} size={18} color={ink2} />
      <Text numberOfLines={1} style={s.pillLabel}>
        {label}
      </Text>
    </Pressable>
  );
}

/**
 * Because each pill may grow, a pill alone in its row fills the whole width.
 */
const useStyles = themedStyles((c) => ({
  links: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    marginTop: 14,
    marginHorizontal: 4,
  },
  link: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.accentText },
  invite: {
    marginTop: 14,
    marginHorizontal: 4,
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 20,
    color: c.ink3,
  },
  // Side by side, where the window is wide enough for both.
  pills: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, marginTop: 20 },
  pill: {
    flexGrow: 1,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    height: 46,
    paddingHorizontal: 10,
    borderRadius: Radius.pill,
    backgroundColor: c.chip,
  },
  pressed: { opacity: 0.7 },
  pillLabel: { flexShrink: 1, fontFamily: Font.semibold, fontSize: 13, color: c.ink2 },
}));
