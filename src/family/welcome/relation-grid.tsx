/*
 * Lets the user pick one relation from a grid of usual words, or type their own. The whole choice
 * lives in the parent as a `RelationChoice`, and each press or key stroke hands back a new one.
 * `relationOf` turns that choice into the single text to save, and an empty text means that
 * nothing was chosen.
 */
import { Pressable, View } from 'react-native';

import { Limits } from '@/constants/limits';
import { asChosen } from '@/platform/as-chosen';
import { FitText } from '@/ui/fit-text';
import { TextField } from '@/ui/text-field';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

const IN_A_ROW = 4;

/** What the user is to the child: a usual word, or one of their own. */
export interface RelationChoice {
  /**
   * The label itself, in the language of the interface, or empty for none. Cells are matched by
   * this text.
   */
  preset: string;
  isOther: boolean;
  other: string;
}

/**
 * Nothing chosen. `relationOf` gives an empty string for it.
 */
export const NO_RELATION: RelationChoice = { preset: '', isOther: false, other: '' };

/**
 * "Other" with nothing but spaces typed counts as no choice, because the trimmed text is empty.
 */
export const relationOf = ({ preset, isOther, other }: RelationChoice): string =>
  isOther ? other.trim() : preset;

interface RelationGridProps {
  value: RelationChoice;
  onChange: (value: RelationChoice) => void;
}

export function RelationGrid({ value, onChange }: RelationGridProps) {
  const { familyPage, welcome: t } = useStrings();
  const s = useStyles();
  const { preset, isOther } = value;
  const cells = [
    ...familyPage.relationPresets.map((label) => ({
      label,
      active: label === preset && !isOther,
      // Pressing the active word again takes it back. `other` is kept, so a text typed earlier is
      // there again when the user returns to it.
      choose: () => onChange({ ...value, isOther: false, preset: label === preset ? '' : label }),
    })),
    {
      label: t.relationOther,
      active: isOther,
      // Clears the preset, so that switching "other" off again leaves nothing chosen.
      choose: () => onChange({ ...value, preset: '', isOther: !isOther }),
    },
  ];
  // Empty cells that fill up the last row, as `space-between` would otherwise pull its cells
  // apart. 9 cells leave 1 over, so 3 are missing. With 8 cells, 4 - 0 is 4, and the outer
  // remainder turns that into 0 and not a whole empty row.
  const missing = (IN_A_ROW - (cells.length % IN_A_ROW)) % IN_A_ROW;
  return (
    <>
      <View style={s.grid}>
        {cells.map(({ label, active, choose }) => (
          <Pressable
            key={label}
            accessibilityRole="button"
            {...asChosen(active)}
            onPress={choose}
            style={[s.cell, active && s.active]}
          >
            <FitText size={14} least={0.7} style={[s.label, active && s.activeLabel]}>
              {label}
            </FitText>
          </Pressable>
        ))}
        {Array.from({ length: missing }, (_, at) => (
          <View key={at} style={s.spacer} />
        ))}
      </View>
      {isOther && (
        <TextField
          autoFocus
          label={t.relationOther}
          placeholder={t.relationCustomPh}
          maxLength={Limits.relation}
          returnKeyType="done"
          value={value.other}
          onChangeText={(other) => onChange({ ...value, other })}
          style={s.field}
        />
      )}
    </>
  );
}

/**
 * Four cells of 23.5% take up 94% of a row, which leaves 2% for each of the three gaps. `spacer`
 * must keep the same width as `cell`, and both depend on `IN_A_ROW`.
 */
const useStyles = themedStyles((c) => ({
  grid: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'space-between', rowGap: 8 },
  cell: {
    width: '23.5%',
    minHeight: 48,
    justifyContent: 'center',
    paddingHorizontal: 4,
    borderRadius: Radius.inner,
    borderWidth: 1.5,
    borderColor: 'transparent',
    backgroundColor: c.surface,
  },
  spacer: { width: '23.5%' },
  active: { borderColor: c.accent },
  label: { fontFamily: Font.medium, lineHeight: 20, textAlign: 'center', color: c.ink },
  activeLabel: { fontFamily: Font.bold },
  field: { marginTop: 10 },
}));
