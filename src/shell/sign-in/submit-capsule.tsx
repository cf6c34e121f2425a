import { useState } from 'react';

import { CapsuleButton, FloatingCapsule } from '@/ui/capsule';
import { useOverlayCount } from '@/ui/overlay';
import { useNoticeButton, useNoticeLine, useSheetNotice } from '@/ui/sheet/sheet-capsule';
import { useStrings } from '@/ui/use-strings';

import { CAPSULE_LIFT } from './foot-band';
import { type Service } from './use-service';
import { type SignIn } from './use-sign-in';

/** The page's own capsule. The app's usual one isn't shown here, so this one also shows notices. */
export function SubmitCapsule({ service, signIn }: { service: Service; signIn: SignIn }) {
  const t = useStrings().loginPage;
  const covered = useOverlayCount() > 0;
  // Once a sheet has opened, its capsule and this one take over each other's look and place.
  const [handsOff, setHandsOff] = useState(false);
  if (covered && !handsOff) setHandsOff(true);

  const visible = service.shown && !covered;
  const notice = useSheetNotice(visible);
  const [said, setSaid] = useState<string | null>(null);
  const line = useNoticeLine(notice, said, false);

  const { mode } = service;
  const ownLabel = {
    sms: t.submitSms,
    password: t.submitLogin,
    register: t.submitRegister,
    reset: t.submitReset,
  }[mode];
  const busyLabel = mode === 'register' ? t.busyRegister : t.busyLogin;
  const label = signIn.busy ? busyLabel : ownLabel;
  const button = useNoticeButton(notice, { label, busy: signIn.busy, onPress: signIn.submit });

  if (!visible) return null;
  return (
    <FloatingCapsule lift={CAPSULE_LIFT} handoff={handsOff} enter="fade">
      <CapsuleButton
        tone="accent"
        label={line ?? label}
        icon={notice ? `notice-${notice.tone}` : 'check'}
        busy={!notice && signIn.busy}
        handoff={handsOff}
        onSettled={setSaid}
        {...button}
      />
    </FloatingCapsule>
  );
}
