/*
 * Provides the frame of a card, with a head and free content below it, and the small pieces that
 * go inside: a large figure, a note, a divider and a strip with an icon. All are stateless and
 * draw on one set of themed styles, so a change to a style there can touch several of them.
 */
import { type ReactNode } from 'react';
import { Pressable, type StyleProp, type TextStyle, View, type ViewStyle } from 'react-native';

import { Card } from '@/ui/card';
import { IconHelp, IconInfo } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';

interface StatCardProps {
  title: string;
  /** At the lower right of the head. */
  right?: ReactNode;
  /**
   * Null, undefined and an empty string all leave the line out. The `!!` matters, since a bare
   * empty string must not end up as a child of a View.
   */
  sub?: string | null;
  /**
   * Without a handler there is no help button. With one, `hitSlop` widens the 15 point icon to a
   * touch area of about 35.
   */
  onHelp?: () => void;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

/** One finding about the reading. */
export function StatCard({ title, right, sub, onHelp, style, children }: StatCardProps) {
  // Only a string in `right` is wrapped in a styled Text. Any other node is put in as it is and
  // must bring its own Text.
  const s = useStyles();
  const { inkFaint } = useColors();
  return (
    <Card style={[s.card, style]}>
      <View style={s.head}>
        <View style={s.texts}>
          <View style={s.titleRow}>
            <Text accessibilityRole="header" style={s.title}>
              {title}
            </Text>
            {onHelp && (
              <Pressable
                accessibilityRole="button"
                accessibilityLabel={`${title} ?`}
                hitSlop={10}
                onPress={onHelp}
              >
                <IconHelp size={15} color={inkFaint} />
              </Pressable>
            )}
          </View>
          {!!sub && <Text style={s.sub}>{sub}</Text>}
        </View>
        {typeof right === 'string' ? <Text style={s.right}>{right}</Text> : right}
      </View>
      {children}
    </Card>
  );
}

/**
 * The unit is nested in the figure's Text, so it runs on in the same line and inherits the colour.
 * No space is put between the two. A value of 0 is shown like any other.
 */
export function BigFigure({ value, unit }: { value: string | number; unit?: string }) {
  const s = useStyles();
  return (
    <Text style={s.figure}>
      {value}
      {!!unit && <Text style={s.unit}>{unit}</Text>}
    </Text>
  );
}

/**
 * The caller's style comes last and so wins over the note's own.
 */
export const CardNote = ({ text, style }: { text: string; style?: StyleProp<TextStyle> }) => (
  <Text style={[useStyles().note, style]}>{text}</Text>
);

export const CardDivider = () => <View style={useStyles().divider} />;

export function InfoStrip({ text }: { text: string }) {
  const s = useStyles();
  const { ink3 } = useColors();
  return (
    <View style={s.strip}>
      <IconInfo size={15} color={ink3} />
      <Text style={s.stripText}>{text}</Text>
    </View>
  );
}

/**
 * In the head, `texts` may shrink while a string at the right may not, so a long title wraps and
 * the right text keeps its width.
 */
const useStyles = themedStyles((c) => ({
  card: { gap: 14 },
  head: { flexDirection: 'row', alignItems: 'flex-end', justifyContent: 'space-between', gap: 12 },
  texts: { flexShrink: 1, gap: 3 },
  titleRow: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  title: { flexShrink: 1, fontFamily: Font.bold, fontSize: 16, lineHeight: 22, color: c.ink },
  sub: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  right: { flexShrink: 0, fontFamily: Font.regular, fontSize: 12, lineHeight: 18, color: c.ink3 },
  figure: { fontFamily: Font.bold, fontSize: 28, lineHeight: 32, color: c.ink },
  unit: { fontFamily: Font.semibold, fontSize: 14 },
  note: { fontFamily: Font.regular, fontSize: 12, lineHeight: 18, color: c.ink3 },
  divider: { height: 1, marginVertical: 2, backgroundColor: c.line },
  strip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 14,
    paddingVertical: 10,
    borderRadius: Radius.inner,
    backgroundColor: c.softCard,
  },
  stripText: { flex: 1, fontFamily: Font.regular, fontSize: 12, lineHeight: 18, color: c.ink2 },
}));
