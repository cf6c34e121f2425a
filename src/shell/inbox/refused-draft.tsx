/*
 * Chooses the buttons for a scan draft whose book was refused. A code or a known book leads to
 * opening or naming that book; otherwise the user can search, name by hand or scan again. A child
 * gets only the new scan. Looking at a book keeps the inbox open through `follow`, while
 * correcting leaves it through `leaveTo`.
 */
import { type AccessRecord } from '@/api/access';
import { type ScanDraft } from '@/jobs/scan-drafts';
import { findBooksByScannedIsbn } from '@/store/scanned-books';
import { IconScan } from '@/ui/icons';
import { useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { DraftButton } from './draft-button';
import { codeToName, namingRoute, scanAgainRoute, scannedBook } from './draft-rules';

export interface DraftWays {
  /** Opens a page over the inbox, which stays open below it. */
  follow: (route: string) => void;
  /** Opens a page in place of the inbox. */
  leaveTo: (route: string) => void;
}

interface RefusedDraftProps extends DraftWays {
  draft: ScanDraft;
  access: AccessRecord;
}

/** The user has said that the found book is wrong. Offers ways to name the right one. */
export function RefusedDraft({ draft, access, follow, leaveTo }: RefusedDraftProps) {
  const { onChrome } = useColors();
  const t = useStrings().capsule;
  const code = codeToName(draft);
  const book = scannedBook(draft);
  const nameIt = (bookId: string) => leaveTo(`/book/${bookId}?nameIt=1`);

  // Tries the draft's own book first, then a stored book with exactly this ISBN. A failed lookup
  // counts as no match, so the tap still leads on to the naming page.
  const openBook = async () => {
    if (book) return follow(`/book/${book}`);
    if (!code) return;
    const known = await findBooksByScannedIsbn(code).catch(() => []);
    const own = known.find(({ isbn }) => isbn === code);
    if (own) follow(`/book/${own.id}`);
    else leaveTo(namingRoute(draft, code));
  };

  // At least one of the two is present in here, so the strong button has a target: the code comes
  // first, and `nameIt` is reached only with a book.
  if (!access.isChild && (code || book)) {
    return (
      <>
        <DraftButton label={t.draftOpenBook} onPress={() => void openBook()} />
        <DraftButton
          strong
          label={code ? t.draftNameIt : t.draftRetryManual}
          onPress={() => (code ? leaveTo(namingRoute(draft, code)) : book && nameIt(book))}
        />
      </>
    );
  }
  // A draft of the kind "name" goes to the naming form of its own book; the others go to the
  // search.
  const isName = draft.kind === 'name';
  return (
    <>
      {!access.isChild && (
        <DraftButton
          label={isName ? t.draftRetryManual : t.draftRetrySearch}
          onPress={() => (isName ? nameIt(draft.bookId) : leaveTo('/book-search'))}
        />
      )}
      <DraftButton
        strong
        icon={<IconScan size={16} color={onChrome} />}
        label={t.draftRetryScan}
        onPress={() => leaveTo(scanAgainRoute(draft, access))}
      />
    </>
  );
}
