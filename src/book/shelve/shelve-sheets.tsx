/*
 * Connects three sheets to the book page. Each component listens for its own sheet name, so other
 * code opens it with `sheets.open` and can pass details along in `need`. The answer closes the
 * sheet first and then goes on to an action or to a callback from the request.
 */
import { router } from 'expo-router';

import { LenderSheet } from '@/places/lender-sheet';
import { SetShelfSheet } from '@/shelf/asks/set-shelf-sheet';
import { ShelfAskFlow } from '@/shelf/asks/shelf-ask-flow';
import { useSignal } from '@/lib/signal';

import { useBookPage, useSheet } from '../page/book-page';
import { changeLender } from './away-actions';
import { shelveVolumes } from './shelve-actions';

/** From whom is the book borrowed? */
export function LenderPicker() {
  const { access, sheets, run, t } = useBookPage();
  const { visible, close } = useSheet('lender');
  return (
    <LenderSheet
      visible={visible}
      title={t.lenderChangeTitle}
      onClose={() => close()}
      onPick={(lender) => {
        close();
        run(changeLender, lender);
      }}
      onManage={
        access.isChild
          ? undefined
          : () => {
              // Asks for the lender sheet to open again on return, before leaving for the list of
              // lenders. Children don't get this way out.
              sheets.openOnReturn('lender');
              router.push({ pathname: '/locations', params: { section: 'lender' } });
            }
      }
    />
  );
}

/** Which volumes of the set does the family have? */
export function VolumesToShelve() {
  const { id, run } = useBookPage();
  const { visible, need, close } = useSheet('shelveSet');
  return (
    <SetShelfSheet
      visible={visible}
      setId={id}
      preselectRest={need?.preselectRest}
      onClose={() => close()}
      onConfirm={(volumeIds, whole) => {
        close();
        run(shelveVolumes, volumeIds, whole);
      }}
    />
  );
}

/** With which set does the book go on the shelf? */
export function ShelfAsk() {
  const { id, sheets } = useBookPage();
  const { visible, need, close } = useSheet('shelfAsk');
  const n = useSignal(sheets.opened)?.n ?? 0;
  // A null request stands for a closed sheet. `bookId` comes after the spread, so the page's own
  // id wins over one in the request.
  return (
    <ShelfAskFlow
      request={visible ? { ...need.request, n, bookId: id } : null}
      onDone={(outcome) => {
        // `need` belongs to this render, so it can still be read after closing. `then` is
        // optional: `addToShelf` passes one, `askForSet` doesn't.
        close();
        need.then?.(outcome);
      }}
    />
  );
}
