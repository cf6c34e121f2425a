/*
 * Shows a title and one panel of text in a scrolling bottom sheet. The caller owns visible, and
 * both the sheet's own dismissal and its check button run the same onClose, so nothing here tells
 * an acknowledgement from a plain close.
 */
import { View } from 'react-native';

import { BottomSheet } from './bottom-sheet';
import { SheetTitle } from './sheet-title';
import { Text } from './text';
import { Font, Radius, themedStyles } from './theme';

interface InfoSheetProps {
  visible: boolean;
  /**
   * Drawn in one Text with its line breaks as they stand; nothing splits it.
   */
  title: string;
  /** Blank lines separate its paragraphs. */
  body: string;
  cta: string;
  onClose: () => void;
}

/** Explains one thing. */
export function InfoSheet({ visible, title, body, cta, onClose }: InfoSheetProps) {
  const s = useStyles();
  return (
    <BottomSheet
      visible={visible}
      onClose={onClose}
      scroll
      action={{ label: cta, icon: 'check', onPress: onClose }}
    >
      <SheetTitle style={s.title}>{title}</SheetTitle>
      <View style={s.panel}>
        <Text style={s.body}>{body}</Text>
      </View>
    </BottomSheet>
  );
}

const useStyles = themedStyles((c) => ({
  title: { marginBottom: 14 },
  panel: { padding: 16, borderRadius: Radius.inner, backgroundColor: c.surface },
  body: { fontFamily: Font.regular, fontSize: 15, lineHeight: 24, color: c.ink2 },
}));
