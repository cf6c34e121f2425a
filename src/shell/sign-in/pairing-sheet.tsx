/*
 * Draws a bottom sheet with one code field and one confirm button. usePairing holds the typed
 * code, the error and the busy state; the sheet shows these and hands typing and the press back to
 * the hook. The button stays disabled while the code is shorter than CODE_DIGITS.
 */
import { CODE_DIGITS, usePairing } from '@/family/kid/use-pairing';
import { useOnOpen } from '@/lib/use-on-open';
import { BottomSheet } from '@/ui/bottom-sheet';
import { PairCodeInput } from '@/ui/pair-code-input';
import { Text } from '@/ui/text';
import { useStrings } from '@/ui/use-strings';

import { useSheetText } from './sheet-text';

/** Makes this phone a child's own, with the code that a parent's phone shows. */
export function PairingSheet({ visible, onClose }: { visible: boolean; onClose: () => void }) {
  const s = useSheetText();
  const t = useStrings().loginPage;
  // The hook gets the bare onClose, while the sheet's own closing does nothing as long as `busy`
  // is true.
  const { code, error, busy, pair, reset, type } = usePairing(onClose);
  useOnOpen(visible, reset);
  return (
    <BottomSheet
      visible={visible}
      onClose={() => busy || onClose()}
      scroll
      avoidKeyboard
      takesFocus
      closeX
      action={{
        label: busy ? t.pairBusy : t.pairConfirm,
        icon: 'check',
        busy,
        disabled: code.length < CODE_DIGITS,
        onPress: pair,
      }}
    >
      <Text accessibilityRole="header" style={s.title}>
        {t.pairTitle}
      </Text>
      <Text style={[s.body, s.apart]}>{t.pairBody}</Text>
      <PairCodeInput label={t.fieldCode} code={code} onChange={type} autoFocus />
      {!!error && (
        <Text accessibilityRole="alert" style={s.error}>
          {error}
        </Text>
      )}
    </BottomSheet>
  );
}
