/*
 * Shows a message in place of figures and, if there are siblings to compare with, a link that
 * leads on to the comparison.
 */
import { Pressable } from 'react-native';

import { Card } from '@/ui/card';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { GATE } from '../figures/limits';

interface NotEnoughCardProps {
  /**
   * May be null, so the wording in `notEnough` has to work without a name.
   */
  name: string | null;
  /** The names of siblings with whom the child can be compared meanwhile. */
  others: string[];
  /**
   * Gets no names, so the owner chooses whom to compare. The siblings in the link's text are only
   * a preview of that choice.
   */
  onCompare: () => void;
}

/** Stands in for the insights as long as there are too few readings for them. */
export function NotEnoughCard({ name, others, onCompare }: NotEnoughCardProps) {
  const s = useStyles();
  const { analytics: t } = useStrings();
  // The child takes one of the `GATE.compareMax` places, so the link names at most one sibling
  // fewer than that. With a limit of 4, it would name the first three of `others`, which makes
  // their order matter.
  return (
    <Card style={s.card}>
      <Text style={s.title}>{t.notEnough(name)}</Text>
      <Text style={s.text}>{t.notEnoughSub}</Text>
      {others.length > 0 && (
        <Pressable accessibilityRole="button" hitSlop={10} onPress={onCompare}>
          <Text style={s.link}>
            {`${t.compareCta(t.joinNames(others.slice(0, GATE.compareMax - 1)))} ›`}
          </Text>
        </Pressable>
      )}
    </Card>
  );
}

const useStyles = themedStyles((c) => ({
  card: { alignItems: 'center', gap: 8, paddingVertical: 32 },
  title: {
    fontFamily: Font.semibold,
    fontSize: 16,
    lineHeight: 23,
    color: c.ink,
    textAlign: 'center',
  },
  text: { fontFamily: Font.regular, fontSize: 14, lineHeight: 21, color: c.ink3 },
  link: {
    marginTop: 8,
    fontFamily: Font.semibold,
    fontSize: 14,
    lineHeight: 21,
    color: c.accentText,
    textAlign: 'center',
  },
}));
