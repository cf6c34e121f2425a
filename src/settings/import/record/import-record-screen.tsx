/*
 * Puts together the page for one import. `useImportRecord` supplies the record, the decisions made
 * on this page and the action in progress; the rows are then sorted into cards with questions,
 * expanded rows and failed rows. All cards get the same `running` and `act`, so one action locks
 * the buttons of them all. The summary card can scroll to two of the sections, for which the page
 * keeps their positions and its own scroll offset in refs.
 */
import { router, useLocalSearchParams } from 'expo-router';
import { useRef } from 'react';
import { ActivityIndicator, type LayoutChangeEvent, Pressable, View } from 'react-native';

import { type ImportRow } from '@/api/imports';
import { leaveSheetsTo } from '@/ui/navigation';
import { type SheetScrollHandle } from '@/ui/sheet/types';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors, wash } from '@/ui/theme';
import { usePageSheet } from '@/ui/use-page-sheet';
import { useStrings } from '@/ui/use-strings';

import { RowGroup } from '@/ui/rows/group-card';
import { PageSection, SheetPage } from '@/ui/rows/sheet-page';
import { reasonText } from '../import-texts';
import { AwayCard } from './away-card';
import { OtherCard } from './other-card';
import { NO_BOOKS, toCheck, undecided } from './rows';
import { SeriesCard } from './series-card';
import { SummaryCard } from './summary-card';
import { useImportRecord } from './use-import-record';

/**
 * The sections that the summary card can jump to. Each needs a view that reports its position
 * through `measure`.
 */
type Section = 'check' | 'failed';

/** Shows what has become of an import, and asks the user about the rows that are still open. */
export function ImportRecordScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  const strings = useStrings();
  const { importPage: t, common } = strings;
  const s = useStyles();
  const c = useColors();
  const sheet = usePageSheet();
  const { record, loading, error, decided, running, act } = useImportRecord(id);
  const scroll = useRef<SheetScrollHandle>(null);
  // The last scroll position. It is a ref, as is `tops`, because nothing drawn depends on it and
  // scrolling shouldn't render the page again.
  const offset = useRef(0);
  const tops = useRef<Partial<Record<Section, number>>>({});
  const measure = (section: Section, event: LayoutChangeEvent) => {
    // `y` counts from the parent view, so the measured views must stay direct children of the
    // page. Wrapped in another view, they would report a position within that wrapper.
    tops.current[section] = event.nativeEvent.layout.y;
  };
  const jumpTo = (section: Section) => {
    const top = tops.current[section];
    // `scrollBy` gets a distance, so the current offset is subtracted from the target, which lies
    // 8 above the section but not above the top of the page. With the section at 500 and the
    // offset at 120, that is 492 - 120 = 372. A section that hasn't been laid out has no position,
    // and nothing happens.
    if (top !== undefined) scroll.current?.scrollBy(Math.max(0, top - 8) - offset.current);
  };

  // Until the record has loaded there are no rows, which keeps the sections below hidden.
  const rows = record?.rows ?? [];
  const source = t.sourceName(record?.source ?? 'xiaohuasheng');
  // Each row that waits for an answer falls into exactly one of these three groups. Rows decided
  // here stay in their group, in the order of the file, so the cards don't jump after an answer.
  const series = toCheck(rows, decided, 'series');
  const away = toCheck(rows, decided, 'away');
  const others = toCheck(rows, decided, 'other');
  // Rows decided on this page are left out here. If a confirmed row comes back as `expanded` or
  // `failed`, it is still shown only once, as a settled card in the section above.
  const expanded = undecided(rows, decided, 'expanded');
  const failed = undecided(rows, decided, 'failed');
  // The sheet closes before the search opens. The title is encoded because a character such as `&`
  // would otherwise end the query early.
  const search = (title: string) =>
    sheet.closeThen(() => leaveSheetsTo(router, `/book-search?q=${encodeURIComponent(title)}`));
  const cardOf = (row: ImportRow) => ({ row, decided: decided[row.id], running, act });
  // The spinner shows only while there is no record, so a reload doesn't replace what is on the
  // page. An error appears above the content, not instead of it. For expanded rows, `NO_BOOKS`
  // fills in zero for each count that the row lacks.
  return (
    <SheetPage
      sheet={sheet}
      title={t.recordTitle}
      action={{ label: common.done, icon: 'check', onPress: sheet.close }}
      scrollHandle={scroll}
      onScrollY={(y) => {
        offset.current = y;
      }}
    >
      {loading && !record && <ActivityIndicator color={c.accent} style={s.spinner} />}
      {!!error && (
        <Text accessibilityRole="alert" style={s.error}>
          {error}
        </Text>
      )}
      {!!record && (
        <>
          {!!record.created_at && (
            <Text style={s.meta}>{t.recordMeta(strings.shortDate(record.created_at), source)}</Text>
          )}
          <SummaryCard
            record={record}
            onCheck={() => jumpTo('check')}
            onFailed={() => jumpTo('failed')}
          />
        </>
      )}
      {series.length + away.length + others.length > 0 && (
        <View onLayout={(event) => measure('check', event)}>
          <PageSection>{t.checkSection}</PageSection>
          <View style={s.cards}>
            {series.map((row) => (
              <SeriesCard key={row.id} {...cardOf(row)} source={source} />
            ))}
            {away.length > 0 && (
              <AwayCard rows={away} decided={decided} running={running} act={act} />
            )}
            {others.map((row) => (
              <OtherCard key={row.id} {...cardOf(row)} source={source} />
            ))}
          </View>
        </View>
      )}
      {expanded.length > 0 && (
        <>
          <PageSection>{t.expandedSection}</PageSection>
          <RowGroup>
            {expanded.map((row) => (
              <View key={row.id} style={s.line}>
                <View style={s.texts}>
                  <Text style={s.title}>{row.series?.[0]?.title || row.title || '—'}</Text>
                  <Text style={s.small}>{t.expandedLine({ ...NO_BOOKS, ...row.children })}</Text>
                </View>
              </View>
            ))}
          </RowGroup>
        </>
      )}
      {failed.length > 0 && (
        <View onLayout={(event) => measure('failed', event)}>
          <View style={s.sectionLine}>
            <PageSection>{t.failedSection}</PageSection>
            <Text style={s.small}>{t.failedHint}</Text>
          </View>
          <RowGroup>
            {failed.map((row) => (
              <FailedRow key={row.id} row={row} onSearch={search} />
            ))}
          </RowGroup>
        </View>
      )}
    </SheetPage>
  );
}

