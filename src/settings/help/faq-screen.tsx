/*
 * Lists the FAQ as a whole, by category or as search results. What is shown is worked out on each
 * render from the loaded items and two pieces of state, the search text and the tapped category,
 * so no filtered list can go stale. A search overrides the category without erasing it, and
 * emptying the box brings the choice back. A row opens its answer by id.
 */
import { router } from 'expo-router';
import { useState } from 'react';
import { ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useMyAccess } from '@/api/access';
import { useIsGuest } from '@/api/guest';
import { leavePageOr } from '@/ui/leave-page';
import { ChipScroll } from '@/ui/chip-scroll';
import { FilterChip } from '@/ui/filter-chip';
import { SearchBox } from '@/ui/search-box';
import { Column, themedStyles, useCapsuleInset } from '@/ui/theme';
import { usePageAction } from '@/ui/use-page-action';
import { useStrings } from '@/ui/use-strings';

import { RowGroup } from '@/ui/rows/group-card';
import { SettingRow } from '@/ui/rows/setting-row';
import { PageHint, PageSection } from '@/ui/rows/sheet-page';
import { SubPageHeader } from '@/ui/rows/sub-page-header';
import { loadFaq } from '../article/app-content';
import { useAppContent } from '../article/use-app-content';
import { faqCategories, faqMatches } from './faq';
import { FaqWaiting } from './faq-waiting';

const leave = () => leavePageOr('/(tabs)/settings');

/** Questions that parents often ask, with a choice of subjects and a search. */
export function FaqScreen() {
  const { faqPage: t, common } = useStrings();
  const s = useStyles();
  const { top } = useSafeAreaInsets();
  const below = useCapsuleInset();
  const { data: items, failed } = useAppContent(loadFaq);
  const isGuest = useIsGuest();
  const { pending } = useMyAccess();
  const [search, setSearch] = useState('');
  // Only what was tapped last, which the current items may no longer contain. Use `category` below
  // for anything that is shown.
  const [chosen, setChosen] = useState<string | null>(null);

  // Guests, and users whose access is still pending, get a way back here. Only the others are
  // offered the reports page.
  usePageAction({
    key: 'faq',
    ...(isGuest || pending
      ? { label: common.back, icon: 'back', onPress: leave }
      : { label: t.notFound, icon: 'next', onPress: () => router.push('/reports') }),
  });

  const categories = faqCategories(items ?? []);
  // Spaces alone don't count as a search, so typing them leaves the chips and the chosen category
  // as they are.
  const isSearching = !!search.trim();
  // Null stands for all questions. That is the result during a search, without a choice, and when
  // the chosen name is missing from the current categories, where filtering by it would leave an
  // empty list.
  const category = !isSearching && chosen && categories.includes(chosen) ? chosen : null;
  const shown = (items ?? []).filter((item) =>
    isSearching ? faqMatches(item, search) : !category || item.category === category,
  );
  // Rows name their category only where several can be mixed, as in the full list or a search.
  // Under a single category each row would repeat the heading.
  const showsCategory = !category && categories.length > 1;
  // With the keyboard open, `handled` lets a tap on a row or chip work at once; by default the
  // first tap would only close the keyboard.
  return (
    <View style={[s.page, { paddingTop: top + 8 }]}>
      <View style={s.side}>
        <SubPageHeader title={t.title} onBack={leave} />
      </View>
      {!items ? (
        <FaqWaiting failed={failed} />
      ) : (
        <ScrollView
          keyboardShouldPersistTaps="handled"
          keyboardDismissMode="on-drag"
          contentContainerStyle={[s.content, { paddingBottom: below + 48 }]}
        >
          <SearchBox hint={t.searchPlaceholder} clears value={search} onChangeText={setSearch} />
          {categories.length > 1 && !isSearching && (
            <View style={s.chips}>
              <ChipScroll>
                <FilterChip label={t.all} active={!category} onPress={() => setChosen(null)} />
                {categories.map((name) => (
                  <FilterChip
                    key={name}
                    label={name}
                    active={name === category}
                    onPress={() => setChosen(name)}
                  />
                ))}
              </ChipScroll>
            </View>
          )}
          <PageSection>
            {isSearching ? t.searchCount(shown.length) : (category ?? t.allQuestions)}
          </PageSection>
          {shown.length > 0 ? (
            <RowGroup>
              {shown.map((item) => (
                <SettingRow
                  key={item.id}
                  title={item.q}
                  sub={showsCategory ? item.category : null}
                  onPress={() => router.push({ pathname: '/faq/[id]', params: { id: item.id } })}
                />
              ))}
            </RowGroup>
          ) : (
            <PageHint>{isSearching ? t.noMatch : t.none}</PageHint>
          )}
        </ScrollView>
      )}
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  page: { flex: 1, backgroundColor: c.ground },
  side: { ...Column, paddingBottom: 12 },
  content: { ...Column, paddingTop: 4 },
  chips: { marginTop: 12 },
}));
