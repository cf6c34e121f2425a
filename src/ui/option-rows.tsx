/*
 * Draws options in two layouts: `FlatOptions` makes separate cards that can show a selection,
 * `GroupedOptions` makes rows in shared boxes with lines between them. Both draw the icon and
 * texts through `OptionText` and take their keys from `keyOf`. A press hands the whole option to
 * `choose`; nothing here runs its `onPress`, so the caller decides when that happens.
 */
import { cloneElement, Fragment, type ReactElement } from 'react';
import { Pressable, View } from 'react-native';

import { asChosen } from '@/platform/as-chosen';

import { IconCheck, IconChevronRight } from './icons';
import { MIcon } from './symbols';
import { Text } from './text';
import { Font, Radius, themedStyles, useColors } from './theme';

/**
 * Only `label` is required. The flat list alone reads `section` and `selected`; the groups alone
 * read `hint` and `chevron`. A field set for the other layout has no effect.
 */
export interface Option {
  key?: string;
  label: string;
  sub?: string;
  /** Drawn in the colour of the label. */
  icon?: ReactElement<{ color?: string }>;
  /**
   * Colours the label and the icon as a warning; `sub` and `hint` keep their grey.
   */
  tone?: 'danger';
  /** Marks the option with a red dot: something behind it waits for the user. */
  dot?: boolean;
  /** Runs once the sheet is gone. */
  onPress?: () => void;
  /** The header above this option in the flat list. Consecutive options can share one. */
  section?: string;
  /**
   * Left out, the row is a plain action. `false` still tells that it is one of several to choose
   * from, though it looks the same as a plain one.
   */
  selected?: boolean;
  /** A short text at the end of the row, shown only in groups. */
  hint?: string;
  /**
   * Shown unless this is `false`, so leaving it out keeps the arrow.
   */
  chevron?: boolean;
}

/**
 * A box of rows, with the footnote below it and outside its background.
 */
export interface OptionGroup {
  options: Option[];
  footnote?: string;
}

interface Choose {
  choose: (option: Option) => void;
}

/**
 * Without a key of its own, the second option, "Lost", gets `1-Lost`. The position keeps equal
 * labels apart, but an option that moves gets a new key and is mounted afresh. Keys that are given
 * must be unique within their list.
 */
const keyOf = ({ key, label }: Option, at: number) => key ?? `${at}-${label}`;

/**
 * A selected card ignores the pressed colour, so its tint stays under the finger, and it has a
 * tick where the others have an arrow.
 */
export function FlatOptions({ options, choose }: Choose & { options: Option[] }) {
  const s = useStyles();
  const c = useColors();
  return (
    <View style={s.flat}>
      {options.map((option, at) => {
        // A header appears where the section differs from that of the option before. Sections A,
        // A, B give headers above the first and third option; A, B, A would show A twice, so
        // options of one section must stand together.
        const { section, selected } = option;
        return (
          <Fragment key={keyOf(option, at)}>
            {!!section && section !== options[at - 1]?.section && (
              <Text style={[s.section, at > 0 && s.laterSection]}>{section}</Text>
            )}
            <Pressable
              accessibilityRole="button"
              {...(selected === undefined ? null : asChosen(selected))}
              onPress={() => choose(option)}
              style={({ pressed }) => [
                s.row,
                s.card,
                selected && s.selected,
                pressed && !selected && s.pressed,
              ]}
            >
              <OptionText option={option} />
              {selected ? (
                <IconCheck size={18} strokeWidth={2.4} color={c.accentText} />
              ) : (
                <IconChevronRight size={16} strokeWidth={2} color={c.chevron} />
              )}
            </Pressable>
          </Fragment>
        );
      })}
    </View>
  );
}

/**
 * Groups are keyed by position, as they have no name of their own. The line belongs to the row
 * below it and is left out for the first, so none ends up at the edge of a box.
 */
export function GroupedOptions({ groups, choose }: Choose & { groups: OptionGroup[] }) {
  const s = useStyles();
  const c = useColors();
  return (
    <View style={s.groups}>
      {groups.map(({ options, footnote }, group) => (
        <View key={group}>
          <View style={s.group}>
            {options.map((option, at) => (
              <Fragment key={keyOf(option, at)}>
                {at > 0 && <View style={s.line} />}
                <Pressable
                  accessibilityRole="button"
                  onPress={() => choose(option)}
                  style={({ pressed }) => [s.row, pressed && s.pressed]}
                >
                  <OptionText option={option} />
                  {!!option.hint && <Text style={s.hint}>{option.hint}</Text>}
                  {option.chevron !== false && (
                    <MIcon name="chevronRight" size={20} color={c.chevron} />
                  )}
                </Pressable>
              </Fragment>
            ))}
          </View>
          {!!footnote && <Text style={s.footnote}>{footnote}</Text>}
        </View>
      ))}
    </View>
  );
}

/**
 * `cloneElement` replaces whatever colour the icon came with and keeps its other props. The texts
 * take all the width that is left, which pushes a hint, tick or arrow to the end of the row.
 */
function OptionText({ option: { icon, label, sub, tone, dot } }: { option: Option }) {
  const s = useStyles();
  const c = useColors();
  // The icon was made when the sheet opened; the scheme may have changed since.
  const color = tone === 'danger' ? c.danger : c.ink;
  return (
    <>
      {icon && <View style={s.icon}>{cloneElement(icon, { color })}</View>}
      <View style={s.texts}>
        <View style={s.labelLine}>
          <Text style={[s.label, tone === 'danger' && s.danger]}>{label}</Text>
          {dot && <View style={s.dot} />}
        </View>
        {!!sub && <Text style={s.sub}>{sub}</Text>}
      </View>
    </>
  );
}

/**
 * The transparent border on `card` holds the place of the coloured one, so a row doesn't change
 * size when it is selected. `overflow` on `group` cuts the pressed colour off at the rounded
 * corners.
 */
const useStyles = themedStyles((c) => ({
  flat: { gap: 8 },
  section: { fontFamily: Font.bold, fontSize: 13, color: c.ink, marginBottom: 2 },
  laterSection: { marginTop: 12 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 58,
    paddingHorizontal: 18,
    paddingVertical: 12,
  },
  card: {
    borderRadius: Radius.inner,
    borderWidth: 1.5,
    borderColor: 'transparent',
    backgroundColor: c.surface,
  },
  selected: { borderColor: c.accent, backgroundColor: c.tint },
  pressed: { backgroundColor: c.surfaceAlt },
  groups: { gap: 16 },
  group: { borderRadius: Radius.card, overflow: 'hidden', backgroundColor: c.surface },
  line: { height: 1, marginHorizontal: 18, backgroundColor: c.line },
  footnote: {
    marginTop: 8,
    marginHorizontal: 18,
    fontFamily: Font.regular,
    fontSize: 12,
    lineHeight: 17,
    color: c.ink3,
  },
  icon: {
    width: 36,
    height: 36,
    borderRadius: 11,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: c.chipSoft,
  },
  texts: { flex: 1, gap: 2 },
  labelLine: { flexDirection: 'row', gap: 5 },
  label: { flexShrink: 1, fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  danger: { color: c.danger },
  dot: { width: 7, height: 7, borderRadius: 4, marginTop: 3, backgroundColor: c.danger },
  sub: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  hint: { fontFamily: Font.regular, fontSize: 13, color: c.ink3, textAlign: 'right' },
}));
