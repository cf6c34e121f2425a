/*
 * Lets the user say what somebody is to the children, by tapping a preset or asking to type a
 * relation. `RelationChips` keeps no state: the parent passes `value`, and a tap only reports back
 * through `onPick` or `onCustom`. Both kinds of choice are drawn by `RelationChip`, which can also
 * stand alone as a plain label.
 */
import { Pressable, View } from 'react-native';

import { asChosen } from '@/platform/as-chosen';
import { IconCheck } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

interface RelationChipsProps {
  value: string;
  onPick: (relation: string) => void;
  /** The user wants to type a relation of their own. */
  onCustom: () => void;
}

/** What somebody is to the children. */
export function RelationChips({ value, onPick, onCustom }: RelationChipsProps) {
  const { familyPage: t } = useStrings();
  const s = useStyles();
  // Anything that isn't in the current list of presets counts as typed by the user. If "Gran" is
  // no preset, the last chip reads "Gran" and is selected. An empty `value` selects no chip, and
  // the last one shows its usual invitation.
  const isCustom = !!value && !t.relationPresets.includes(value);
  return (
    <View style={s.chips}>
      {t.relationPresets.map((relation) => (
        <RelationChip
          key={relation}
          label={relation}
          selected={relation === value}
          onPress={() => onPick(relation)}
        />
      ))}
      <RelationChip
        label={isCustom ? value : t.customChip}
        selected={isCustom}
        dashed
        onPress={onCustom}
      />
    </View>
  );
}

interface RelationChipProps {
  label: string;
  selected: boolean;
  dashed?: boolean;
  /** Without it, the chip can't be tapped. */
  onPress?: () => void;
}

/**
 * Without `onPress` the chip is disabled and also drops its button role, so a screen reader
 * doesn't announce something to tap. `selected` comes last in the styles: its border colour wins
 * over that of `dashed`, but the dashes stay.
 */
export function RelationChip({ label, selected, dashed, onPress }: RelationChipProps) {
  const s = useStyles();
  const { onInk } = useColors();
  return (
    <Pressable
      accessibilityRole={onPress ? 'button' : undefined}
      {...asChosen(selected)}
      disabled={!onPress}
      onPress={onPress}
      style={[s.chip, dashed && s.dashed, selected && s.selected]}
    >
      {selected && <IconCheck size={14} color={onInk} strokeWidth={2.6} />}
      <Text numberOfLines={1} style={[s.label, selected && s.selectedLabel]}>
        {label}
      </Text>
    </Pressable>
  );
}

const useStyles = themedStyles((c) => ({
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  chip: {
    minHeight: 40,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: 15,
    borderRadius: Radius.pill,
    borderWidth: 1,
    borderColor: c.hairline,
    backgroundColor: c.surface,
  },
  dashed: { borderStyle: 'dashed', borderColor: c.ink4 },
  selected: { borderColor: c.ink, backgroundColor: c.ink },
  label: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.ink2 },
  selectedLabel: { fontFamily: Font.semibold, color: c.onInk },
}));
