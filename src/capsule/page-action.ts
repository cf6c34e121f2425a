import { changeCapsule } from './state';
import { type PageAction } from './types';

let pageAction: PageAction | null = null;
let standIn: PageAction | null = null;

const tell = () => changeCapsule({ action: standIn ?? pageAction });

export function setPageAction(action: PageAction): void {
  pageAction = action;
  tell();
}

/** A screen that lost the focus cannot clear the action of the one that took over. */
export function clearPageAction(key: string): void {
  if (pageAction?.key !== key) return;
  pageAction = null;
  tell();
}

/** Takes the place of the page action for a while; null gives it back. */
export function setCapsuleStandIn(action: PageAction | null): void {
  if (action === standIn) return;
  standIn = action;
  tell();
}