interface FailedRowProps {
  row: ImportRow;
  onSearch: (title: string) => void;
}

function FailedRow({ row: { title, isbn, reason, on_shelf_now }, onSearch }: FailedRowProps) {
  const { importPage: t } = useStrings();
  const s = useStyles();
  // The search goes by title, so a row with just an ISBN shows that number but can't be tapped.
  // Neither can a row whose book is on the shelf by now; its chip says so in place of the reason
  // for the failure.
  const canSearch = !!title && !on_shelf_now;
  return (
    <Pressable
      accessibilityRole={canSearch ? 'button' : undefined}
      disabled={!canSearch}
      onPress={() => onSearch(title ?? '')}
      style={s.line}
    >
      <Text numberOfLines={1} style={[s.title, s.texts]}>
        {title || isbn || '—'}
      </Text>
      <Text style={s.chip}>{on_shelf_now ? t.nowOnShelf : reasonText(t, reason)}</Text>
    </Pressable>
  );
}

/**
 * The chip takes at most 55% of the line, so a long reason still leaves room for the title.
 */
const useStyles = themedStyles((c) => ({
  spinner: { marginVertical: 24 },
  error: {
    marginBottom: 12,
    fontFamily: Font.regular,
    fontSize: 13.5,
    lineHeight: 20,
    color: c.danger,
  },
  meta: {
    marginBottom: 10,
    fontFamily: Font.regular,
    fontSize: 13,
    lineHeight: 19,
    color: c.ink3,
  },
  cards: { gap: 12 },
  sectionLine: { flexDirection: 'row', alignItems: 'baseline', justifyContent: 'space-between' },
  line: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 15,
    paddingVertical: 10,
  },
  texts: { flex: 1 },
  title: { fontFamily: Font.medium, fontSize: 14.5, lineHeight: 21, color: c.ink },
  small: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 18, color: c.ink3 },
  chip: {
    maxWidth: '55%',
    paddingHorizontal: 9,
    paddingVertical: 3,
    borderRadius: Radius.pill,
    overflow: 'hidden',
    backgroundColor: wash(c, 0.06),
    fontFamily: Font.regular,
    fontSize: 12,
    lineHeight: 17,
    color: c.ink2,
  },
}));
