/*
 * Shows filter chips, switches and the option sheet in several forms. The sheets are described as
 * plain data in a table built from the sample texts; the section turns each entry into a step that
 * passes its spec to the one sheet. Picking a chip or flipping a switch changes only local state.
 */
import { useState } from 'react';
import { View } from 'react-native';

import { ChipScroll } from '../chip-scroll';
import { CoverThumb } from '../cover-thumb';
import { FilterChip } from '../filter-chip';
import { type OptionSheetSpec, useOptionSheet } from '../option-sheet';
import { Switch } from '../switch';
import { MIcon } from '../symbols';
import { Space, useColors } from '../theme';
import { type Samples, useSamples } from './samples';
import { Steps } from './steps';

/**
 * Each key becomes the name of a step. Between them the entries cover a flat list with a selected
 * option, groups with a footnote, and a list capped at 0.4 of the height. That last one makes
 * twelve options: indexes 0 to 3, labelled 1 to 4, fall under t.mine, and 5 to 12 under
 * t.fromOthers.
 */
const specsOf = (t: Samples): Record<string, OptionSheetSpec> => ({
  choice: {
    title: t.appearance,
    back: true,
    options: [
      { label: t.system, selected: true },
      { label: t.light },
      { label: t.dark, sub: t.darkWhy },
    ],
  },
  groups: {
    title: t.title,
    subtitle: t.author,
    thumb: <CoverThumb uri={null} width={44} title="" radius={6} />,
    groups: [
      {
        options: [
          {
            label: t.lent,
            hint: t.lentBefore,
            icon: <MIcon name="logout" />,
          },
          { label: t.givenAway, dot: true },
          { label: t.removeIt, tone: 'danger', chevron: false },
        ],
        footnote: t.logsAlwaysStay,
      },
      { options: [{ label: t.other, sub: t.otherWhy }] },
    ],
  },
  capped: {
    title: t.whoseList,
    intro: t.whoseListWhy,
    maxHeightRatio: 0.4,
    options: Array.from({ length: 12 }, (_, at) => ({
      label: `${t.list} ${at + 1}`,
      section: at < 4 ? t.mine : t.fromOthers,
    })),
  },
});

export function OptionSection() {
  const t = useSamples();
  // show takes the spec, while element is the sheet itself and has to stay in the returned tree
  // for anything to appear.
  const { show, element } = useOptionSheet();
  // Matched by label. Only the second chip gets a count, so chips with and without one stand side
  // by side.
  const [chip, setChip] = useState(t.chips[0]);
  // Drives three switches: the second and the one on dark show the opposite value, so pressing
  // either of the first two moves all three. The disabled one is fixed.
  const [on, setOn] = useState(true);
  const c = useColors();
  return (
    <View style={{ padding: Space.page, gap: 20 }}>
      <ChipScroll>
        {t.chips.map((label, at) => (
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
          Object.entries(specsOf(t)).map(([name, spec]) => [name, () => show(spec)]),
        )}
      />
      {element}
    </View>
  );
}
