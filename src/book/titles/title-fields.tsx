/*
 * Draws an editable row for each entry of a `TitleList` and sends typing, removing and adding back
 * to that list, which owns the rows. The return key leads through the fields: on to the next row,
 * to a new row after a filled last one, or out of the list from a blank last one. Moving to an
 * existing row goes through the refs kept here, while a new row gets the focus through the list's
 * `focusKey` when it mounts.
 */
import { useRef } from 'react';
import { Pressable, type TextInput, View } from 'react-native';

import { Limits } from '@/constants/limits';
import { IconClose, IconPlus } from '@/ui/icons';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { type TitleList, type TitleRow } from './title-list';

interface TitleFieldsProps {
  list: TitleList;
  /** The number in front of a row. */
  numberOf: (row: TitleRow, at: number) => string;
  placeholder: string;
  addLabel: string;
  /** The user can't remove rows when only this many are left. */
  keeps?: number;
  disabled?: boolean;
}

/** One field for each title, to be typed, removed and added. */
export function TitleFields(props: TitleFieldsProps) {
  // With `keeps` at 1, two rows both have a remove button, and the one that is left has none.
  const { list, numberOf, placeholder, addLabel, keeps = 0, disabled = false } = props;
  const { common } = useStrings();
  const s = useStyles();
  const c = useColors();
  // Keyed by the row's key and not by its position, since positions shift when a row is removed.
  // React sets a ref to null when its field unmounts, so an entry may hold null.
  const fields = useRef(new Map<number, TextInput | null>());
  return (
    <View style={s.rows}>
      {list.rows.map((row, at) => {
        const number = numberOf(row, at);
        const next = list.rows[at + 1];
        // Only a blank last row ends the typing. With the rows "A" and "", return in the first
        // moves to the second, and return there closes the keyboard. Spaces alone count as blank.
        const isEnd = !next && !row.title.trim();
        return (
          <View key={row.key} style={s.row}>
            <Text style={s.number}>{number}</Text>
            <TextField
              ref={(field) => void fields.current.set(row.key, field)}
              label={`${placeholder} ${number}`}
              placeholder={placeholder}
              autoFocus={row.key === list.focusKey}
              maxLength={Limits.bookTitle}
              returnKeyType={isEnd ? 'done' : 'next'}
              submitBehavior={isEnd ? 'blurAndSubmit' : 'submit'}
              readOnly={disabled}
              value={row.title}
              onChangeText={(title) => list.type(row.key, title)}
              onSubmitEditing={() => {
                // The field keeps the focus on submit unless it is the end, so the keyboard stays
                // up during the move. `list.add` sets `focusKey` to the new row, whose `autoFocus`
                // then takes over.
                if (next) fields.current.get(next.key)?.focus();
                else if (!isEnd) list.add();
              }}
              style={s.field}
            />
            {list.rows.length > keeps && (
              <Pressable
                accessibilityRole="button"
                accessibilityLabel={`${common.del} ${row.title || number}`}
                disabled={disabled}
                hitSlop={10}
                onPress={() => list.remove(row.key)}
              >
                <IconClose size={16} color={c.ink3} />
              </Pressable>
            )}
          </View>
        );
      })}
      <Pressable
        accessibilityRole="button"
        disabled={disabled}
        onPress={list.add}
        style={[s.add, disabled && s.disabled]}
      >
        <IconPlus size={16} color={c.accentText} />
        <Text style={s.addLabel}>{addLabel}</Text>
      </Pressable>
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  rows: { gap: 10 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  number: {
    width: 22,
    textAlign: 'center',
    fontFamily: Font.semibold,
    fontSize: 14,
    lineHeight: 20,
    fontVariant: ['tabular-nums'],
    color: c.ink3,
  },
  field: { flex: 1, minHeight: 46, fontSize: 15 },
  add: {
    minHeight: 44,
    alignSelf: 'flex-start',
    flexDirection: 'row',
    alignItems: 'center',
    gap: 7,
    marginLeft: 32,
    paddingHorizontal: 14,
    borderRadius: Radius.pill,
    backgroundColor: c.surface,
  },
  disabled: { opacity: 0.5 },
  addLabel: { fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: c.accentText },
}));
