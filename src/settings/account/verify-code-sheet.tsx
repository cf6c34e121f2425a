/*
 * Runs the linking of an address in a sheet with three stages. On opening, `checking` asks the
 * service whether a recent proof of identity exists; if not, `reauth` collects one, and `target`
 * then takes the new address and its code. A refusal while linking leads from `target` back to
 * `reauth`, and a successful proof then submits the same entries again. The sheet and the proof
 * hold separate codes and countdowns, so one doesn't overwrite the other. The parent opens and
 * closes the sheet through `kind`, and `onDone` hands it the linked address.
 */
import { useState } from 'react';
import { ActivityIndicator, Keyboard } from 'react-native';

import { bindEmail, bindPhone, sendEmailBindCode, sendSmsCode } from '@/api/account';
import { errorText, isReauthRequired } from '@/api/errors';
import { reauthFromError, type ReauthState, reauthState } from '@/api/reauth';
import { Limits } from '@/constants/limits';
import { phoneDigits } from '@/lib/account-text';
import { useAction } from '@/lib/use-action';
import { useLatest } from '@/lib/use-latest';
import { useOnOpen } from '@/lib/use-on-open';
import { BottomSheet } from '@/ui/bottom-sheet';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Font, themedStyles, useColors } from '@/ui/theme';
import { useToast } from '@/ui/toast';
import { useStrings } from '@/ui/use-strings';
import { useTypedDigits } from '@/ui/use-typed-digits';

import { CodeRow } from './code-row';
import { type AddressKind, isAddress, normalAddress } from './new-address';
import { ReauthFields, useReauth } from './reauth-fields';
import { useCodeSending } from './use-code-sending';

interface VerifyCodeSheetProps {
  /** Null hides the sheet. */
  kind: AddressKind | null;
  /** The account already has an address of this kind. */
  hasCurrent: boolean;
  onClose: () => void;
  /**
   * Gets the address as the service returned it, not as it was typed.
   */
  onDone: (address: string) => void;
}

/**
 * Links an e-mail address or phone number to the account, and replaces an earlier one of the same
 * kind. First the user proves with a password or a code that the account is theirs, unless they
 * have just done so.
 */
