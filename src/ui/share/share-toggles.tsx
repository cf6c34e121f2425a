/*
 * Builds a list of rows from the props and draws them with dividers between. The order is fixed:
 * the extra switch, name, covers, age, then the further option. No values are kept here: each
 * switch shows what `prefs` or its option says and reports a change through its handler, so the
 * caller must pass the new value back down.
 */
import { Fragment } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';

import { useMyAccess } from '@/api/access';
import { strings } from '@/strings';
import { Switch } from '../switch';
import { Text } from '../text';
import { Font, themedStyles, wash } from '../theme';

import { type SharePrefs, type TogglePref } from './share-prefs';

interface ToggleOption {
  label: string;
  sub?: string | null;
  value: boolean;
  onChange: (value: boolean) => void;
}

interface ShareTogglesProps {
  prefs: SharePrefs;
  /**
   * Takes a key first and gives back the handler for that switch.
   */
  toggle: TogglePref;
  /** False: the switch for the name is off and can't be used. */
  hasChild: boolean;
  /**
   * Without a birthday the row for the age is left out, whereas a missing child only disables the
   * row for the name.
   */
  hasBirthday: boolean;
  hasCovers?: boolean;
  coversLabel?: string;
  /** The text beside the label: the usual one if left out, none if null. */
  coversSub?: string | null;
  /**
   * False takes away both the name and the age, whatever `extra` says.
   */
  hasWho?: boolean;
  /** Comes first. The switches for the child's name and age show only while this one is on. */
  extra?: ToggleOption;
  option?: ToggleOption;
  uiLang: string;
  style?: StyleProp<ViewStyle>;
}

/** The switches below a card, for what it shows. */
export function ShareToggles({
  prefs,
  toggle,
  hasChild,
  hasBirthday,
  hasCovers = true,
  coversLabel,
  coversSub,
  hasWho = true,
  extra,
  option,
  uiLang,
  style,
}: ShareTogglesProps) {
  const s = useStyles();
  const t = strings(uiLang).weekShare;
  const { isChild } = useMyAccess();
  // With no extra switch, `hasWho` alone decides. Hiding the rows doesn't change `prefs`, so they
  // come back with their former values.
  const showsWho = hasWho && (!extra || extra.value);
  // Labels serve as React keys below, so no two rows of one list may have the same label.
  const rows: (ToggleOption & { disabled?: boolean })[] = [];
  if (extra) rows.push(extra);
  if (showsWho) {
    rows.push({
      label: isChild ? t.showNameSelf : t.showName,
      value: prefs.name,
      onChange: toggle('name'),
      disabled: !hasChild,
    });
  }
  // The text beside the label is compared with undefined, because `??` would replace a null, too,
  // and bring the usual text back.
  if (hasCovers) {
    rows.push({
      label: coversLabel ?? t.showCovers,
      sub: coversSub === undefined ? t.showCoversSub : coversSub,
      value: prefs.covers,
      onChange: toggle('covers'),
    });
  }
  // Added apart from the name, since the covers come between the two.
  if (showsWho && hasBirthday) {
    rows.push({ label: t.showAge, value: prefs.age, onChange: toggle('age') });
  }
  if (option) rows.push(option);
  return (
    <View style={[s.panel, style]}>
      {rows.map((row, at) => (
        <Fragment key={row.label}>
          {at > 0 && <View style={s.divider} />}
          <ToggleRow {...row} />
        </Fragment>
      ))}
    </View>
  );
}

interface ToggleRowProps extends ToggleOption {
  disabled?: boolean;
}

/**
 * A disabled switch is drawn as off even if its value is true. The stored choice stays untouched
 * and shows again once the switch can be used.
 */
function ToggleRow({ label, sub, value, onChange, disabled = false }: ToggleRowProps) {
  const s = useStyles();
  return (
    <View style={s.row}>
      <Text style={[s.label, disabled && s.labelOff]}>
        {label}
        {!!sub && <Text style={s.sub}> · {sub}</Text>}
      </Text>
      <Switch
        accessibilityLabel={label}
        value={value && !disabled}
        onValueChange={onChange}
        disabled={disabled}
      />
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  panel: { borderRadius: 18, backgroundColor: c.surface },
  divider: { height: 1, marginHorizontal: 16, backgroundColor: wash(c, 0.07) },
  row: {
    minHeight: 50,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 16,
    paddingVertical: 8,
  },
  label: { flex: 1, fontFamily: Font.medium, fontSize: 13.5, lineHeight: 19, color: c.ink },
  labelOff: { color: c.ink3 },
  sub: { fontFamily: Font.regular, fontSize: 12, color: c.ink3 },
}));
