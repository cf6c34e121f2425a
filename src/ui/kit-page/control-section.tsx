/*
 * Gathers input controls and loading placeholders in one section and the date and time wheels in
 * another. The controls are live: each writes to local state that is shown again nearby, so a
 * change can be seen at once. A renamed list passes from the prompt through the submit handler to
 * the card that opened it.
 */
import { useState } from 'react';
import { View } from 'react-native';

import { Card, SectionLabel } from '../card';
import { CardSkeleton } from '../card-skeleton';
import { DateWheel, defaultBirthday, minBirthday } from '../date-wheel';
import { GoalChip } from '../goal-chip';
import { PageLoading } from '../page-loading';
import { PressScale } from '../press-scale';
import { PromptModal } from '../prompt-modal';
import { RadioRow } from '../radio-row';
import { StepperRow } from '../stepper-row';
import { Text } from '../text';
import { Font, Space, useColors } from '../theme';
import { TimeWheel } from '../time-wheel';
import { useUiLang } from '../use-strings';
import { useSamples } from './samples';
import { Steps } from './steps';

export function ControlSection() {
  const t = useSamples();
  const c = useColors();
  // Holds the label itself, not an index, and is shared by the chips and the radio rows, so a
  // choice in one shows in the other. Only the first two goals have a radio row; with a later one
  // chosen, neither row is marked.
  const [goal, setGoal] = useState(t.goals[0]);
  const [books, setBooks] = useState(3);
  // Set by both the card and the rename step, so the prompt can be opened in two ways.
  const [asking, setAsking] = useState(false);
  const [name, setName] = useState(t.bedtimeBooks);
  return (
    <View style={{ padding: Space.page, gap: 16 }}>
      <View style={{ flexDirection: 'row', gap: 8 }}>
        {t.goals.map((label) => (
          <GoalChip
            key={label}
            label={label}
            active={goal === label}
            dashed={label.startsWith('+')}
            onPress={() => setGoal(label)}
          />
        ))}
      </View>
      {t.goals.slice(0, 2).map((label) => (
        <RadioRow key={label} chosen={goal === label} onPress={() => setGoal(label)}>
          <Text style={{ fontFamily: Font.medium, fontSize: 15, color: c.ink }}>{label}</Text>
        </RadioRow>
      ))}
      <SectionLabel text={t.thisWeek} />
      <Card>
        <StepperRow
          label={t.booksEachDay}
          value={books}
          onChange={setBooks}
          min={1}
          max={20}
          format={String}
          typeable
        />
      </Card>
      <PressScale onPress={() => setAsking(true)}>
        <Card>
          <Text style={{ fontFamily: Font.medium, fontSize: 15, color: c.ink }}>{name}</Text>
        </Card>
      </PressScale>
      <CardSkeleton height={80} />
      <View style={{ height: 180 }}>
        <PageLoading message={t.fetching} />
      </View>
      <Steps of={{ rename: () => setAsking(true) }} />
      <PromptModal
        visible={asking}
        title={t.listName}
        description={t.listNameWhy}
        initialValue={name}
        maxLength={40}
        onCancel={() => setAsking(false)}
        onSubmit={(text) => {
          setAsking(false);
          // A blank name keeps the old one: "  " trims to an empty string, which is falsy, so name
          // is used. " Bedtime " is stored as "Bedtime".
          setName(text.trim() || name);
        }}
      />
    </View>
  );
}

export function WheelSection() {
  const c = useColors();
  const lang = useUiLang();
  const [said, setSaid] = useState('');
  const [time, setTime] = useState('');
  // Given to the light and the dark date wheel alike, so whichever moved last decides the text in
  // said. It is built anew on each render, and max moves on with the clock.
  const birthday = {
    initial: defaultBirthday(),
    min: minBirthday(),
    max: new Date(),
    lang,
    // toDateString gives the local day without the time, such as "Fri Apr 02 2021".
    onChange: (date: Date) => setSaid(date.toDateString()),
  };
  // The time wheel is given hour 25, outside a day's 0 to 23, as a starting value that is out of
  // range.
  return (
    <View style={{ padding: Space.page, gap: 16 }}>
      <Text style={{ fontFamily: Font.regular, color: c.ink }}>{`${said} ${time}`}</Text>
      <DateWheel {...birthday} />
      <TimeWheel initial={{ h: 25, m: 30 }} onChange={(h, m) => setTime(`${h}:${m}`)} />
      <View style={{ backgroundColor: c.immersive, borderRadius: 20 }}>
        <DateWheel {...birthday} dark />
      </View>
    </View>
  );
}
