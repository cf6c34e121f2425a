/*
 * Renders the poster from a computed report and checks that its figures cover the chosen range and
 * not the whole log.
 */
import { render, screen } from '@testing-library/react-native';

import { type AnalyticsLog } from '@/store/analytics-logs';

import { type AnalyticsInput, computeReport } from '../figures/report';
import { Poster } from './poster';

test('the poster tells of the days that it names, and of no others', () => {
  // The March reading lies before the range, and the two on 20 May are one day but two reads. That
  // leaves 2 days, 3 reads and 3 × 10 = 30 minutes; counting March would give 3, 4 and 40.
  const logs = ['2024-03-01', '2024-05-20', '2024-05-20', '2024-05-31'].map((day, at) => {
    const log = { id: `${at}`, book_id: 'moon', title: 'Moon', read_at: `${day} 19:00:00` };
    return { ...log, duration_min: 10, reaction: null, language: null } as AnalyticsLog;
  });
  const facts = { child: null, logs, shelf: [], shelfScores: new Map(), plans: [], members: [] };
  const input: AnalyticsInput = { ...facts, readBefore: new Set(), knownBefore: new Set() };
  // The last day is fixed, so the range does not move with the current date.
  const report = computeReport(input, 'd30', 'en', '2024-05-31');
  render(
    <Poster
      uiLang="en"
      prefs={{ name: true, covers: true, age: false }}
      single={{ input, range: 'd30' }}
      report={report}
      showReaders={false}
      compare={null}
      width={340}
    />,
  );
  for (const figure of ['2 days', '3 reads', '30 min']) {
    expect(screen.getByText(figure)).toBeTruthy();
  }
});
