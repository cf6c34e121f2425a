import { overlayBusy } from '@/ui/overlay';

import { type SheetName, type Sheets, type VisitState } from './state';
import { type Visit } from './visit';

/** A sheet that never says that it is gone holds nobody up for longer. */
const LONGEST_CLOSING_MS = 1500;

export function openSheet<Name extends SheetName>(
  visit: Visit,
  name: Name,
  content: Sheets[Name],
): void {
  visit.put({ sheets: { ...visit.get().sheets, [name]: content } });
}

/** Lets a sheet go. Wait for it before the next sheet or page opens. */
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

/** Sheets that leave no room for a question of another kind. */
const inTheWay = ({ sheets, busy }: VisitState) =>
  Boolean(busy || sheets.checkin || sheets.unknown || sheets.lookupCands || sheets.found);

/** A result has to wait on its chip: the user is busy with something else. */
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
