/*
 * Draws the whole app from its route files and visits its pages as a member of the sample family.
 * One service, one drawn app and one session serve all tests, so their order matters: first the
 * pages for those signed out, then signing in, then the rest, which starts from the tabs. The
 * table `PAGES` gives a text to expect and the end of an address. `shows` waits for a text on the
 * page in front, and then also fails on logged errors and on whatever `strangeToPhones` reports.
 */
import {
  act,
  cleanup,
  fireEvent,
  render,
  screen,
  waitFor,
  within,
} from '@testing-library/react-native/pure';
import { ExpoRoot, type Href, router } from 'expo-router';
import requireContext from 'expo-router/build/testing-library/require-context-ponyfill';
import { BackHandler, DeviceEventEmitter } from 'react-native';
import { type ReactTestInstance } from 'react-test-renderer';

import { myContributions } from '@/api/contributions';
import { commitImport, parseImport } from '@/api/imports';
import { createStatement } from '@/api/statements';
import { getToken } from '@/api/token';
import { requestInbox } from '@/capsule';
import { SITE_URL } from '@/constants/site';
import { keepSnapshot } from '@/insights/statement/snapshots';
import { monthOf, shiftMonth } from '@/insights/month/months';
import { localDate } from '@/lib/day';
import { redirectSystemPath } from '@/shell/native-intent';
import { acceptConsent, setAgeAnswer } from '@/store/consent';
import { createFamilySet } from '@/store/family-sets';
import { strings } from '@/strings';
import { syncFresh } from '@/sync';
import { backToTabs } from '@/ui/navigation';
import { readStack } from '@/ui/stack';

import { idOf } from '../../service/catalogue/books';
import { ARTICLES } from '../../service/content/articles';
import { addNews } from '../../service/core/news';
import { childId, personId, SAMPLE_PHONE } from '../../service/sample/cast';
import { rowsOf } from '../support/rows';
import { serviceForTest, type TestService } from '../support/service';
import { signIn } from '../support/sign-in';
import { strangeToPhones } from './strange-to-phones';

// A plain string as a component is drawn as an element of that name, without a real camera. The
// permission is granted from the start, so the pages for scanning needn't ask.
jest.mock('expo-camera', () => ({
  CameraView: 'CameraView',
  useCameraPermissions: () => [{ granted: true }, jest.fn(), jest.fn()],
}));

/**
 * Filled in `beforeAll`. The helpers below therefore read it when they are called, not when the
 * module loads.
 */
let service: TestService;
const t = strings('zh');
const BOOK = '阿墩睡不着';
const LIST = '果果的睡前书';
const LENDER = '区图书馆少儿馆';
const BOOKCASE = '客厅大书柜';
const FAMILY = '豆包果果的家';
const HOME = t.home.batchCheckin;
const THUNDER = '打雷的时候我们说悄悄话';
/**
 * The month before the current one, so that its days are all in the past. The statement below ends
 * on the 28th, a day that no month lacks.
 */
const MONTH = shiftMonth(monthOf(localDate()), -1);

/**
 * Takes the first row that matches. If there is none, it throws, and the test fails before it
 * opens a wrong address.
 */
const idIn = async (table: string, where: string) =>
  (await rowsOf<{ id: string }>(table, where))[0]!.id;
const bookId = () => idOf('adun-awake');
const listId = () => idIn('book_lists', `title = '${LIST}'`);

async function contributionId(): Promise<string> {
  const { items } = await myContributions();
  return items.find(({ kind }) => kind === 'content_note')!.id;
}

/**
 * The title in this small table is the text that the page of the import has to show.
 */
async function importId(): Promise<string> {
  const table = Buffer.from('书名,ISBN\n阁楼里的信,12');
  const { id } = await parseImport('list.csv', table.toString('base64'));
  await commitImport(id);
  return id;
}

/** The child has put a book on the shelf, and the parents' phone hears of it. */
async function batchId(): Promise<string> {
  const { id: family } = service.service.db.get<{ id: string }>('SELECT id FROM families')!;
  const batch = { id: 'batch', child_id: childId('doubao'), book_ids: [bookId()] };
  const created_at = `${localDate()} 08:00:00`;
  addNews(service.service, { family }, 'child_shelf_batches', { ...batch, created_at });
  // The row is so far known to the service alone. The phone has to fetch it before the page can
  // find the batch by its id.
  await syncFresh();
  return batch.id;
}

async function statementToken(): Promise<string> {
  const snapshot = await createStatement({
    child_id: childId('doubao'),
    date_from: `${MONTH}-01`,
    date_to: `${MONTH}-28`,
    layout: 'a4',
    class_name: '二（3）班',
    options: { minutes: true, signer: true, signature: true },
  });
  // The address carries nothing but the token, so the snapshot itself is put on the phone before
  // the page opens.
  keepSnapshot(snapshot);
  return `?token=${snapshot.token}`;
}

