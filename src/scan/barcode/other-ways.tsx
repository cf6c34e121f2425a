/*
 * Turns a failed scan into a sheet that shows the error and offers other ways to name the book.
 * The cover is offered only where covers can tell, and typing the title only to users who are not
 * children.
 */
import { errorText, isQuotaRefusal } from '@/api/errors';
import { ScopeLeft } from '@/lib/scope';
import { noteUnsaved } from '@/store/unsaved';
import { currentStrings } from '@/strings';
import { IconCamera } from '@/ui/icons';

import { tellFailure } from '../camera/tell';
import { setCapture } from '../visit/capture';
import { openSheet } from '../visit/sheets';
import { type Visit } from '../visit/visit';
import { coversTell, typeTitleInHand } from './unknown-scan';

/** After a failed scan, offers to find the book by its cover or its title. */
export function offerOtherWays(visit: Visit, isbn: string, error: unknown): void {
  // Another way to name the book wouldn't help against these two, so they are only told.
  if (error instanceof ScopeLeft || isQuotaRefusal(error)) {
    tellFailure(visit, error);
    return;
  }
  noteUnsaved();
  const { scan: t } = currentStrings();
  const byCover = {
    label: t.errorShootCover,
    icon: <IconCamera />,
    onPress: () => setCapture(visit, 'cover'),
  };
  // The ISBN goes along, so that the typed title belongs to the scanned code.
  const byHand = { label: t.errorManual, onPress: () => typeTitleInHand(visit, isbn) };
  openSheet(visit, 'options', {
    title: t.errorTitle,
    intro: errorText(error),
    options: [
      ...(coversTell(visit) ? [byCover] : []),
      ...(visit.get().access.isChild ? [] : [byHand]),
    ],
  });
}
