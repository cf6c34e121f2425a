import { useRef, useState } from 'react';
import { Keyboard, type TextInput } from 'react-native';

import { type CodeAnswer } from '@/api/account';
import { errorText } from '@/api/errors';
import { useToast } from '@/ui/toast';
import { useStrings } from '@/ui/use-strings';

import { useResendTimes } from './use-resend-times';

/**
 * What the field for a code holds once another one has been sent. The former code goes, since the
 * field takes no more than six digits. One that was typed in the meantime stays.
 */
export const codeAfterSending = (typed: string, former: string, devCode = '') =>
  devCode || (typed === former ? '' : typed);

/**
 * Has a code sent to the user, and holds what they type. A service in development returns the code
 * with its answer, and it is filled in at once.
 */
export function useCodeSending() {
  const { loginPage: t } = useStrings();
  const toast = useToast();
  const field = useRef<TextInput>(null);
  const [code, setCode] = useState('');
  const [sending, setSending] = useState(false);
  const { secondsFor, sentTo } = useResendTimes();
  return {
    field,
    code,
    setCode,
    sending,
    secondsFor,
    async send(to: string, request: () => Promise<CodeAnswer>) {
      setSending(true);
      try {
        const { resend_after, dev_code } = await request();
        sentTo(to, resend_after);
        field.current?.focus();
        setCode((typed) => codeAfterSending(typed, code, dev_code));
        toast.show(dev_code ? t.devCode(dev_code) : t.codeSent);
      } catch (error) {
        Keyboard.dismiss();
        toast.show(errorText(error), 'error');
      } finally {
        setSending(false);
      }
    },
  };
}
