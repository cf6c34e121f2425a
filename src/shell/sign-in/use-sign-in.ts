/*
 * Holds what is typed on the sign-in page and runs its two actions, sending a code and submitting.
 * Both go through `attempt`, which checks for a server address first and turns anything thrown
 * into one text for onError. The service's mode decides which request is made and which fields
 * count. The form starts from an awaited code, if there is one, so that a reloaded page can go on
 * with the same address.
 */
import { useNavigation } from 'expo-router';
import { type RefObject, useEffect, useState } from 'react';
import { type TextInput } from 'react-native';

import {
  type CodeAnswer,
  requestPasswordReset,
  sendRegisterCode,
  sendSmsCode,
} from '@/api/account';
import { ApiError, errorText } from '@/api/errors';
import { confirmPasswordReset, fetchMe, login, loginWithSms, register } from '@/api/session';
import { subscribeAuth } from '@/api/token';
import { noteJoinedBy } from '@/family/invite/joined-by';
import { plainInvite } from '@/family/switch/invite-code';
import { isPhone, normAccount, pwdOk } from '@/lib/account-text';
import { useAction } from '@/lib/use-action';
import { sync } from '@/sync';
import { dismissKeyboard } from '@/ui/dismiss-keyboard';
import { useToast } from '@/ui/toast';
import { useStrings } from '@/ui/use-strings';

import { keepInvite, startInvite } from '../use-start-link';
import { codeAfterSending } from '@/settings/account/use-code-sending';
import { useResendTimes } from '@/settings/account/use-resend-times';
import { awaitedCode, forgetAwaitedCode, noteAwaitedCode } from './awaited-code';
import { type Service } from './use-service';

const EMPTY = { account: '', password: '', phone: '', code: '', invite: '' };
type SignInForm = typeof EMPTY;

/**
 * The awaited address goes to the phone field for 'sms' and to the account field otherwise.
 * Without an awaited code it is empty, and so is the account.
 */
function startForm(): SignInForm {
  const { mode, address = '' } = awaitedCode() ?? {};
  return { ...EMPTY, [mode === 'sms' ? 'phone' : 'account']: address, invite: startInvite() };
}

interface SignInOptions {
  service: Service;
  codeField: RefObject<TextInput | null>;
  onError: (text: string) => void;
}

/** The form of the sign-in page. After a sign-in, the root layout sees the token and moves on. */
export function useSignIn({ service, codeField, onError }: SignInOptions) {
  const t = useStrings().loginPage;
  const toast = useToast();
  const [form, setForm] = useState(startForm);
  const [missedServer, setMissedServer] = useState(false);
  const [inviteAsked, setInviteAsked] = useState(form.invite !== '');
  const resend = useResendTimes();
  const { mode, config } = service;
  // Requests use these cleaned values, not the raw form. They are derived anew at each render and
  // so can't lag behind it.
  const phone = form.phone.trim();
  const account = normAccount(form.account);
  const address = mode === 'sms' ? phone : account;
  const invite = plainInvite(form.invite);
  const { setParams } = useNavigation();
  useEffect(() => {
    keepInvite(invite);
    // While the user reads the text message, the phone's browser may load the page again. The
    // address then still has the invite code.
    setParams({ code: invite || undefined } as never);
  }, [invite, setParams]);
  // A code is no longer awaited once anyone is signed in, by whatever way.
  useEffect(() => subscribeAuth((signedIn) => signedIn && forgetAwaitedCode()), []);

  /** Errors go to the page's own alert, one at a time. */
  const attempt = (act: () => Promise<unknown>) => async () => {
    try {
      // Setting missedServer makes the address field appear even where a default address hid it.
      // It isn't set back, so the field doesn't vanish while the user types.
      if (!service.server.trim()) {
        setMissedServer(true);
        throw new Error(t.noServer);
      }
      await act();
    } catch (error) {
      dismissKeyboard();
      // Where registration is closed, an invitation may still let the user in, so the message gets
      // a second line about it.
      const isClosed = error instanceof ApiError && error.code === 'registration_closed';
      const wayIn = isClosed ? `\n${t.inviteAsk} ${t.invitePh}` : '';
      onError(errorText(error) + wayIn);
    }
  };

  // The throw ends the action before its request and reaches the user through the catch in
  // `attempt`.
  const check = (isRight: boolean, text: string) => {
    if (!isRight) throw new Error(text);
  };

  const askForCode = async (): Promise<CodeAnswer> => {
    if (mode === 'sms') {
      check(isPhone(phone), t.badPhone);
      return sendSmsCode(phone);
    }
    // Just emptiness is checked here; whether the account exists is for the service to say.
    check(account !== '', mode === 'register' ? t.needEmail : t.needAccount);
    return mode === 'register' ? sendRegisterCode(account) : requestPasswordReset(account);
  };
  const sending = useAction(
    attempt(async () => {
      // Noted before the request, so that a page reloaded while it runs still knows the mode and
      // address.
      noteAwaitedCode(mode, address);
      const { resend_after: seconds, dev_code: code } = await askForCode();
      resend.sentTo(address, seconds);
      codeField.current?.focus();
      // The user may type while the request runs. So codeAfterSending gets the code as it is now,
      // the one from when this action was made, and the one in the answer, if any.
      setForm((now) => ({ ...now, code: codeAfterSending(now.code, form.code, code) }));
      if (code) toast.show(t.devCode(code));
      else toast.show(mode === 'reset' ? t.codeSentReset : t.codeSent);
    }),
  );

  const signIn = async () => {
    const { password } = form;
    const code = form.code.trim();
    const agreement = config?.agreement_version;
    // An existing password isn't held to pwdOk. That rule is for new ones, at registration and
    // reset below.
    if (mode === 'password') return login(account, password);
    if (mode === 'sms') {
      check(isPhone(phone), t.badPhone);
      return loginWithSms({ phone, code, invite, agreement });
    }
    check(pwdOk(password), t.pwdWeak);
    if (mode === 'register') {
      // The form may still hold a code from another mode. It is sent only if this service asks for
      // one.
      const proof = config?.register_verify === true ? code : '';
      return register({
        email: account,
        password,
        displayName: '',
        invite,
        agreement,
        code: proof,
      });
    }
    const answer = await confirmPasswordReset(account, code, password);
    toast.show(t.pwdReset, 'success');
    return answer;
  };
  const submitting = useAction(
    attempt(async () => {
      dismissKeyboard();
      const answer = await signIn();
      if (!answer) return;
      // None of these three is awaited, so the button doesn't stay busy for them, and a slow or
      // failed one doesn't make the sign-in fail.
      if (answer.joined_family) void noteJoinedBy(invite);
      void fetchMe().catch(() => undefined);
      void sync();
    }),
  );

  return {
    form,
    // Merges into the latest form, so two updates in a row don't undo each other.
    type: (part: Partial<SignInForm>) => setForm((now) => ({ ...now, ...part })),
    missedServer,
    inviteAsked,
    // There is no way back: once asked for, the invite field stays.
    askInvite: () => setInviteAsked(true),
    code: { send: sending.run, sending: sending.busy, wait: resend.secondsFor(address) },
    submit: submitting.run,
    busy: submitting.busy,
  };
}

export type SignIn = ReturnType<typeof useSignIn>;
