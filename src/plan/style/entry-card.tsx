/*
 * Draws a card with two separate press areas: a text block that calls `onTry` and a close button
 * that calls `onDismiss`. It keeps no state, so it stays on the page until the parent stops
 * rendering it. Its wording comes from the built-in copy, and a text that is null or undefined
 * there is replaced by the translated string.
 */
import { Pressable, View } from 'react-native';

import { useBuiltinText } from '@/sync/builtin-copy';
import { IconClose } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

interface EntryCardProps {
  onTry: () => void;
  onDismiss: () => void;
}

/** Invites to the plan for reading alone. */
export function EntryCard({ onTry, onDismiss }: EntryCardProps) {
  const s = useStyles();
  const { tintInk } = useColors();
  const { school: t } = useStrings().planPage;
  const copy = useBuiltinText('plan_entry');
  // The hooks stand above this return because React needs them in the same order on every render.
  // With `enabled` false nothing is drawn, even if the parent wants the card.
  if (!copy.enabled) return null;
  return (
    <View style={s.card}>
      <Pressable accessibilityRole="button" onPress={onTry} style={s.texts}>
        <Text style={s.title}>{copy.get('title') ?? t.entryTitle}</Text>
        <Text style={s.body}>{copy.get('body') ?? t.entryBody}</Text>
        <Text style={s.action}>{`${copy.get('action') ?? t.entryAction} ›`}</Text>
      </Pressable>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={t.entryDismissA11y}
        hitSlop={10}
        onPress={onDismiss}
        style={s.close}
      >
        <IconClose size={16} strokeWidth={2} color={tintInk} />
      </Pressable>
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  card: { flexDirection: 'row', borderRadius: Radius.card, backgroundColor: c.tint },
  texts: { flex: 1, gap: 3, padding: 16, paddingRight: 4 },
  title: { fontFamily: Font.bold, fontSize: 16, lineHeight: 22, color: c.tintInk },
  body: { fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.tintInk },
  action: { fontFamily: Font.semibold, fontSize: 13.5, lineHeight: 20, color: c.tintInk },
  close: { padding: 14 },
}));