export function VerifyCodeSheet({
  kind: asked,
  hasCurrent,
  onClose,
  onDone,
}: VerifyCodeSheetProps) {
  const { accountPage: t, loginPage, common } = useStrings();
  const s = useStyles();
  const { accent } = useColors();
  const toast = useToast();
  // A copy of the kind that was last asked for. `asked` turns null when the parent hides the
  // sheet, and the texts still need a kind then.
  const [kind, setKind] = useState<AddressKind>('email');
  const [stage, setStage] = useState<'checking' | 'reauth' | 'target'>('checking');
  const [target, setTarget] = useState('');
  /**
   * The service has refused to link the address, and first wants a proof that the account is the
   * user's. After the proof, the sheet tries again by itself.
   */
  const [retries, setRetries] = useState(false);
  const sent = useCodeSending();
  const proof = useReauth();
  // Lets an answer that arrives late see what the sheet is open for by then, rather than what it
  // was open for when the question was sent.
  const latest = useLatest(asked);
  const address = normalAddress(kind, target);
  const phone = useTypedDigits(target, phoneDigits, setTarget);

  // Both ways into this stage go through here, so `proof` has its channels and an empty entry
  // before its fields are shown. The new address and its code are left alone, which the retry
  // relies on.
  const enterReauth = (state: ReauthState) => {
    proof.begin(state);
    setStage('reauth');
  };
  // Clears what was left from the last time, since the component stays mounted while the sheet is
  // hidden.
  useOnOpen(asked ?? false, () => {
    if (!asked) return;
    setKind(asked);
    setTarget('');
    sent.setCode('');
    setRetries(false);
    setStage('checking');
    reauthState().then(
      (state) => {
        // Say the sheet was opened for the e-mail, closed, and opened for the phone. The first
        // answer then finds 'phone' here and is dropped, so it can't move the new run to another
        // stage.
        if (latest.current !== asked) return;
        if (state.fresh) setStage('target');
        else enterReauth(state);
      },
      // If the service can't be asked whether it needs a proof, the sheet skips that step. If one
      // is needed, the service doesn't link the address without it.
      () => latest.current === asked && setStage('target'),
    );
  });

  const complain = () => {
    Keyboard.dismiss();
    toast.show(kind === 'email' ? t.badEmail : loginPage.badPhone, 'error');
  };
  const send = () => {
    // A malformed address is turned down here, without a request and without starting a countdown.
    if (!isAddress(kind, address)) return complain();
    return sent.send(address, () =>
      kind === 'email' ? sendEmailBindCode(address) : sendSmsCode(address, 'bind'),
    );
  };
  const submit = useAction(async (live) => {
    Keyboard.dismiss();
    // Checked again, because the address can be edited after the code was sent, or submitted
    // without asking for one.
    if (!isAddress(kind, address)) return complain();
    const code = sent.code.trim();
    if (!code) return toast.show(t.needCode, 'error');
    try {
      const bound =
        kind === 'email'
          ? (await bindEmail(address, code)).email
          : (await bindPhone(address, code)).phone;
      // `live` is asked after the wait, since the sheet may no longer be there to report to.
      if (live()) onDone(bound);
    } catch (error) {
      // Just the demand for a proof is handled here. Other errors, such as a wrong code, are left
      // to `useAction`.
      if (!isReauthRequired(error)) throw error;
      setRetries(true);
      enterReauth(reauthFromError(error));
      toast.show(errorText(error));
    }
  });
  // Finishes the `reauth` stage. If the service hadn't refused anything yet, the user goes on to
  // type the address; after a refusal, the entries are already there and are submitted at once.
  const confirm = useAction(async () => {
    Keyboard.dismiss();
    // `proof.confirm` has already told the user what was wrong, so the stage simply stays.
    if (!(await proof.confirm())) return;
    setStage('target');
    if (!retries) return;
    // Cleared before the new attempt, which sets it again if the service refuses once more.
    setRetries(false);
    submit.run();
  });

  const bind = kind === 'email' ? t.emailBind : t.phoneBind;
  const change = kind === 'email' ? t.emailChange : t.phoneChange;
  // The sheet's main button for the present stage. There is none while checking, nor when the
  // service offers no way to prove the identity, which leaves just the cancel button.
  const action = {
    checking: null,
    reauth: proof.isPossible
      ? ({
          label: t.reauthNext,
          icon: 'next',
          busy: confirm.busy,
          onPress: confirm.run,
        } as const)
      : null,
    target: {
      label: t.confirm,
      icon: 'check',
      busy: submit.busy,
      onPress: submit.run,
    } as const,
  }[stage];

  return (
    <BottomSheet
      visible={asked !== null}
      onClose={onClose}
      scroll
      avoidKeyboard
      action={action}
      secondary={{ kind: 'dismiss', label: common.cancel, onPress: onClose }}
    >
      <SheetTitle>{stage === 'reauth' ? t.reauthTitle : hasCurrent ? change : bind}</SheetTitle>
      {stage === 'checking' && <ActivityIndicator color={accent} style={s.waiting} />}
      {stage === 'reauth' && <ReauthFields proof={proof} onSubmit={confirm.run} />}
      {stage === 'target' && (
        <>
          <Text style={s.text}>{kind === 'email' ? t.emailDesc : t.phoneDesc}</Text>
          <TextField
            autoFocus
            label={kind === 'email' ? t.emailPh : loginPage.phonePh}
            placeholder={kind === 'email' ? t.emailPh : loginPage.phonePh}
            inputMode={kind === 'email' ? 'email' : 'numeric'}
            autoCapitalize="none"
            autoCorrect={false}
            autoComplete={kind === 'email' ? 'email' : 'tel'}
            textContentType={kind === 'email' ? 'emailAddress' : 'telephoneNumber'}
            maxLength={Limits.account}
            {...(kind === 'email' ? { value: target, onChangeText: setTarget } : phone)}
          />
          <CodeRow
            field={sent.field}
            code={sent.code}
            sending={sent.sending}
            seconds={sent.secondsFor(address)}
            onChange={sent.setCode}
            onSend={() => void send()}
            onSubmit={submit.run}
          />
        </>
      )}
    </BottomSheet>
  );
}

const useStyles = themedStyles((c) => ({
  text: {
    marginTop: 6,
    marginBottom: 16,
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 21,
    color: c.ink2,
  },
  waiting: { marginVertical: 32 },
}));
