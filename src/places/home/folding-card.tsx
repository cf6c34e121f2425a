/*
 * Shows a head that is always there and, while the card is open, a body below it. The card doesn't
 * remember whether it is open: a press only calls the parent, which answers with a new prop.
 */
import { type ReactNode } from 'react';
import { Pressable, View } from 'react-native';

import { IconChevronDown } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { CARD_HEAD, CARD_MARGIN } from './grid-height';

interface FoldingCardProps {
  title: string;
  meta: string;
  open: boolean;
  onToggle: () => void;
  /**
   * Taken out of the tree while the card is folded, so state kept inside the children is lost.
   */
  children: ReactNode;
}

/** A card that the user can fold, so that only its head is left. */
export function FoldingCard({ title, meta, open, onToggle, children }: FoldingCardProps) {
  const s = useStyles();
  const c = useColors();
  const { expand, collapse } = useStrings().locationsPage;
  return (
    <View style={s.card}>
      <Pressable
        accessibilityRole="button"
        aria-expanded={open}
        accessibilityHint={open ? collapse : expand}
        onPress={onToggle}
        style={s.head}
      >
        <Text style={s.title}>{title}</Text>
        <Text numberOfLines={1} style={s.meta}>
          {meta}
        </Text>
        <View style={!open && s.folded}>
          <IconChevronDown size={18} color={c.chevron} />
        </View>
      </Pressable>
      {open && <View style={s.body}>{children}</View>}
    </View>
  );
}

/**
 * The head's height and the body's bottom padding come from the constants that the grid's height
 * calculation subtracts. Changing either one only here would make that result wrong. The chevron
 * points down when open, and the quarter turn makes it point right when folded.
 */
const useStyles = themedStyles((c) => ({
  card: { borderRadius: Radius.card, backgroundColor: c.surface },
  head: {
    height: CARD_HEAD,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingHorizontal: 16,
  },
  title: { fontFamily: Font.bold, fontSize: 16, lineHeight: 22, color: c.ink },
  meta: {
    flex: 1,
    fontFamily: Font.regular,
    fontSize: 13,
    lineHeight: 18,
    color: c.ink3,
    textAlign: 'right',
  },
  folded: { transform: [{ rotate: '-90deg' }] },
  body: { paddingHorizontal: CARD_MARGIN, paddingBottom: CARD_MARGIN },
}));
