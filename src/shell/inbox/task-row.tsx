/*
 * Draws one running task as a row, with a spinner, a text and a button as far as the task has
 * them. The button doesn't run the action itself but hands it to `onAct`. In the inbox that is
 * `closeThen`, which keeps the action until the sheet has closed.
 */
import { ActivityIndicator, Pressable, View } from 'react-native';

import { type CapsuleTask } from '@/capsule';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';

/** `onAct` runs the task's action once the inbox has gone. */
export function TaskRow({
  task,
  onAct,
}: {
  task: CapsuleTask;
  onAct: (action: () => void) => void;
}) {
  const s = useStyles();
  const c = useColors();
  // A quiet task shows no spinner even while it is busy. `actionLabel` matters only together with
  // `onAction`, since without an action there is no button.
  const { title, detail, kind, quiet, onAction, actionLabel } = task;
  return (
    <View style={s.row}>
      {kind === 'busy' && !quiet && <ActivityIndicator size="small" color={c.accentText} />}
      <View style={s.text}>
        <Text numberOfLines={1} style={s.title}>
          {title}
        </Text>
        {!!detail && (
          <Text numberOfLines={2} style={s.detail}>
            {detail}
          </Text>
        )}
      </View>
      {onAction && (
        <Pressable
          accessibilityRole="button"
          hitSlop={6}
          onPress={() => onAct(onAction)}
          style={s.button}
        >
          <Text style={s.label}>{actionLabel}</Text>
        </Pressable>
      )}
    </View>
  );
}

/**
 * `text` takes the width that the spinner and the button leave, so a long title is cut to one line
 * instead of pushing the button out.
 */
const useStyles = themedStyles((c, shadows) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    marginBottom: 10,
    padding: 14,
    borderRadius: Radius.inner,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  text: { flex: 1, gap: 2 },
  title: { fontFamily: Font.medium, fontSize: 15, lineHeight: 22, color: c.ink },
  detail: { fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink3 },
  button: {
    paddingHorizontal: 14,
    paddingVertical: 8,
    borderRadius: Radius.pill,
    backgroundColor: c.tint,
  },
  label: { fontFamily: Font.semibold, fontSize: 14, color: c.tintInk },
}));