/** A text that must be seen on each page, and the end of the page's address. */
const PAGES: Record<string, [text: string, end?: () => string | Promise<string>]> = {
  '(tabs)/index': [HOME],
  '(tabs)/logs': [t.logsPage.title],
  '(tabs)/plan': ['豆包想一个人读的'],
  '(tabs)/settings': [FAMILY],
  'about-quarlo': ['书都在，只是想不起来'],
  account: [SAMPLE_PHONE],
  analytics: [t.analytics.title],
  'article/[id]': ['他又要读同一本', () => Object.keys(ARTICLES)[0]!],
  'book-search': [t.webSearch.intro],
  'book/[id]': [BOOK, bookId],
  // These two lead on to other pages by themselves.
  'child-ready': [HOME],
  'child-setup': [FAMILY],
  'contribution/[id]': [THUNDER, contributionId],
  contributions: [THUNDER],
  'coread/[id]': [t.coread.notesTab, bookId],
  'data-sync': [t.syncPage.statusSection],
  deactivate: [FAMILY],
  'discover-lists': [t.bookLists.discover],
  export: [t.exportPage.heroTitle],
  'family-set/[id]': ['雨天读的', () => createFamilySet('雨天读的', [bookId()])],
  family: [FAMILY],
  'faq/[id]': [t.faqPage.related, () => 'first-books'],
  'faq/index': [t.faqPage.allQuestions],
  'import/[id]': ['阁楼里的信', importId],
  'import/index': [t.importPage.heroTitle],
  'join-family': [FAMILY],
  language: [t.languagePage.uiSection],
  'lender/[id]': [LENDER, () => idIn('book_locations', `name = '${LENDER}'`)],
  'list-tidy/[id]': [BOOK, listId],
  'list/[id]': [LIST, listId],
  locations: [LENDER],
  'member/[id]': ['周牧', () => personId('dad')],
  milestones: [t.milestones.title],
  'month-report/[month]': [t.monthReport.past, () => MONTH],
  'open-book': [BOOK, () => '?isbn=9799910100610'],
  reports: ['这个主意很好'],
  scan: [t.scan.titleBarcode],
  'scan-away': [t.awayBatch.reasonTitle],
  'scan-box': [t.setIsbn.scanTitle],
  sessions: [t.sessionsPage.thisDevice],
  'shelf-batch/[id]': [BOOK, batchId],
  statement: [t.statement.period],
  'statement-preview': ['二（3）班', statementToken],
  'vocab/[id]': ['drizzle', () => idIn('family_vocab', "word = 'drizzle'")],
  welcome: [t.welcome.meTitle],
  wishlist: ['生日礼物'],
};
/**
 * Left out of the table's tests, which run signed in. The first test below meets these two.
 */
const SIGNED_OUT = ['login', 'kid-entry'];

const routes = requireContext(`${__dirname}/../../src/routes`);
/**
 * Turns a file into its route: `./book/[id].tsx` becomes `book/[id]`, the form that the keys of
 * `PAGES` have.
 */
