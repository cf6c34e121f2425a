/*
 * Shows a bottom sheet with two rows, and hands the choice back to its parent through callbacks. A
 * tap on a row first leaves the row's callback with the after-sheet hook and then asks the parent
 * to close the sheet. The hook hears of the finished closing through the sheet's onClosed. The
 * sheet keeps no visibility of its own: it stays open until the parent changes the visible prop.
 */
import { Pressable, View } from 'react-native';

import { strings } from '@/strings';
import { BottomSheet } from '@/ui/bottom-sheet';
import { IconChevronRight } from '@/ui/icons';
import { type GlyphName, MIcon } from '@/ui/symbols';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useAfterSheet } from '@/ui/use-after-sheet';

interface SharePickSheetProps {
  visible: boolean;
  onClose: () => void;
  /**
   * Null, like an empty name, gives the title that names no child.
   */
  childName: string | null;
  uiLang: string;
  onCard: () => void;
  onStatement: () => void;
}

/** A picture for friends, or a statement for school. */
export function SharePickSheet(props: SharePickSheetProps) {
  const { visible, onClose, childName, uiLang, onCard, onStatement } = props;
  const s = useStyles();
  const c = useColors();
  const { statement: t, common } = strings(uiLang);
  const after = useAfterSheet();
  // Returns a press handler, so that calling it during render only prepares the choice. The
  // callback is registered before onClose, since the closing is what it waits for. The back button
  // calls onClose alone and so registers nothing.
  const choose = (then: () => void) => () => {
    after.then(then);
    onClose();
  };
  return (
    <BottomSheet
      visible={visible}
      onClose={onClose}
      onClosed={after.onClosed}
      action={{ label: common.back, icon: 'back', onPress: onClose }}
    >
      <SheetTitle style={s.title}>{childName ? t.pickTitle(childName) : t.pickTitleAll}</SheetTitle>
      <View style={s.rows}>
        <PickRow
          glyph="iosShare"
          tile={c.feature}
          color={c.accent}
          title={t.pickCard}
          sub={t.pickCardSub}
          onPress={choose(onCard)}
        />
        <PickRow
          glyph="description"
          tile={c.tint}
          color={c.accentText}
          title={t.pickSheet}
          sub={t.pickSheetSub}
          onPress={choose(onStatement)}
        />
      </View>
    </BottomSheet>
  );
}

interface PickRowProps {
  glyph: GlyphName;
  /**
   * The background behind the glyph; the glyph itself is drawn in color.
   */
  tile: string;
  color: string;
  title: string;
  sub: string;
  onPress: () => void;
}

/**
 * The pressed style comes after the row's own in the list, so its background wins while a finger
 * is down. When the row isn't pressed, the entry is false, which React Native ignores.
 */
function PickRow({ glyph, tile, color, title, sub, onPress }: PickRowProps) {
  const s = useStyles();
  const { chevron } = useColors();
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [s.row, pressed && s.pressed]}
    >
      <View style={[s.tile, { backgroundColor: tile }]}>
        <MIcon name={glyph} size={24} color={color} />
      </View>
      <View style={s.texts}>
        <Text style={s.rowTitle}>{title}</Text>
        <Text style={s.sub}>{sub}</Text>
      </View>
      <IconChevronRight size={16} color={chevron} />
    </Pressable>
  );
}

/**
 * The texts take up the width that is left over, which keeps the chevron at the right edge however
 * short the title is.
 */
const useStyles = themedStyles((c, shadows) => ({
  title: { marginBottom: 16 },
  rows: { gap: 12 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    padding: 14,
    borderRadius: Radius.card,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  pressed: { backgroundColor: c.surfaceAlt },
  tile: {
    width: 48,
    height: 48,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: Radius.inner,
  },
  texts: { flex: 1, gap: 3 },
  rowTitle: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  sub: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
}));
