/*
 * Shows the link that starts taking a book off the shelf, by handing `askOffShelf` to the page's
 * `run`.
 */
import { Pressable } from 'react-native';

import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';

import { useBookPage } from '../page/book-page';
import { askOffShelf } from './away-actions';

export function OffShelfLink() {
  const { canUnshelve, run, t } = useBookPage();
  const s = useStyles();
  // Stands after the hooks, since React needs the same hook calls in each render, even when the
  // book can't be taken off and nothing is shown.
  if (!canUnshelve) return null;
  return (
    <Pressable
      accessibilityRole="button"
      onPress={() => run(askOffShelf)}
      style={({ pressed }) => [s.link, pressed && s.pressed]}
    >
      <Text style={s.text}>{t.removeFromShelf}</Text>
    </Pressable>
  );
}

const useStyles = themedStyles((c) => ({
  link: {
    alignSelf: 'flex-start',
    paddingVertical: 8,
    paddingHorizontal: 14,
    borderRadius: Radius.pill,
    borderWidth: 1,
    borderColor: c.dangerLine,
  },
  pressed: { backgroundColor: c.dangerTint },
  text: { fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: c.danger },
}));
