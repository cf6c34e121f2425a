/*
 * Shows the reading focuses as chips and reports each change as a whole new `focuses` array.
 * `focusChoice` decides what is offered and when the limit is reached, and `withCustom` checks
 * typed words. The chip for an own word gives way to a small text field, which closes after a
 * submit or shortly after it loses focus.
 */
import { useEffect, useRef, useState } from 'react';
import { Pressable, View } from 'react-native';

import { Limits } from '@/constants/limits';
import { type Goals } from '@/store/goals';
import { useServiceOffers } from '@/sync/service-offers';
import { GoalChip } from '@/ui/goal-chip';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { focusChoice, withCustom } from './focuses';

interface FocusChipsProps {
  focuses: string[];
  solo: boolean;
  canAdd: boolean;
  onChange: (change: Pick<Goals, 'focuses'>) => void;
}

/** What the plan should care about: suggestions to choose from, and the family's own words. */
export function FocusChips({ focuses, solo, canAdd, onChange }: FocusChipsProps) {
  const s = useStyles();
  const t = useStrings();
  const [typing, setTyping] = useState(false);
  const { evaluates } = useServiceOffers();
  const { offered, isFull } = focusChoice(focuses, solo, evaluates);
  // Works on the stored array, so focuses that aren't offered for this kind of plan survive a
  // change. Taking one off works even when the limit is reached; adding then does nothing.
  const toggle = (focus: string) => {
    if (focuses.includes(focus)) onChange({ focuses: focuses.filter((other) => other !== focus) });
    else if (!isFull) onChange({ focuses: [...focuses, focus] });
  };
  return (
    <View style={s.chips}>
      {offered.map((focus) => {
        // At the limit, unchosen chips are dimmed but can still be pressed; `toggle` ignores the
        // press. Chosen ones stay bright because they can be taken off.
        const active = focuses.includes(focus);
        return (
          <View key={focus} style={!active && isFull && s.dimmed}>
            <GoalChip label={t.goalLabel(focus)} active={active} onPress={() => toggle(focus)} />
          </View>
        );
      })}
      {typing && (
        <CustomFocus
          onAdd={(typed) => {
            // Null means that the text was blank, there already or one too many. The field then
            // closes without a change.
            const next = withCustom(focuses, typed, solo);
            if (next) onChange({ focuses: next });
          }}
          onEnd={() => setTyping(false)}
        />
      )}
      {!typing && canAdd && (
        <View style={isFull && s.dimmed}>
          <GoalChip
            dashed
            active={false}
            label={t.planPage.customGoal}
            onPress={() => isFull || setTyping(true)}
          />
        </View>
      )}
    </View>
  );
}

/**
 * Time between the blur and the closing of the field, in which a press on the add button can still
 * call off the closing.
 */
const LEAVES_AFTER_MS = 120;

function CustomFocus({ onAdd, onEnd }: { onAdd: (typed: string) => void; onEnd: () => void }) {
  const s = useStyles();
  const { planPage: t } = useStrings();
  const [text, setText] = useState('');
  // The pending close. It is a ref because it must outlast renders and needn't cause one.
  const leaving = useRef<ReturnType<typeof setTimeout>>(undefined);
  const stay = () => clearTimeout(leaving.current);
  const leave = () => void (leaving.current = setTimeout(onEnd, LEAVES_AFTER_MS));
  // Stops a close that is still pending when the field goes away, so `onEnd` isn't called
  // afterwards.
  useEffect(() => () => clearTimeout(leaving.current), []);
  // Clears the timer first, since `onEnd` is called here directly and shouldn't follow a second
  // time. The parent gets the text untrimmed; `withCustom` trims it.
  const submit = () => {
    stay();
    onAdd(text);
    onEnd();
  };
  return (
    <View style={s.custom}>
      <TextField
        autoFocus
        label={t.customGoal}
        placeholder={t.customPh}
        maxLength={Limits.focus}
        returnKeyType="done"
        value={text}
        onChangeText={setText}
        onSubmitEditing={submit}
        onBlur={leave}
        style={s.field}
      />
      <Pressable
        accessibilityRole="button"
        // Touching this button takes the focus from the field, which would then close. `stay` keeps
        // it open until the finger lifts.
        onPressIn={() => setTimeout(stay, 0)}
        onPress={submit}
        style={s.add}
      >
        <Text style={s.addText}>{t.customAdd}</Text>
      </Pressable>
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  dimmed: { opacity: 0.45 },
  custom: { width: '100%', flexDirection: 'row', alignItems: 'center', gap: 8 },
  field: { flex: 1, minHeight: 44 },
  add: {
    minHeight: 44,
    justifyContent: 'center',
    paddingHorizontal: 18,
    borderRadius: Radius.inner,
    backgroundColor: c.accent,
  },
  addText: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.onAccent },
}));
