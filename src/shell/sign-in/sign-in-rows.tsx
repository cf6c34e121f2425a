/*
 * Draws the fields of the sign-in form, chosen by the mode that the service state holds. It keeps
 * no form data itself: values come from signIn.form, and typing goes back through signIn.type as a
 * partial update. The props for the account, code and password fields are built once and spread
 * into whichever rows the mode needs. Thus a text typed in one mode is still there in another that
 * has the same field.
 */
import { type RefObject, useState } from 'react';
import { type TextInput } from 'react-native';

import { envDefaults } from '@/api/server';
import { isCN } from '@/constants/edition';
import { Limits } from '@/constants/limits';
import { typedInvite } from '@/family/switch/invite-code';
import { normAccount, phoneDigits } from '@/lib/account-text';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';
import { useTypedDigits } from '@/ui/use-typed-digits';

import { CodeField, Field, FormCard, PasswordField, Rule } from './fields';
import { signsUp } from './modes';
import { type Service } from './use-service';
import { type SignIn } from './use-sign-in';

/**
 * Placeholders that are the same in every language, so they aren't among the translated strings.
 */
const EXAMPLE = {
  server: 'https://books.example/api',
  email: 'name@example.com',
};

interface SignInRowsProps {
  service: Service;
  signIn: SignIn;
  codeField: RefObject<TextInput | null>;
}

export function SignInRows({ service, signIn, codeField }: SignInRowsProps) {
  const s = useStyles();
  const t = useStrings().loginPage;
  const { mode } = service;
  const { form, type } = signIn;

  // Shared by the password, register and reset rows. `as const` keeps 'email' a literal type,
  // which the field's inputMode needs.
  const account = {
    value: form.account,
    // The text is stored as typed. Normalising at each keystroke would change it under the cursor.
    onChangeText: (text: string) => type({ account: text }),
    // On leaving the field, the user sees the address as it will be sent: '139 0000 1111' becomes
    // '13900001111'. useSignIn normalises it again, so a submit without a blur sends the same.
    onBlur: () => type({ account: normAccount(form.account) }),
    inputMode: 'email',
    maxLength: Limits.account,
  } as const;
  // Pasted phone numbers come with spaces, and often with the country code.
  const phone = useTypedDigits(form.phone, phoneDigits, (digits) => type({ phone: digits }));
  // Used for text messages, for the e-mail check at registration and for the reset. The ref lets
  // useSignIn put the cursor here once a code is sent.
  const code = {
    ref: codeField,
    value: form.code,
    onType: (text: string) => type({ code: text }),
    sending: signIn.code.sending,
    wait: signIn.code.wait,
    onSend: signIn.code.send,
  };
  // In the other modes the spread of `false` adds nothing, so Enter has no submit handler there.
  const password = {
    value: form.password,
    onChangeText: (text: string) => type({ password: text }),
    // The Enter key can sign in, but never makes a new account: for that, the user has to press the
    // button, whose label says that they agree to the terms.
    ...(mode === 'password' && { returnKeyType: 'go' as const, onSubmitEditing: signIn.submit }),
  };
  // A lookup with one entry per mode. A new mode without an entry here fails the type check.
  const subtitle = {
    sms: t.subtitleSms,
    password: t.subtitleLogin,
    register: t.subtitleRegister,
    reset: t.subtitleReset,
  }[mode];

  // The server field appears if no default address is built in, or after an attempt without an
  // address. The e-mail code is asked for only if the config says register_verify is exactly true,
  // so not while the config is still null. The key on the password field makes a new field for
  // each mode, so nothing that it keeps inside carries over from the old password to the new one.
  return (
    <>
      <Text style={s.subtitle}>{subtitle}</Text>
      <FormCard>
        {(!envDefaults.serverUrl || signIn.missedServer) && (
          <Field
            label={t.fieldServer}
            value={service.server}
            onChangeText={service.setServer}
            placeholder={EXAMPLE.server}
            inputMode="url"
          />
        )}
        {mode === 'sms' && (
          <Field
            label={t.fieldPhone}
            {...phone}
            placeholder={t.phonePh}
            inputMode="numeric"
            autoComplete="tel-national"
            before={
              <>
                <Text style={s.prefix}>+86</Text>
                <Rule />
              </>
            }
          />
        )}
        {mode === 'sms' && <CodeField label={t.fieldCode} {...code} />}
        {mode === 'password' && (
          <Field
            label={isCN ? t.fieldAccount : t.fieldEmail}
            placeholder={isCN ? t.accountPh : EXAMPLE.email}
            autoComplete="username"
            {...account}
          />
        )}
        {mode === 'register' && (
          <Field
            label={t.fieldEmail}
            placeholder={EXAMPLE.email}
            autoComplete="email"
            {...account}
          />
        )}
        {mode === 'register' && service.config?.register_verify === true && (
          <CodeField label={t.fieldEmailCode} {...code} />
        )}
        {mode === 'reset' && (
          <Field
            label={t.fieldResetAccount}
            placeholder={t.resetAccountPh}
            autoComplete="username"
            {...account}
          />
        )}
        {mode === 'reset' && <CodeField label={t.fieldCode} {...code} />}
        {mode !== 'sms' && (
          <PasswordField
            key={mode}
            label={mode === 'reset' ? t.fieldNewPassword : t.fieldPassword}
            // An example of a new password would look filled in, and people might take it over.
            placeholder={mode === 'password' ? '••••••••' : undefined}
            autoComplete={mode === 'password' ? 'current-password' : 'new-password'}
            {...password}
          />
        )}
        {signsUp(mode) && signIn.inviteAsked && (
          <InviteField code={form.invite} onType={(invite) => type({ invite })} />
        )}
      </FormCard>
      {(mode === 'register' || mode === 'reset') && <Text style={s.hint}>{t.pwdHint}</Text>}
    </>
  );
}

/**
 * Each typed text passes through typedInvite before it is stored. The field takes the focus when
 * it appears empty, as after a press on the invite line; a code that came with a link leaves the
 * focus alone.
 */
function InviteField({ code, onType }: { code: string; onType: (code: string) => void }) {
  const t = useStrings().loginPage;
  // Needed just to take the placeholder away while the cursor is in the field.
  const [focused, setFocused] = useState(false);
  return (
    <Field
      label={t.fieldInvite}
      value={code}
      onChangeText={(text) => onType(typedInvite(text))}
      placeholder={focused ? undefined : t.invitePh}
      onFocus={() => setFocused(true)}
      onBlur={() => setFocused(false)}
      autoFocus={code === ''}
      autoCapitalize="characters"
    />
  );
}

const useStyles = themedStyles((c) => ({
  subtitle: {
    marginBottom: 12,
    fontFamily: Font.semibold,
    fontSize: 16,
    lineHeight: 23,
    color: c.ink2,
  },
  prefix: { fontFamily: Font.medium, fontSize: 17, color: c.ink },
  hint: {
    marginTop: 10,
    marginHorizontal: 4,
    fontFamily: Font.regular,
    fontSize: 13,
    lineHeight: 19,
    color: c.ink3,
  },
}));
