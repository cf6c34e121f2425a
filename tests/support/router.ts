/** What the app has opened, replaced or left since the list was emptied. */
export const opened: unknown[] = [];

const note = (to: unknown) => void opened.push(to);

/** Stands for the navigation where no page is drawn. */
export const router = {
  push: note,
  replace: note,
  back: () => note('back'),
  canGoBack: () => true,
};
