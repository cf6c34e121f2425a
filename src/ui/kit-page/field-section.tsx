/*
 * Shows form fields twice, on the page and on a dark card, followed by the search box, pairing
 * code and QR code. The two sets run the same code with a different dark flag, which is handed on
 * to each control, so they can be compared side by side. What is typed or chosen stays in the
 * local state of each part and goes no further.
 */
import { useState } from 'react';
import { View } from 'react-native';

import { FilterChip } from '../filter-chip';
import { GoalChip } from '../goal-chip';
import { PairCodeInput } from '../pair-code-input';
import { QrCode } from '../qr-code';
import { SearchBox } from '../search-box';
import { StepperRow } from '../stepper-row';
import { Switch } from '../switch';
import { TextField } from '../text-field';
import { Radius, Space, useColors, WHITE } from '../theme';
import { useSamples } from './samples';

/**
 * Each Fields element has its own state, so a choice on the light copy leaves the dark one as it
 * was.
 */
export function FieldSection() {
  const { immersive } = useColors();
  return (
    <View style={{ padding: Space.page, gap: 24 }}>
      <Fields dark={false} />
      <View style={{ padding: 20, borderRadius: Radius.card, backgroundColor: immersive }}>
        <Fields dark />
      </View>
      <Codes />
    </View>
  );
}

/** What forms are made of, on a page and on a dark sheet. */
function Fields({ dark }: { dark: boolean }) {
  const t = useSamples();
  // One choice across both kinds of chip, held as the label: picking a goal clears the filter chip
  // and the other way round. The three filter chips get counts 0, 12 and 24 from their index, so
  // the zero case is shown too. A goal whose label starts with + is drawn dashed.
  const [chip, setChip] = useState(t.chips[0]);
  // Starts inside the stepper's range of 1 to 20; String shows the number without a unit.
  const [books, setBooks] = useState(3);
  const [on, setOn] = useState(false);
  return (
    <View style={{ gap: 16 }}>
      <TextField dark={dark} label={t.field} placeholder={t.field} />
      <TextField dark={dark} multiline label={t.note} placeholder={t.note} />
      <View style={{ flexDirection: 'row', flexWrap: 'wrap', gap: 8 }}>
        {t.chips.slice(0, 3).map((label, at) => (
          <FilterChip
            key={label}
            dark={dark}
            label={label}
            count={at * 12}
            active={label === chip}
            onPress={() => setChip(label)}
          />
        ))}
        {t.goals.map((label) => (
          <GoalChip
            key={label}
            dark={dark}
            label={label}
            dashed={label.startsWith('+')}
            active={label === chip}
            onPress={() => setChip(label)}
          />
        ))}
      </View>
      <StepperRow
        dark={dark}
        label={t.booksEachDay}
        value={books}
        onChange={setBooks}
        min={1}
        max={20}
        format={String}
      />
      <Switch onDark={dark} accessibilityLabel={t.field} value={on} onValueChange={setOn} />
    </View>
  );
}

/**
 * The QR code lies on the WHITE constant instead of a colour read from useColors, and the padding
 * of 16 leaves a plain margin around it.
 */
function Codes() {
  const t = useSamples();
  const [code, setCode] = useState('');
  const [search, setSearch] = useState('');
  return (
    <>
      <SearchBox hint={t.field} clears value={search} onChangeText={setSearch} />
      <PairCodeInput label={t.field} code={code} onChange={setCode} />
      <View style={{ padding: 16, alignSelf: 'center', backgroundColor: WHITE }}>
        <QrCode text="https://example.org/?b=9787533256739" size={120} label={t.field} />
      </View>
    </>
  );
}
