/*
 * Draws the languages as a stacked bar with a legend below. Each slice gets its colour once, and
 * both parts are built from that list, so they agree in order and colour.
 */
import { View } from 'react-native';

import { type UiStrings } from '@/strings';
import { type Palette } from '@/ui/theme';

import { type LangSlice } from '../figures/content';
import { sum } from '../figures/days';
import { LegendList, StackBar } from '../kit/bars';
import { pct } from '../kit/colors';

/**
 * The slice `more` lists its languages by name, without `other`. If no name is left, or `langs` is
 * missing, the bare label is used.
 */
export function langSliceLabel({ key, langs = [] }: LangSlice, t: UiStrings): string {
  if (key !== 'more') return t.langBadge[key];
  const named = langs.filter((lang) => lang !== 'other').map((lang) => t.langBadge[lang]);
  const { langMore, langMoreBare, langMoreJoin } = t.analytics;
  return named.length > 0 ? langMore(named.join(langMoreJoin)) : langMoreBare;
}

/**
 * The position counts the fixed colours too: after a `bilingual` slice in first place, the next
 * language gets `accent`, not `ability3`. From the fourth place on, languages share `ability1`.
 */
function sliceColor(c: Palette, key: LangSlice['key'], at: number): string {
  if (key === 'more') return c.hairline;
  if (key === 'bilingual') return c.inkSoft;
  if (key === 'wordless') return c.ink2;
  return [c.ability3, c.accent, c.accent3][at] ?? c.ability1;
}

export function langBar(c: Palette, slices: LangSlice[], t: UiStrings, label: string | null) {
  // With no slices or only zeros, dividing by 1 gives shares of 0 instead of NaN.
  const total = sum(slices.map(({ n }) => n)) || 1;
  const items = slices.map((slice, at) => ({ ...slice, color: sliceColor(c, slice.key, at) }));
  return (
    <View key="lang" style={{ gap: 12 }}>
      <StackBar label={label} segments={items.map(({ n, color }) => ({ value: n, color }))} />
      <LegendList
        items={items.map(({ color, n, ...slice }) => ({
          color,
          label: langSliceLabel({ ...slice, n }, t),
          value: t.analytics.langSliceVal(n, pct(n / total)),
        }))}
      />
    </View>
  );
}
