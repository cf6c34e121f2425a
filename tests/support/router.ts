/** What the app has opened, replaced or left since the list was emptied. */
export const opened: unknown[] = [];

const note = (to: unknown) => void opened.push(to);

/** Takes the place of the app's navigation in tests that draw no pages. */
export const router = {
  push: note,
  replace: note,
  back: () => note('back'),
  canGoBack: () => true,
};
