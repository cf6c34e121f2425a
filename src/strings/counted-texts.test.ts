/*
 * Checks number-dependent texts and the handling of names written from right to left, reading the
 * tables through `strings()` instead of importing them one by one. Whatever `strings()` adds to
 * the output of a builder is therefore part of what is tested.
 */
import { strings } from '.';

const zh = strings('zh');
const en = strings('en');

// Only one language is checked per row. Of 6 titles 4 are already listed, so leaveMore(6) must
// report 2. Months in `Date` count from zero: new Date(2026, 10, 1) is 1 November, a Sunday.
test.each([
  ['of six titles, four are listed before it', en.awayBatch.leaveMore(6), ' and 2 more'],
  ['one borrowed book', en.awayBatch.borrowedHome(1), '1 borrowed book at home'],
  ['nothing borrowed', zh.awayBatch.borrowedHome(0), '借来的书都还完了'],
  ['one set, unchanged', en.shelfView.pickCount(1, 0), '1 set on the shelf'],
  ['a bookcase without books', en.shelfSpots.rowMeta(1, 0, 0), 'No books yet'],
  ['a bookcase of each', en.shelfSpots.rowMeta(2, 1, 1), '2 photos · 1 spot · 1 book'],
  ['one page missing', en.pageEvidence.needMore(1), '1 more page to go'],
  ['no volume in work', zh.volumeSheet.doneDetail('《河马》', 0), '《河马》'],
  ['family of one', en.settingsPage.familyCaption(1, 0), '1 family member recording together'],
  ['one family helped', en.settingsPage.contribReachLabel(1), 'family uses them'],
  ['a family’s first reading', en.milestones.longestLine(1, 1), 'Longest streak 1 day · 1 read'],
  ['one export left', en.exportPage.remaining(1, 30), '1 export left in the next 30 days'],
  [
    'a set with nothing to add',
    en.importPage.expandedLine({ shelved: 0, have: 0, lookup: 0, check: 0, failed: 0 }),
    'Nothing to add',
  ],
  ['parts of a set', zh.importPage.seriesExceptions(2, 0, 1), '2 本已在你家 · 1 本放上后去查'],
  ['late at night', en.home.greeting(4), 'Late night'],
  ['a Sunday', zh.home.dateLine(new Date(2026, 10, 1)), '11月1日 · 周日'],
])('%s', (_, text, expected) => expect(text).toBe(expected));

// U+200E is an invisible left-to-right mark. It is expected when the text would otherwise open
// with right-to-left letters, even behind a quotation mark, and is absent for 'Mia أحمد', where
// Latin letters already set the direction.
test.each([
  [en.capsule.famApplied('أحمد'), '\u200eأحمد asked to join'],
  [en.common.bookTitle('דג'), '\u200e“דג”'],
  [en.capsule.famApplied('Mia أحمد'), 'Mia أحمد asked to join'],
  [zh.capsule.famApplied('أحمد'), '\u200eأحمد申请加入家庭'],
])('%s: a name that is read from the right doesn’t turn its sentence round', (text, expected) => {
  expect(text).toBe(expected);
});
