/*
 * Shows a title and a text from the caller in a bottom sheet, and leaves it to the owner to keep
 * `visible` up to date.
 */
import { BottomSheet } from '@/ui/bottom-sheet';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

interface HelpSheetProps {
  visible: boolean;
  /**
   * Serves both the sheet's own closing and its button, so the owner can't tell them apart and
   * should treat both as a plain dismissal.
   */
  onClose: () => void;
  title: string;
  body: string;
}

/** Explains how a figure comes about. */
export function HelpSheet({ visible, onClose, title, body }: HelpSheetProps) {
  const s = useStyles();
  const { contentNotes } = useStrings();
  return (
    <BottomSheet
      visible={visible}
      onClose={onClose}
      action={{ label: contentNotes.help.ok, icon: 'check', onPress: onClose }}
    >
      <Text accessibilityRole="header" style={s.title}>
        {title}
      </Text>
      <Text style={s.body}>{body}</Text>
    </BottomSheet>
  );
}

const useStyles = themedStyles((c) => ({
  title: { fontFamily: Font.bold, fontSize: 20, lineHeight: 28, color: c.ink, marginBottom: 10 },
  body: { fontFamily: Font.regular, fontSize: 14, lineHeight: 23, color: c.ink2 },
}));
