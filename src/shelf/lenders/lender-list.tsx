/*
 * Shows the known lenders as a radio group, with a text field for a new name below. It keeps no
 * state of its own: the chosen id and the typed name come in as props, and taps, typing and the
 * done key go back through callbacks. The caller therefore has to see to it that a chosen lender
 * and a typed name don't stand side by side.
 */
import { type RefObject } from 'react';
import { Pressable, type TextInput, View } from 'react-native';

import { Limits } from '@/constants/limits';
import { type Lender } from '@/store/lenders';
import { FadeScroll, peekHeight } from '@/ui/fade-scroll';
import { IconCheck, IconPlus } from '@/ui/icons';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Font, Radius, themedStyles, useColors, WHITE } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

/**
 * Sets both the height of a row and that of the scrolling area. If a row grew on its own, the area
 * would cut the list at the wrong place.
 */
const ROW_HEIGHT = 60;
/**
 * Up to two rows stand still. From the third on, the list scrolls.
 */
const MOST_STILL = 2;

interface LenderListProps {
  lenders: Lender[];
  /**
   * Null while no lender is chosen. Then no row is ticked.
   */
  chosenId: string | null;
  onChoose: (id: string) => void;
  /**
   * Owned by the caller, which can then put the cursor in the field from a button outside this
   * list.
   */
  field: RefObject<TextInput | null>;
  /**
   * The text just as typed, with any spaces around it. Only the field's lit state looks at the
   * trimmed text.
   */
  name: string;
  onName: (name: string) => void;
  onDone: () => void;
}

/**
 * The rest parameter gathers name, onName and onDone, which all belong to the text field.
 */
export function LenderList({ lenders, chosenId, onChoose, field, ...typing }: LenderListProps) {
  const t = useStrings();
  const s = useStyles();
  const { surface } = useColors();
  const rows = lenders.map((lender, at) => (
    <LenderRow
      key={lender.id}
      lender={lender}
      chosen={lender.id === chosenId}
      last={at === lenders.length - 1}
      onPress={() => onChoose(lender.id)}
    />
  ));
  // The scrolling area is sized for two and a half rows, so that a row cut in half shows there is
  // more. Taps are let through while the keyboard is open; otherwise the first tap on a lender
  // would only close it.
  return (
    <View style={s.body}>
      {rows.length > 0 && (
        <View accessibilityRole="radiogroup" style={s.card}>
          {rows.length > MOST_STILL ? (
            <FadeScroll
              nestedScrollEnabled
              keyboardShouldPersistTaps="handled"
              showsVerticalScrollIndicator={false}
              scrollEventThrottle={64}
              fadeColor={surface}
              containerStyle={{ height: peekHeight(ROW_HEIGHT, MOST_STILL + 0.5) }}
            >
              {rows}
            </FadeScroll>
          ) : (
            rows
          )}
        </View>
      )}
      <TextField
        ref={field}
        label={t.lenderNewPh}
        placeholder={t.lenderNewPh}
        lit={typing.name.trim() !== ''}
        maxLength={Limits.locationName}
        returnKeyType="done"
        value={typing.name}
        onChangeText={typing.onName}
        onSubmitEditing={typing.onDone}
      />
    </View>
  );
}

interface LenderRowProps {
  lender: Lender;
  chosen: boolean;
  /**
   * The last row has no line below it, as the card ends there.
   */
  last: boolean;
  onPress: () => void;
}

function LenderRow({ lender, chosen, last, onPress }: LenderRowProps) {
  const t = useStrings();
  const c = useColors();
  const s = useStyles();
  const { name, at_home: atHome, returned } = lender;
  // A count of zero becomes false and is filtered out: with 3 at home and 0 returned, only the
  // first text remains, and with neither the second line is left out.
  const counts = [
    atHome > 0 && t.lenderAtHome(atHome),
    returned > 0 && t.lenderReturned(returned),
  ].filter(Boolean);
  // A lender's name may be empty. The row then needs some text to be seen and read out.
  const title = name || t.capsule.childShelfLenderUnnamed;
  // The spoken label holds the title and the counts in one, joined by the list separator instead
  // of the dot shown on screen.
  return (
    <Pressable
      accessibilityRole="radio"
      accessibilityLabel={[title, ...counts].join(t.common.listSep)}
      aria-checked={chosen}
      onPress={onPress}
      style={[s.row, !last && s.line]}
    >
      <View style={s.texts}>
        <Text numberOfLines={1} style={s.name}>
          {title}
        </Text>
        {counts.length > 0 && <Text style={s.counts}>{counts.join(' · ')}</Text>}
      </View>
      <View style={[s.mark, chosen && s.chosen]}>
        {chosen ? (
          <IconCheck size={13} strokeWidth={3} color={WHITE} />
        ) : (
          <IconPlus size={13} strokeWidth={2.2} color={c.ink3} />
        )}
      </View>
    </Pressable>
  );
}

/**
 * The card clips what it holds, because the square rows would otherwise stick out at its rounded
 * corners.
 */
const useStyles = themedStyles((c) => ({
  body: { marginTop: 14, gap: 12 },
  card: { borderRadius: Radius.inner, overflow: 'hidden', backgroundColor: c.surface },
  row: {
    height: ROW_HEIGHT,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 16,
  },
  line: { borderBottomWidth: 1, borderBottomColor: c.line },
  texts: { flex: 1, gap: 2 },
  name: { fontFamily: Font.medium, fontSize: 15, color: c.ink },
  counts: { fontFamily: Font.regular, fontSize: 12, color: c.ink3 },
  mark: {
    width: 24,
    height: 24,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 12,
    borderWidth: 1,
    borderColor: c.hairline,
  },
  chosen: { borderColor: c.accent, backgroundColor: c.accent },
}));
