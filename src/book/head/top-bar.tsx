/*
 * Draws the row above the book with the way back, sharing and the menu. Sharing needs a grown-up
 * and a book that can be shared, while the menu is kept from children and left out when it would
 * be empty. Both open through the page, as a sheet or by way of `run`.
 */
import { View } from 'react-native';

import { isGrownUp } from '@/api/access';
import { canShareBook } from '@/lib/share-links';
import { BackButton } from '@/ui/back-button';
import { IconDots, IconShare } from '@/ui/icons';
import { RoundButton } from '@/ui/round-button';
import { Column, themedStyles, useColors } from '@/ui/theme';

import { useBookPage } from '../page/book-page';
import { menuOf, showMenu } from './book-menu';

interface TopBarProps {
  onBack: () => void;
}

export function TopBar({ onBack }: TopBarProps) {
  const page = useBookPage();
  // `menuDot` goes out after the menu has been opened once, because `showMenu` stores that and
  // reloads the page.
  const { book, access, sheets, run, menuDot, t } = page;
  const s = useStyles();
  const { ink } = useColors();
  // `menuOf` is called here just for its length; `showMenu` builds the list again on the tap, from
  // the page as it is then.
  return (
    <View style={s.bar}>
      <BackButton onPress={onBack} />
      <View style={s.space} />
      {isGrownUp(access) && canShareBook(book) && (
        <RoundButton label={t.bookShare.title} onPress={() => sheets.open('share')}>
          <IconShare size={19} color={ink} />
        </RoundButton>
      )}
      {!access.isChild && menuOf(page).length > 0 && (
        <RoundButton label={t.menuMore} onPress={() => run(showMenu)}>
          <IconDots size={19} color={ink} />
          {menuDot && <View style={s.dot} />}
        </RoundButton>
      )}
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  bar: { ...Column, flexDirection: 'row', gap: 10, paddingVertical: 8 },
  space: { flex: 1 },
  dot: {
    position: 'absolute',
    top: 1,
    right: 1,
    width: 9,
    height: 9,
    borderRadius: 5,
    backgroundColor: c.danger,
  },
}));
