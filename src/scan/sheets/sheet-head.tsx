/*
 * Lays out the head of a bottom sheet: a title, an optional element beside it and an optional line
 * below.
 */
import { type ReactNode } from 'react';
import { View } from 'react-native';

import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';

interface SheetHeadProps {
  title: string;
  sub?: string | null;
  /** Beside the title. */
  end?: ReactNode;
}

export function SheetHead({ title, sub, end }: SheetHeadProps) {
  const s = useStyles();
  // An empty sub must become false, since React Native rejects a bare string inside a View.
  return (
    <View style={s.head}>
      <View style={s.row}>
        <Text accessibilityRole="header" style={s.title}>
          {title}
        </Text>
        {end}
      </View>
      {!!sub && <Text style={s.sub}>{sub}</Text>}
    </View>
  );
}

/**
 * The title takes the spare width, which pushes the end element to the edge, and shrinks to wrap
 * when long.
 */
const useStyles = themedStyles((c) => ({
  head: { gap: 4, marginBottom: 16 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  title: {
    flexShrink: 1,
    flexGrow: 1,
    fontFamily: Font.bold,
    fontSize: 21,
    lineHeight: 29,
    color: c.ink,
  },
  sub: { fontFamily: Font.regular, fontSize: 14, lineHeight: 21, color: c.ink2 },
}));
