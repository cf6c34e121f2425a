import { Card } from '@/ui/card';
import { IconClock } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';

import { useBookPage } from '../page/book-page';

/** In place of the family's data, as long as an admin hasn't let the user in. */
export function WaitingRow() {
  const { access, unidentified, t } = useBookPage();
  const s = useStyles();
  const { ink3 } = useColors();
  if (!access.pending || unidentified) return null;
  return (
    <Card style={s.row}>
      <IconClock size={20} color={ink3} />
      <Text style={s.text}>{t.pendingCardHint}</Text>
    </Card>
  );
}

const useStyles = themedStyles((c) => ({
  row: { flexDirection: 'row', gap: 10 },
  text: { flex: 1, fontFamily: Font.regular, fontSize: 13.5, lineHeight: 20, color: c.ink2 },
}));
