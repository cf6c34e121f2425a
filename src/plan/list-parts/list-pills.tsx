/*
 * Draws the small rounded buttons and tags that go with a list. The buttons share one private
 * pill, which sets an optional node on either side of its label and has a filled look for the
 * tinted kind; the tag is plain text and takes no presses. Nothing here keeps state: the parent
 * passes the press handler, and for the toggle also the present value.
 */
import { type ReactNode } from 'react';
import { Pressable } from 'react-native';

import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

interface PillProps {
  label: string;
  tinted?: boolean;
  before?: ReactNode;
  after?: ReactNode;
  onPress: () => void;
}

/**
 * The pill is 28 high, so a `hitSlop` of 8 above and below makes the touch area up to 44 high. The
 * tinted styles come last in their arrays and so override the plain colours.
 */
function Pill({ label, tinted = false, before, after, onPress }: PillProps) {
  const s = useStyles();
  return (
    <Pressable
      accessibilityRole="button"
      hitSlop={8}
      onPress={onPress}
      style={[s.pill, tinted && s.tinted]}
    >
      {before}
      <Text style={[s.label, tinted && s.tintedLabel]}>{label}</Text>
      {after}
    </Pressable>
  );
}

/**
 * Has the colour of a tinted label, so it belongs on a tinted pill.
 */
const AddGlyph = () => <MIcon name="add" size={15} color={useColors().tintInk} />;

export function DetailButton({ onPress }: { onPress: () => void }) {
  const { ink3 } = useColors();
  return (
    <Pill
      label={useStrings().lanes.listDetail}
      after={<MIcon name="chevronRight" size={15} color={ink3} />}
      onPress={onPress}
    />
  );
}

export const FillButton = ({ onPress }: { onPress: () => void }) => (
  <Pill label={useStrings().lanes.fillShort} tinted before={<AddGlyph />} onPress={onPress} />
);

/**
 * The look follows `removed` alone, so a press changes nothing here until the parent passes the
 * new value.
 */
export function RemoveToggle({ removed, onPress }: { removed: boolean; onPress: () => void }) {
  const { lanes: t } = useStrings();
  return removed ? (
    <Pill label={t.reAdd} tinted before={<AddGlyph />} onPress={onPress} />
  ) : (
    <Pill label={t.removeFollow} onPress={onPress} />
  );
}

/**
 * Stays on one line; `flexShrink` lets it become narrower than its text in a tight row.
 */
export function StatusTag({ label, tone }: { label: string; tone: 'tint' | 'grey' }) {
  const s = useStyles();
  return (
    <Text numberOfLines={1} style={[s.tag, tone === 'tint' && s.tintTag]}>
      {label}
    </Text>
  );
}

const useStyles = themedStyles((c) => ({
  pill: {
    height: 28,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 2,
    paddingHorizontal: 10,
    borderWidth: 1,
    borderColor: c.hairline,
    borderRadius: Radius.pill,
  },
  tinted: { borderColor: c.tint, backgroundColor: c.tint },
  label: { fontFamily: Font.semibold, fontSize: 12, lineHeight: 16, color: c.ink2 },
  tintedLabel: { color: c.tintInk },
  tag: {
    flexShrink: 1,
    maxWidth: '100%',
    paddingHorizontal: 8,
    paddingVertical: 3,
    borderRadius: Radius.pill,
    overflow: 'hidden',
    backgroundColor: c.ground,
    fontFamily: Font.semibold,
    fontSize: 11,
    lineHeight: 15,
    color: c.ink3,
  },
  tintTag: { backgroundColor: c.tint, color: c.tintInk },
}));
