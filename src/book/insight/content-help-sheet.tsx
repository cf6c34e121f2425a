/*
 * Draws a sheet that explains the verdicts and tags used for notes on a book's content, and ends
 * with a disclaimer that can lead on to writing a note. Its visibility belongs to the caller,
 * which must clear visible in onClose. The way to a new note has two steps: the callback is stored
 * with useAfterSheet, and the sheet's onClosed event releases it.
 */
import { View } from 'react-native';

import { CONTENT_TAGS } from '@/constants/content-notes';
import { BottomSheet } from '@/ui/bottom-sheet';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useAfterSheet } from '@/ui/use-after-sheet';
import { useStrings } from '@/ui/use-strings';

import { SheetHead } from '../page/sheet-head';

interface ContentHelpSheetProps {
  visible: boolean;
  /**
   * Called on the way to a new note as well, before onReport runs.
   */
  onClose: () => void;
  /** Leads to a new note, once this sheet has closed. */
  onReport?: () => void;
}

/** How to read the notes about a book's content. */
export function ContentHelpSheet({ visible, onClose, onReport }: ContentHelpSheetProps) {
  const s = useStyles();
  const t = useStrings();
  const { help, verdict } = t.contentNotes;
  const after = useAfterSheet();
  // The callback is stored before onClose starts the closing, so it is in place when onClosed
  // comes. Calling onReport directly would start the next step while this sheet is still open.
  const report = () => {
    if (onReport) after.then(onReport);
    onClose();
  };
  // Without onReport, the role, style and press handler of the link are all undefined, and its
  // words read as a plain part of the disclaimer. The onClosed wiring is what lets the stored
  // callback run, so it has to stay together with report.
  return (
    <BottomSheet
      visible={visible}
      onClose={onClose}
      onClosed={after.onClosed}
      scroll
      action={{ label: help.ok, icon: 'check', onPress: onClose }}
    >
      <SheetHead title={help.title} />
      <Text style={s.section}>{help.statusHead}</Text>
      <View style={s.panel}>
        <View style={s.status}>
          <View style={s.dot} />
          <Text style={s.text}>{`${verdict.clear} · ${help.statusClear}`}</Text>
        </View>
        <View style={s.status}>
          <View style={[s.dot, s.redDot]} />
          <Text style={s.text}>{`${help.statusNotify} · ${help.statusNotifyDesc}`}</Text>
        </View>
      </View>
      <Text style={s.section}>{help.tagsHead}</Text>
      <View style={s.panel}>
        {CONTENT_TAGS.map((tag) => (
          <View key={tag} style={s.tag}>
            <Text style={s.name}>{t.contentTags[tag]}</Text>
            <Text style={s.text}>{t.contentTagDesc[tag]}</Text>
          </View>
        ))}
      </View>
      <Text style={s.disclaimer}>
        {help.disclaimerPrefix}
        <Text
          accessibilityRole={onReport && 'link'}
          style={onReport && s.link}
          onPress={onReport && report}
        >
          {help.disclaimerLink}
        </Text>
        {help.disclaimerSuffix}
      </Text>
    </BottomSheet>
  );
}

/**
 * text has flex 1 and fills the row beside a dot or a name. The fixed name width of 104 lines the
 * tag descriptions up in one column.
 */
const useStyles = themedStyles((c) => ({
  section: {
    marginTop: 18,
    marginBottom: 8,
    fontFamily: Font.semibold,
    fontSize: 14,
    lineHeight: 20,
    color: c.ink,
  },
  panel: { gap: 10, padding: 16, borderRadius: Radius.inner, backgroundColor: c.surface },
  status: { flexDirection: 'row', gap: 10 },
  dot: { width: 8, height: 8, marginTop: 6, borderRadius: 4, backgroundColor: c.dotOff },
  redDot: { backgroundColor: c.danger },
  text: { flex: 1, fontFamily: Font.regular, fontSize: 13, lineHeight: 20, color: c.ink2 },
  tag: { flexDirection: 'row', gap: 12 },
  name: { width: 104, fontFamily: Font.semibold, fontSize: 13, lineHeight: 20, color: c.ink },
  disclaimer: {
    marginTop: 16,
    fontFamily: Font.regular,
    fontSize: 12.5,
    lineHeight: 19,
    color: c.ink3,
  },
  link: { fontFamily: Font.semibold, color: c.accentText },
}));
