import { useState } from 'react';
import { View } from 'react-native';

import { ChipScroll } from '../chip-scroll';
import { CoverThumb } from '../cover-thumb';
import { FilterChip } from '../filter-chip';
import { type OptionSheetSpec, useOptionSheet } from '../option-sheet';
import { Switch } from '../switch';
import { MIcon } from '../symbols';
import { Space, useColors } from '../theme';
import { Steps } from './steps';

const SPECS: Record<string, OptionSheetSpec> = {
  choice: {
    title: 'Appearance',
    back: true,
    options: [
      { label: 'Follow the system', selected: true },
      { label: 'Light' },
      { label: 'Dark', sub: 'Easy on tired eyes at bedtime' },
    ],
  },
  groups: {
    title: 'The fox who read to the moon',
    subtitle: 'Mira Halden',
    thumb: <CoverThumb uri={null} width={44} title="" radius={6} />,
    groups: [
      {
        options: [
          {
            label: 'Lent to somebody',
            hint: '2 before',
            icon: <MIcon name="logout" color="#8A4A05" />,
          },
          { label: 'Given away', dot: true },
          { label: 'Remove it', tone: 'danger', chevron: false },
        ],
        footnote: 'Its reading logs stay in every case.',
      },
      { options: [{ label: 'Another reason', sub: 'You can write it down' }] },
    ],
  },
  capped: {
    title: 'Whose list?',
    intro: 'Books of the list are kept for whoever follows it.',
    maxHeightRatio: 0.4,
    options: Array.from({ length: 12 }, (_, at) => ({
      label: `List ${at + 1}`,
      section: at < 4 ? 'Mine' : 'From others',
    })),
  },
};

const CHIPS = ['All', 'Unread', 'Borrowed', 'Right for Mia', 'Picture books', 'In English', '双语'];

export function OptionSection() {
  const { show, element } = useOptionSheet();
  const [chip, setChip] = useState('All');
  const [on, setOn] = useState(true);
  const c = useColors();
  return (
    <View style={{ padding: Space.page, gap: 20 }}>
      <ChipScroll>
        {CHIPS.map((label, at) => (
          <FilterChip
            key={label}
            label={label}
            count={at === 1 ? 12 : undefined}
            active={chip === label}
            onPress={() => setChip(label)}
          />
        ))}
      </ChipScroll>
      <View style={{ flexDirection: 'row', gap: 12 }}>
        <Switch accessibilityLabel="on" value={on} onValueChange={setOn} />
        <Switch accessibilityLabel="off" value={!on} onValueChange={() => setOn(!on)} />
        <Switch accessibilityLabel="disabled" value disabled />
        <View style={{ backgroundColor: c.immersive, padding: 8 }}>
          <Switch accessibilityLabel="on dark" onDark value={!on} />
        </View>
      </View>
      <Steps
        of={Object.fromEntries(
          Object.entries(SPECS).map(([name, spec]) => [name, () => show(spec)]),
        )}
      />
      {element}
    </View>
  );
}
