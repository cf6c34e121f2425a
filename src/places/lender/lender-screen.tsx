/*
 * Shows the page of one lender, or of the returned books without one, from a single local load.
 * The address gives the id, loadLender gives the books and counts, and tripsOf groups the returned
 * books by day on each render, filtered by the query. Three pieces of state decide how much is
 * visible: the query, the days that were opened and whether older trips are shown. A search
 * overrides the other two, so no match stays folded away.
 */
import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { Pressable, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useMyAccess } from '@/api/access';
import { toggled } from '@/lib/toggled';
import { hidesByScrolling } from '@/platform/keyboard';
import { useLocalLoad } from '@/store/use-local-load';
import { BackButton } from '@/ui/back-button';
import { leavePage } from '@/ui/leave-page';
import { openRoute } from '@/ui/open-route';
import { PageState } from '@/ui/page-state';
import { SearchBox } from '@/ui/search-box';
import { Text } from '@/ui/text';
import { Column, Font, Radius, themedStyles, useCapsuleInset } from '@/ui/theme';
import { TypingScroll } from '@/ui/typing-scroll';
import { usePageAction } from '@/ui/use-page-action';
import { useStrings } from '@/ui/use-strings';

import { loadLender } from './load-lender';
import { StillAtHome } from './still-at-home';
import { TripCard } from './trip-card';
import { tripsOf } from './trips';

/** How many trips are shown at first, and how many books of each. */
const FIRST = 3;

/** The id in the address of the page for books that were returned without a lender. */
const NOBODY = 'none';

/** What went back to a lender, trip by trip, and what is still at home. */
export function LenderScreen() {
  // An address without an id is treated like 'none'.
  const { id: param = NOBODY } = useLocalSearchParams<{ id?: string }>();
  // From here on null means "no lender", which is the form that loadLender expects.
  const lenderId = param === NOBODY ? null : param;
  const s = useStyles();
  const t = useStrings();
  const { lenderShelf: words } = t;
  const insets = useSafeAreaInsets();
  const bottom = useCapsuleInset();
  const { perms } = useMyAccess();
  // The raw param is passed along with the loader, as it is a string even on the page without a
  // lender.
  const lender = useLocalLoad(() => loadLender(lenderId), param);
  // The field for it appears only when more than three books were returned.
  const [query, setQuery] = useState('');
  // The days whose cards show all their books. The empty string is a valid member: it stands for
  // the trip without a known day.
  const [opened, setOpened] = useState<ReadonlySet<string>>(new Set());
  const [allTrips, setAllTrips] = useState(false);
  usePageAction({ key: 'lender', label: t.common.back, icon: 'back', onPress: leavePage });

  const { data } = lender;
  // A query of nothing but spaces doesn't count as a search, so the list stays shortened.
  const searches = query.trim() !== '';
  // Until the data is there this is an empty list, so the lines below need no check of their own.
  const trips = data ? tripsOf(data.returned, query) : [];
  // While searching, all matching trips are shown, since a match may lie in an old one.
  const shown = searches || allTrips ? trips : trips.slice(0, FIRST);
  // What is shown is always the start of the trips, so its length is where the rest begins: of 5
  // trips 3 are shown and 2 are hidden. With a search or after opening the older ones nothing is
  // left, and the button disappears.
  const hidden = trips.slice(shown.length);

  // The order of the checks matters. A missing lender has no returned books either, so it must be
  // recognised before the empty list. An empty trip list comes last, where it can only mean that
  // the query matched nothing.
  const list = () => {
    if (!data) return <PageState of={lender} embedded />;
    if (data.missing) return <Text style={s.none}>{words.missing}</Text>;
    if (data.returned.length === 0) return <Text style={s.none}>{words.empty}</Text>;
    if (trips.length === 0) return <Text style={s.none}>{t.home.emptyFilter}</Text>;
    return shown.map(({ day, books }) => (
      <TripCard
        key={day}
        label={day ? t.shortDate(day) : '—'}
        count={books.length}
        books={searches || opened.has(day) ? books : books.slice(0, FIRST)}
        reads={data.reads}
        onMore={() => setOpened(toggled(opened, day))}
      />
    ));
  };
  return (
    <View style={[s.page, { paddingTop: insets.top }]}>
      <TypingScroll style={s.content} below={bottom} {...hidesByScrolling}>
        <BackButton onPress={leavePage} />
        <View style={s.head}>
          <Text accessibilityRole="header" numberOfLines={2} style={s.title}>
            {!data ? ' ' : lenderId ? data.name || t.locationUnnamed : words.unknown}
          </Text>
          {data && (
            <Text style={s.sub}>
              {words.pageSub(data.returnedCount + data.borrowedCount, data.returnedCount)}
            </Text>
          )}
        </View>
        {data && data.borrowed.length > 0 && (
          <StillAtHome
            books={data.borrowed}
            count={data.borrowedCount}
            onScan={perms.inventory ? () => openRoute('/scan-away?reason=returned') : undefined}
          />
        )}
        {data && data.returned.length > FIRST && (
          <SearchBox hint={words.searchPh} clears value={query} onChangeText={setQuery} />
        )}
        {list()}
        {hidden.length > 0 && (
          <Pressable accessibilityRole="button" onPress={() => setAllTrips(true)} style={s.older}>
            <Text style={s.olderLabel}>
              {words.olderTrips(
                hidden.length,
                hidden.reduce((sum, { books }) => sum + books.length, 0),
              )}
            </Text>
          </Pressable>
        )}
      </TypingScroll>
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  page: { flex: 1, backgroundColor: c.ground },
  content: { ...Column, gap: 18, paddingTop: 12 },
  head: { gap: 4 },
  title: { fontFamily: Font.bold, fontSize: 26, lineHeight: 34, color: c.ink },
  sub: { fontFamily: Font.regular, fontSize: 14, lineHeight: 20, color: c.ink3 },
  none: {
    paddingVertical: 40,
    fontFamily: Font.medium,
    fontSize: 15,
    lineHeight: 22,
    color: c.ink3,
    textAlign: 'center',
  },
  older: {
    alignSelf: 'center',
    paddingHorizontal: 18,
    paddingVertical: 11,
    borderRadius: Radius.pill,
    backgroundColor: c.tint,
  },
  olderLabel: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.tintInk },
}));