const pages = routes
  .keys()
  .map((file) => file.replace(/^\.\/|\.tsx?$/g, ''))
  // Pages for developers are in no release.
  .filter((page) => !/_layout|\+|^dev\//.test(page) && !SIGNED_OUT.includes(page));

/**
 * Records the errors instead of printing them. Clearing after each test keeps the errors of one
 * page from failing the next; the replacement itself stays.
 */
const errors = jest.spyOn(console, 'error').mockImplementation(() => undefined);
afterEach(() => errors.mockClear());

/** The page in front. Those below it stay drawn. */
const front = () => within(screen.UNSAFE_root.findAllByType('RNSScreen' as never).at(-1)!);

/** All texts on a page, for the message of a failed test. */
const textsOf = (page: ReturnType<typeof front>) =>
  page
    .queryAllByText(/./)
    .flatMap(({ children }) => children.filter((child) => typeof child === 'string'))
    .join(' | ');

async function shows(text: string): Promise<void> {
  // Part of a text is enough, as many titles stand within longer ones. The query returns an empty
  // list instead of throwing, so `waitFor` can try again.
  const isThere = () => expect(front().queryAllByText(text, { exact: false })).not.toEqual([]);
  const onTimeout = () => new Error(`No “${text}” in: ${textsOf(front())}`);
  await waitFor(isThere, { onTimeout });
  // Both kinds of trouble go into one list, so a failure shows them together. Errors count from
  // the start of the test, not just from this call.
  expect([...errors.mock.calls, ...strangeToPhones(screen.UNSAFE_root)]).toEqual([]);
}

beforeAll(async () => {
  // The app needs these functions. They are added after React is loaded, since React would
  // otherwise measure each component.
  Object.assign(performance, { mark() {}, measure() {} });
  // Tells React that the pages draw by themselves, also outside of `act`.
  Object.assign(globalThis, { IS_REACT_ACT_ENVIRONMENT: false });
  service = await serviceForTest({ sample: true });
  // Consent and age are stored before the app is drawn, since they decide what it shows first:
  // here the login for adults.
  await acceptConsent();
  await setAgeAnswer('adult');
  // Loads all pages. In the first run, Jest has to translate the whole app for that, which would be
  // too slow for a single test.
  routes.keys().forEach(routes);
  render(<ExpoRoot context={routes as never} location="/" />);
}, 600_000);
// The `pure` entry of the library doesn't clean up after each test by itself. That is why the app
// stays drawn from one test to the next, until here.
afterAll(cleanup);

test('who has not signed in meets the page for grown-ups, or the one for children', async () => {
  await shows(t.loginPage.subtitleSms);
  // The answer stays `minor` after this test, so the next one starts from the page for children.
  await setAgeAnswer('minor');
  await shows(t.kidEntry.title);
});

test('signing in leads home, or to the page of the link that the app was opened with', async () => {
  const page = redirectSystemPath({ path: `${SITE_URL}/b?b=9799910100610` });
  // Nobody is signed in yet, so the link has to wait: the page for children shows instead, and the
  // book opens after the first sync.
  router.push(page as Href);
  await shows(t.kidEntry.title);
  await signIn(service, SAMPLE_PHONE);
  await syncFresh();
  await waitFor(() => expect(readStack()?.focused.name).toBe('book/[id]'));
  await shows(BOOK);
  // Going back reaches home, which shows that the book was laid over the tabs and didn't replace
  // them.
  router.back();
  await shows(HOME);
});

test.each(pages)('%s', async (page) => {
  // Signs in if no earlier test has done so, as when a single page's test is run by itself.
  if (!(await getToken())) await signIn(service, SAMPLE_PHONE).then(() => syncFresh());
  // A new route without an entry in the table fails here. The name stands in an array because a
  // plain string would be read as a path, with its brackets and dots taken apart.
  expect(PAGES).toHaveProperty([page]);
  const [text, end = () => ''] = PAGES[page]!;
  // `(tabs)/index` becomes `/`, and `faq/index` becomes `/faq`. The end then replaces the part
  // from the first bracket on, as in `/book/` and an id, or is appended if there is no bracket, as
  // in `/open-book?isbn=…`.
  const address = `/${page}`.replace(/\(tabs\)\/|\/?index$/g, '').replace(/\[.*|$/, await end());
  router.push(address as Href);
  await shows(text);
  // Keeps pages from piling up, and gives the next test the tabs to start from.
  backToTabs(router);
});

test('the contributions tell at once what a parent is called since', async () => {
  router.push('/contributions');
  await shows('爸爸');
  // Changes the name on the service only. The page stays open and isn't visited again, so the new
  // name can reach it through the sync alone.
  service.service.db.run(`UPDATE members SET relation = '老爹' WHERE relation = '爸爸'`);
  await syncFresh();
  await shows('老爹');
  backToTabs(router);
});

/** Whether Android's screen reader leaves this text out. */
function isSilent(text: string): boolean {
  let view: ReactTestInstance | null = front().getAllByText(text, {
    includeHiddenElements: true,
  })[0]!;
  // One ancestor with this value silences all that is inside it. The search climbs until it meets
  // one, or runs past the root and ends with null, which means that the text is read out.
  while (view && view.props.importantForAccessibility !== 'no-hide-descendants') view = view.parent;
  return !!view;
}

test('Android’s back button takes the shelf down before it ends the app', async () => {
  // Replaced so that the end of the app can be counted without taking place.
  const ends = jest.spyOn(BackHandler, 'exitApp').mockReturnValue();
  // React Native hands the hardware button to its listeners as this event.
  const press = () => act(() => DeviceEventEmitter.emit('hardwareBackPress'));
  await shows(HOME);
  fireEvent.press(front().getByLabelText(t.home.shelfTitle));
  await waitFor(() => expect(isSilent(HOME)).toBe(true));
  press();
  // The first press must bring home back to the screen reader without ending the app; the second,
  // with nothing left to take down, ends it.
  expect([isSilent(HOME), ends.mock.calls.length]).toEqual([false, 0]);
  press();
  expect(ends).toHaveBeenCalledTimes(1);
});

test('Android’s screen reader leaves what a sheet of the same page covers', async () => {
  const { inboxTitle } = t.capsule;
  await shows(HOME);
  requestInbox();
  await shows(inboxTitle);
  // The sheet belongs to the same page as the text it covers, so both are found in front, and the
  // screen reader's setting alone tells them apart.
  expect([HOME, inboxTitle].map(isSilent)).toEqual([true, false]);

  router.push('/locations');
  await shows(BOOKCASE);
  // On a page pushed on top, the text must be read out, although home below was silenced by its
  // sheet a moment ago.
  expect(isSilent(BOOKCASE)).toBe(false);
  fireEvent.press(front().getByText(BOOKCASE));
  await shows(t.locationsPage.editSpots);
  expect([t.locationsPage.title, t.locationsPage.editSpots].map(isSilent)).toEqual([true, false]);
});
