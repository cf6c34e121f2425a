/*
 * Holds the state of an identity check in a hook and draws it in a separate component. The caller
 * passes the service's state to `begin`, which picks a method, then renders the fields with the
 * hook's result and calls `confirm` when the user submits. A code has to be asked for with `send`
 * first, while a password can be confirmed directly. `confirm` reports success as a boolean and
 * shows its own errors, so the caller just decides what comes next.
 */
import { useState } from 'react';

import { errorText } from '@/api/errors';
import { reauth, type ReauthChannel, type ReauthState, requestReauthCode } from '@/api/reauth';
import { Limits } from '@/constants/limits';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Font, themedStyles } from '@/ui/theme';
import { useToast } from '@/ui/toast';
import { useStrings } from '@/ui/use-strings';

import { CodeRow } from './code-row';
import { useCodeSending } from './use-code-sending';

/**
 * With no channels, `isPossible` is false until `begin` has been given a state that has some.
 */
const NOTHING: ReauthState = { channels: [], targets: {} };

/** Proves that the account's owner is at the phone: by the password, or a code sent to them. */
export function useReauth() {
  const { accountPage: t } = useStrings();
  const toast = useToast();
  const [{ channels, targets }, setState] = useState<ReauthState>(NOTHING);
  const [method, setMethod] = useState<ReauthChannel>('password');
  const [password, setPassword] = useState('');
  const sent = useCodeSending();
  // Both entries are cleared on a change of method, so a code sent by SMS can't be handed in as
  // one sent by e-mail.
  const choose = (next: ReauthChannel) => {
    setMethod(next);
    setPassword('');
    sent.setCode('');
  };
  // `target` is where the code goes, as the description shows it. It is empty for the password,
  // and where the service names no target for the method.
  return {
    channels,
    method,
    target: method === 'password' ? '' : (targets?.[method] ?? ''),
    password,
    setPassword,
    sent,
    choose,
    isPossible: channels.length > 0,
    begin(state: ReauthState) {
      setState(state);
      // The password is preferred, then SMS, whatever order the service lists them in: `['email',
      // 'sms']` gives SMS. E-mail is what remains. It is also set when the list is empty, but then
      // the fields show just a note.
      const usual = (['password', 'sms'] as const).find((one) => state.channels.includes(one));
      choose(usual ?? 'email');
    },
    send() {
      // The countdown is kept under the method's name, so waiting for another SMS doesn't hold up
      // a code by e-mail.
      if (method !== 'password') void sent.send(method, () => requestReauthCode(method));
    },
    /** True if the service accepts the password or the code. */
    async confirm(): Promise<boolean> {
      const code = sent.code.trim();
      // The code has been trimmed by now, so blanks alone count as missing. The password is taken
      // exactly as typed, since spaces may belong to it.
      const missing = method === 'password' ? !password : !code;
      if (missing) {
        toast.show(method === 'password' ? t.needPassword : t.needCode, 'error');
        return false;
      }
      try {
        await reauth(method === 'password' ? { password } : { code, channel: method });
        // The password is dropped from the state as soon as it has served. After a failure it
        // stays, so the user can correct it.
        setPassword('');
        return true;
      } catch (error) {
        // The failure is shown here and becomes false, so callers need no error handling of their
        // own.
        toast.show(errorText(error), 'error');
        return false;
      }
    },
  };
}

interface ReauthFieldsProps {
  proof: ReturnType<typeof useReauth>;
  onSubmit: () => void;
}

/**
 * `proof` has to come from `useReauth` in the parent, which needs the same object to confirm. The
 * links at the end offer the channels other than the current one.
 */
export function ReauthFields({ proof, onSubmit }: ReauthFieldsProps) {
  const { accountPage: t } = useStrings();
  const s = useStyles();
  const { channels, method, sent } = proof;
  if (!proof.isPossible) return <Text style={s.text}>{t.reauthNone}</Text>;
  const other: Record<ReauthChannel, string> = {
    password: t.reauthUsePassword,
    sms: t.reauthUseSms,
    email: t.reauthUseEmail,
  };
  return (
    <>
      <Text style={s.text}>
        {method === 'password' ? t.reauthPasswordDesc : t.reauthCodeDesc(proof.target)}
      </Text>
      {method === 'password' ? (
        <TextField
          autoFocus
          secureTextEntry
          label={t.reauthPasswordPh}
          placeholder={t.reauthPasswordPh}
          autoCapitalize="none"
          autoCorrect={false}
          autoComplete="current-password"
          textContentType="password"
          maxLength={Limits.password}
          value={proof.password}
          onChangeText={proof.setPassword}
          onSubmitEditing={onSubmit}
        />
      ) : (
        <CodeRow
          field={sent.field}
          code={sent.code}
          sending={sent.sending}
          seconds={sent.secondsFor(method)}
          onChange={sent.setCode}
          onSend={proof.send}
          onSubmit={onSubmit}
        />
      )}
      {channels
        .filter((channel) => channel !== method)
        .map((channel) => (
          <Text
            key={channel}
            accessibilityRole="button"
            onPress={() => proof.choose(channel)}
            style={s.link}
          >
            {other[channel]}
          </Text>
        ))}
    </>
  );
}

const useStyles = themedStyles((c) => ({
  text: {
    marginTop: 6,
    marginBottom: 12,
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 21,
    color: c.ink2,
  },
  link: {
    marginTop: 16,
    fontFamily: Font.semibold,
    fontSize: 14,
    lineHeight: 20,
    color: c.accentText,
  },
}));
