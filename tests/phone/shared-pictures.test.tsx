/*
 * Renders each kind of picture that can be shared, turns off the switch for the name, and expects
 * "Mia" to be gone. The table maps a description to a function that builds the sheet, using the
 * same loaders for most of the figures as the store's data requires. A single test fills the
 * store, calls that function and works the switch.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { type ReactElement } from 'react';

import { BookShareSheet } from '@/book/share/book-share-sheet';
import { AnalyticsShareSheet } from '@/insights/analytics/share-sheet';
import { loadCompareInput } from '@/insights/figures/compare';
import { loadAnalyticsInput } from '@/insights/figures/report';
import { loadWeekShare } from '@/insights/figures/week-share';
import { MonthShareSheet } from '@/insights/month/month-share-sheet';
import { monthOf } from '@/insights/month/months';
import { computeMonthReport } from '@/insights/month/report';
import { loadMonthReportInput } from '@/insights/month/report-input';
import { WeekShareSheet } from '@/insights/week/week-share-sheet';
import { localDate } from '@/lib/day';
import { type Celebration } from '@/milestones/celebration';
import { loadMilestones } from '@/milestones/milestones';
import { SharePoster } from '@/milestones/posters/share-poster';
import { BadgeShareSheet } from '@/milestones/share/badge-share-sheet';
import { getBook } from '@/store/books';
import { listChildren } from '@/store/children';
import { resetLocalData } from '@/store/db';
import { kvSet } from '@/store/kv';
import { addReadingLog } from '@/store/reading-logs';
import { strings } from '@/strings';

import { OnPhone } from '../support/on-phone';
import { insert, insertBooks } from '../support/rows';

const { weekShare: t } = strings('en');
/**
 * The language is fixed to English here, so the switch can be found by its English label.
 */
const open = { visible: true, uiLang: 'en', onClose: () => {} };
const mia = async () => (await listChildren()).find(({ id }) => id === 'mia')!;
/**
 * The sheet takes either one child's figures or a comparison. Both begin as null, and each entry
 * fills in one.
 */
const insights = { ...open, single: null, compare: null };

/**
 * These are functions because they read the store, which is filled only when a test runs. Elements
 * built here at once would find no children or logs.
 */
const PICTURES: Record<string, () => Promise<ReactElement>> = {
  'a week': async () => (
    <WeekShareSheet {...open} week={await loadWeekShare('mia')} child={await mia()} />
  ),
  'a month': async () => {
    // The month is taken from today's date, so the report doesn't depend on a fixed month.
    const report = computeMonthReport(await loadMonthReportInput('mia'), monthOf(localDate()));
    return <MonthShareSheet {...open} report={report} />;
  },
  'a child’s figures': async () => {
    const input = await loadAnalyticsInput('mia');
    return <AnalyticsShareSheet {...insights} single={{ input, range: 'all' }} />;
  },
  'two children’s figures': async () => {
    const compare = { input: await loadCompareInput('mia'), picks: ['mia', 'ben'] };
    return <AnalyticsShareSheet {...insights} compare={{ ...compare, range: 'all' }} />;
  },
  'a badge': async () => {
    // Takes the first badge earned, so the logs written by the test must be enough for at least
    // one.
    const [badge] = (await loadMilestones('mia')).earned;
    return <BadgeShareSheet {...open} badge={badge!} child={await mia()} />;
  },
  'a plan': async () => {
    // This name comes from the payload and not from the store. The cast is needed because only a
    // few fields of a celebration are given.
    const payload = { kind: 'week', childName: 'Mia', days: [], weekBookIds: [] };
    return <SharePoster {...open} payload={payload as unknown as Celebration} childAge={null} />;
  },
  'a book': async () => {
    const book = (await getBook('moon'))!;
    const more = { parent: null, volumeCount: 0, insight: null, kids: [await mia()] };
    // The sheet gets its log directly, with just the child's id, which matches the one child in
    // kids.
    return <BookShareSheet {...open} {...more} book={book} logs={[{ child_id: 'mia' }]} />;
  },
};

test.each(Object.keys(PICTURES))(
  'the picture of %s hides a name that is switched off',
  async (of) => {
    // The reset comes first, so that neither rows nor preferences of the picture before remain.
    // The children and the book must exist before the logs that refer to them.
    await resetLocalData();
    await kvSet('share_card_prefs', '{}');
    await insert('children', { id: 'mia', name: 'Mia' }, { id: 'ben', name: 'Ben' });
    await insertBooks({ id: 'moon', shelved: true });
    for (let n = 0; n < 4; n++) await addReadingLog('moon', 'mia', 10);
    render(await PICTURES[of]!(), { wrapper: OnPhone });
    // The name has to be visible first, or its absence after the switch would prove nothing.
    await screen.findAllByText(/Mia/);
    fireEvent(screen.getByLabelText(t.showName), 'valueChange', false);
    // Only the number is checked, since a failed test would otherwise print the whole poster.
    expect(screen.queryAllByText(/Mia/).length).toBe(0);
  },
);
