/*
 * Draws the top row of a sheet, where the title takes up all the width that is left. A lock icon
 * and a line of text follow it only if `lock` holds text: null, a missing value and an empty
 * string all leave the title alone.
 */
import { View } from 'react-native';

import { IconLock } from '@/ui/icons';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';

interface SheetHeadProps {
  title: string;
  /** Who may see what the sheet shows. */
  lock?: string | null;
}

export function SheetHead({ title, lock }: SheetHeadProps) {
  const s = useStyles();
  const { ink3 } = useColors();
  return (
    <View style={s.head}>
      <SheetTitle style={s.title}>{title}</SheetTitle>
      {!!lock && (
        <>
          <IconLock size={13} color={ink3} />
          <Text style={s.lock}>{lock}</Text>
        </>
      )}
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  head: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  title: { flex: 1 },
  lock: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
}));
