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
 * Closes the sheets' pages in front, before a notification or link opens another page. On an
 * iPhone, that one would otherwise cover the capsule with its action, and no poster or question of
 * the app could appear over it.
 */
export function leaveSheetPages(router: Pick<ImperativeRouter, 'dismiss'>): void {
  const routes = readStack()?.routes ?? [];
  const sheets = routes.length - 1 - routes.findLastIndex((route) => !isSheetPage(route));
  if (sheets > 0 && sheets < routes.length) router.dismiss(sheets);
}
