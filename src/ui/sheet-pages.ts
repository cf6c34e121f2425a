import { type ImperativeRouter } from 'expo-router';

import { readStack } from './stack';

/** Pages that draw a bottom sheet of their own over the page below. */
export const SHEET_PAGES = [
  'family',
  'account',
  'data-sync',
  'language',
  'sessions',
  'locations',
  'deactivate',
  'member/[id]',
  'import/index',
  'import/[id]',
  'export',
];

export const isSheetPage = ({ name }: { name: string }): boolean => SHEET_PAGES.includes(name);

/**
 * Closes the sheets' pages that were left open, and the camera over the bookcases with them, before
 * a notification or link opens another page. On an iPhone, that one would otherwise cover the
 * capsule with its action, and no poster or question of the app could appear over it.
 */
export function leaveSheetPages(router: Pick<ImperativeRouter, 'dismiss'>): void {
  const routes = readStack()?.routes ?? [];
  const lowest = routes.findIndex(isSheetPage);
  if (lowest > 0) router.dismiss(routes.length - lowest);
}
