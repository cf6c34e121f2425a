/*
 * Holds what the cards about import rows share: their common properties, the pair of answer
 * buttons and the line for a row that is settled. A card passes `running` on to the button pair,
 * which compares it with the key of each button to find out which one shows the spinner. When
 * `decided` arrives, a card swaps its question for the settled line.
 */
import { ActivityIndicator, Pressable, View } from 'react-native';

import { type ImportRow } from '@/api/imports';
import { IconCheck, IconClose } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors, wash } from '@/ui/theme';

import { type Decided } from './rows';
import { type ActOnRow } from './use-import-record';

/** The properties that every card about a row has. */
export interface RowCardProps {
  row: ImportRow;
  /**
   * Undefined while the row is open. Cards test this first, because a decided row still carries
   * the reason it had before.
   */
  decided: Decided | undefined;
  /**
   * Which action waits for the service's answer: the row's id, followed by `confirm`, `reject` or
   * the id of the chosen book or series. Null if none does.
   */
  running: string | null;
  /**
   * Takes the row, `confirm` or `reject`, and for a choice among several the id of the chosen one.
   * The result matters to callers that go through several rows: a falsy one tells them to stop.
   */
  act: ActOnRow;
}

interface Choice {
  /**
   * Also serves as the accessibility label, so the button keeps its name while the spinner
   * replaces the text.
   */
  label: string;
  /**
   * The action that this button starts, written as in `running`. While the two are equal, the
   * button shows a spinner.
   */
  of: string;
  onPress: () => void;
}

interface ButtonPairProps {
  running: string | null;
  /**
   * `disabled` blocks this button alone, for instance while nothing is chosen yet; the secondary
   * one can still be pressed.
   */
  primary: Choice & { disabled?: boolean };
  secondary: Choice;
  /** Makes both buttons equally wide. */
  equal?: boolean;
}

export function ButtonPair({ running, primary, secondary, equal = false }: ButtonPairProps) {
  const s = useStyles();
  const { onInk, ink } = useColors();
  // Any action locks both buttons, even one that belongs to another card.
  const busy = running !== null;
  // A disabled primary button is dimmed to 0.4, whether or not something is running. Otherwise it
  // is dimmed to 0.7 while a different action runs: with `running` at `7confirm`, the button of
  // row 7 spins at full opacity and that of row 8 waits.
  return (
    <View style={s.pair}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={primary.label}
        disabled={busy || primary.disabled}
        onPress={primary.onPress}
        style={[
          s.button,
          s.primary,
          s.wide,
          primary.disabled ? s.off : busy && running !== primary.of && s.waiting,
        ]}
      >
        {running === primary.of ? (
          <ActivityIndicator size="small" color={onInk} />
        ) : (
          <Text style={s.primaryLabel}>{primary.label}</Text>
        )}
      </Pressable>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={secondary.label}
        disabled={busy}
        onPress={secondary.onPress}
        style={[s.button, s.secondary, equal ? s.wide : s.narrow]}
      >
        {running === secondary.of ? (
          <ActivityIndicator size="small" color={ink} />
        ) : (
          <Text style={s.secondaryLabel}>{secondary.label}</Text>
        )}
      </Pressable>
    </View>
  );
}

interface DoneRowProps {
  title: string;
  decided: Decided;
}

/** A row that the user has decided. */
export function DoneRow({ title, decided: { confirmed, line } }: DoneRowProps) {
  const s = useStyles();
  const c = useColors();
  // The capital letter matters: JSX takes a lowercase tag for a built-in element, not for a
  // variable that holds a component.
  const Mark = confirmed ? IconCheck : IconClose;
  return (
    <View style={s.done}>
      <View style={[s.mark, confirmed && s.confirmed]}>
        <Mark size={14} color={confirmed ? c.tintInk : c.ink3} />
      </View>
      <View style={s.texts}>
        <Text numberOfLines={1} style={[s.title, !confirmed && s.muted]}>
          {title}
        </Text>
        <Text numberOfLines={2} style={s.line}>
          {line}
        </Text>
      </View>
    </View>
  );
}

/**
 * The primary button takes all the free width. The secondary one shares it equally under `wide`,
 * and under `narrow` takes only what its label needs, with 96 as the minimum.
 */
const useStyles = themedStyles((c) => ({
  pair: { flexDirection: 'row', gap: 8 },
  button: {
    minHeight: 44,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 10,
    borderRadius: Radius.pill,
  },
  wide: { flex: 1 },
  narrow: { minWidth: 96 },
  primary: { backgroundColor: c.ink },
  secondary: { borderWidth: 1, borderColor: wash(c, 0.16) },
  off: { opacity: 0.4 },
  waiting: { opacity: 0.7 },
  primaryLabel: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.onInk },
  secondaryLabel: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.ink2 },
  done: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 14 },
  mark: {
    width: 28,
    height: 28,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 14,
    backgroundColor: wash(c, 0.06),
  },
  confirmed: { backgroundColor: c.tint },
  texts: { flex: 1, gap: 1 },
  title: { fontFamily: Font.medium, fontSize: 14.5, lineHeight: 21, color: c.ink },
  muted: { color: c.ink3 },
  line: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 18, color: c.ink3 },
}));
