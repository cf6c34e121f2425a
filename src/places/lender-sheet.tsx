/*
 * Lets the user choose a lender in a bottom sheet. The picker hook supplies the body, the action
 * and the dismissal, and this component adds the title, an optional skip button and the order of
 * closing. Going to the lenders page has to wait for the sheet, so that callback is put aside
 * first and runs through onClosed.
 */
import { type LenderPick, useLenderPicker } from '@/shelf/lenders/use-lender-picker';
import { BottomSheet } from '@/ui/bottom-sheet';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';
import { useAfterSheet } from '@/ui/use-after-sheet';
import { useStrings } from '@/ui/use-strings';

interface LenderSheetProps {
  visible: boolean;
  title: string;
  sub?: string;
  onClose: () => void;
  onPick: (lender: LenderPick) => void;
  /**
   * Without it there is no skip button, and skipLabel has no effect.
   */
  onSkip?: () => void;
  skipLabel?: string;
  /** Opens the page with the family's lenders. Called once the sheet is gone. */
  onManage?: () => void;
}

/** Asks whom a book is borrowed from. */
export function LenderSheet({ visible, title, sub, onClose, ...props }: LenderSheetProps) {
  const { onPick, onSkip, skipLabel, onManage } = props;
  const s = useStyles();
  const t = useStrings();
  const after = useAfterSheet();
  // The picker is active only while the sheet is visible. Its onManage stays undefined when the
  // caller gave none, instead of becoming a function that does nothing.
  const picker = useLenderPicker({
    active: visible,
    onPick,
    onManage:
      onManage &&
      (() => {
        // Registered before onClose, so the callback is already waiting when the sheet reports
        // that it has closed.
        after.then(onManage);
        onClose();
      }),
  });
  return (
    <BottomSheet
      visible={visible}
      onClose={onClose}
      onClosed={after.onClosed}
      avoidKeyboard
      scroll
      action={picker.action}
      dismiss={picker.dismiss}
      secondary={onSkip && { kind: 'text', label: skipLabel ?? t.lenderSkip, onPress: onSkip }}
    >
      <SheetTitle>{title}</SheetTitle>
      {!!sub && <Text style={s.sub}>{sub}</Text>}
      {picker.body}
    </BottomSheet>
  );
}

const useStyles = themedStyles((c) => ({
  sub: { marginTop: 6, fontFamily: Font.regular, fontSize: 14, lineHeight: 21, color: c.ink2 },
}));
