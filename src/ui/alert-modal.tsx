/*
 * Shows a message in a bottom sheet with an optional heading and one button. The button and the
 * sheet's own closing both call `onClose`; the caller must then set `visible` to false, since no
 * state is kept here.
 */
import { BottomSheet } from './bottom-sheet';
import { Text } from './text';
import { Font, themedStyles } from './theme';
import { useStrings } from './use-strings';

interface AlertModalProps {
  visible: boolean;
  /**
   * Undefined or empty leaves out the heading.
   */
  title?: string;
  message: string;
  /**
   * An empty string doesn't fall back to `gotIt`, as `??` replaces only null and undefined.
   */
  confirmLabel?: string;
  onClose: () => void;
}

/** A message that stays until the user closes it. */
export function AlertModal({ visible, title, message, confirmLabel, onClose }: AlertModalProps) {
  const s = useStyles();
  const { gotIt } = useStrings();
  return (
    <BottomSheet
      visible={visible}
      onClose={onClose}
      action={{ label: confirmLabel ?? gotIt, icon: 'check', onPress: onClose }}
    >
      {!!title && (
        <Text accessibilityRole="header" style={s.title}>
          {title}
        </Text>
      )}
      <Text accessibilityRole="alert" style={s.message}>
        {message}
      </Text>
    </BottomSheet>
  );
}

const useStyles = themedStyles((c) => ({
  title: { fontFamily: Font.bold, fontSize: 18, lineHeight: 25, color: c.ink, marginBottom: 8 },
  message: { fontFamily: Font.regular, fontSize: 16, lineHeight: 24, color: c.ink },
}));
