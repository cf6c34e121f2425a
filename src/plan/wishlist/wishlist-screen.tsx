/*
 * Frames the wishlist as a full page, with a back button, title and count above the list. The list
 * reports its count upwards once it has loaded, and the header draws it from state. Both the
 * header's button and the list get the same function for leaving, which the list offers in the
 * capsule while there is no tidy action.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { BackButton } from '@/ui/back-button';
import { leavePage } from '@/ui/leave-page';
import { Text } from '@/ui/text';
import { Font, ShelfColumn, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { WishlistBody } from './wishlist-body';

/** The wishlist as a page of its own, where notices lead. */
export function WishlistScreen() {
  const s = useStyles();
  const { wishlistPage: t } = useStrings();
  const insets = useSafeAreaInsets();
  // Null means that the list hasn't reported yet, so no count is drawn. Zero is a real count and
  // does appear.
  const [count, setCount] = useState<number | null>(null);
  return (
    <View style={[s.page, { paddingTop: insets.top + 12 }]}>
      <View style={s.header}>
        <BackButton onPress={leavePage} />
        <Text accessibilityRole="header" numberOfLines={1} style={s.title}>
          {t.title}
        </Text>
        {count !== null && <Text style={s.count}>{t.count(count)}</Text>}
      </View>
      <WishlistBody onCount={setCount} onBack={leavePage} />
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  page: { flex: 1, backgroundColor: c.ground },
  header: { ...ShelfColumn, flexDirection: 'row', alignItems: 'center', gap: 14 },
  title: { flex: 1, fontFamily: Font.bold, fontSize: 22, lineHeight: 30, color: c.ink },
  count: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.ink3 },
}));
