import { overlayBusy } from '@/ui/overlay';

import { type SheetName, type Sheets, type VisitState } from './state';
import { type Visit } from './visit';

/** The longest wait for a closing sheet, in case the page never reports that it is gone. */
const LONGEST_CLOSING_MS = 1500;

export function openSheet<Name extends SheetName>(
  visit: Visit,
  name: Name,
  content: Sheets[Name],
): void {
  visit.put({ sheets: { ...visit.get().sheets, [name]: content } });
}

/** Closes a sheet. Wait for the promise before the next sheet or page opens. */
export function closeSheet(visit: Visit, name: SheetName): Promise<void> {
  const { sheets } = visit.get();
  if (!sheets[name]) return Promise.resolve();
  visit.put({ sheets: { ...sheets, [name]: null } });
  return new Promise((resolve) => {
    const timer = setTimeout(resolve, LONGEST_CLOSING_MS);
    visit.closings.set(name, () => {
      clearTimeout(timer);
      resolve();
    });
  });
}

/** The page says that the sheet has slid away. */
export function sheetGone(visit: Visit, name: SheetName): void {
  visit.closings.get(name)?.();
  visit.closings.delete(name);
}

/** True while the page is busy, or shows a sheet that no other question may interrupt. */
const inTheWay = ({ sheets, busy }: VisitState) =>
  Boolean(busy || sheets.checkin || sheets.unknown || sheets.lookupCands || sheets.found);

/** True when the user is busy with something else, so that a result has to wait on its card. */
export const isOccupied = (visit: Visit): boolean => inTheWay(visit.get()) || overlayBusy();

/** Whether codes are ignored just now. */
export function isBlocked(visit: Visit): boolean {
  const { sheets, spotLayer } = visit.get();
  return (
    !visit.focused ||
    visit.leaving ||
    visit.code.locked ||
    visit.isAsking ||
    spotLayer !== null ||
    Object.values(sheets).some(Boolean) ||
    isOccupied(visit)
  );
}
