import { View } from 'react-native';

import { IconLock } from '@/ui/icons';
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
      <Text accessibilityRole="header" style={s.title}>
        {title}
      </Text>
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
  title: { flex: 1, fontFamily: Font.bold, fontSize: 22, lineHeight: 30, color: c.ink },
  lock: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
}));
