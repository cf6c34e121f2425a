/*
 * Draws the filter chips in a scrolling row, with the view button beside them. Counts and current
 * choices are read from `list`, and a tapped filter chip writes straight back to it, while
 * language and view are passed to the parent's callbacks.
 */
import { View } from 'react-native';

import { type Child } from '@/store/children';
import { type UiStrings } from '@/strings';
import { ChipScroll } from '@/ui/chip-scroll';
import { FilterChip } from '@/ui/filter-chip';
import { Space, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { type BookFilter, type LanguageFilter } from '../facts/filters';
import { type ShelfList } from './use-shelf-list';
import { VIEW_BUTTON_WIDTH, ViewButton } from './view-button';

/**
 * The language sheet takes its labels from here too. The `Record` type makes a new filter without
 * a name fail to compile.
 */
export const languageNames = ({ home }: UiStrings): Record<LanguageFilter, string> => ({
  all: home.langAll,
  zh: home.langZh,
  en: home.langEn,
  bilingual: home.langBilingual,
  wordless: home.langWordless,
  foreign: home.langForeign,
});

interface ShelfChipsProps {
  list: ShelfList;
  currentChild: Child | null;
  /** While the user is selecting books, the chips can't be used. */
  selecting: boolean;
  onLanguage: () => void;
  onView: () => void;
}

export function ShelfChips(props: ShelfChipsProps) {
  const { list, currentChild, selecting } = props;
  const { filter, language, view, viewSets, counts, hasAges, searchedCount } = list;
  const t = useStrings();
  const s = useStyles();
  const { home } = t;
  // Each entry holds key, label and whether the chip has a use now. The counts follow the search,
  // so a search can bring `unknown` to 0 while it is the active filter; its chip then stays, so
  // that the user sees what is sifting the list. `fit` has no such exception and needs both a
  // child and ages.
  const chips: [BookFilter, string, boolean][] = [
    ['all', searchedCount === null ? home.chipAll : home.chipAllN(searchedCount), true],
    ['borrowed', home.chipBorrowed(counts.borrowed), counts.borrowed > 0],
    [
      'fit',
      home.chipFit(currentChild?.name ?? '', counts.fitPct),
      currentChild !== null && hasAges,
    ],
    ['unread', home.chipUnread, true],
    ['unknown', home.chipUnknown(counts.unknown), counts.unknown > 0],
  ];
  // With no language chosen, the chip shows a general word in place of the name for `all`.
  const word = language === 'all' ? home.chipLangWord : languageNames(t)[language];
  return (
    <View pointerEvents={selecting ? 'none' : 'auto'} style={selecting && s.resting}>
      <ChipScroll inset={Space.page} contentStyle={s.chips}>
        <FilterChip
          label={home.chipLang(word)}
          active={language !== 'all'}
          onPress={props.onLanguage}
        />
        <View style={s.divider} />
        {chips.map(
          ([key, label, shown]) =>
            (shown || (key === filter && key !== 'fit')) && (
              <FilterChip
                key={key}
                label={label}
                active={key === filter}
                onPress={() => list.setFilter(key)}
              />
            ),
        )}
      </ChipScroll>
      <ViewButton view={view} setIds={viewSets.map(({ id }) => id)} onPress={props.onView} />
    </View>
  );
}

/**
 * The padding on the right lets the last chip scroll clear of the view button.
 */
const useStyles = themedStyles((c) => ({
  resting: { opacity: 0.4 },
  chips: { paddingRight: Space.page + VIEW_BUTTON_WIDTH + 12 },
  divider: { width: 1, height: 16, backgroundColor: c.hairline },
}));
