import { useEffect, useState } from 'react';

import { type SplitState, subscribeAiSplit } from '@/editing/volumes/ai-split';
import { subscribeCoverUploads } from '@/editing/cover/upload-cover';
import { type PageIdentifyState, subscribeIdentify } from '@/jobs/identify-photos';
import { subscribeBatchShelve } from '@/jobs/batch-shelving';
import { subscribeBoxRegroups } from '@/jobs/box-regroups';
import { subscribeJobs } from '@/jobs/enrich-queue';
import { subscribePageEvidenceDraft } from '@/jobs/kept-pages';
import { subscribeCatalogPending, subscribePageEvidence } from '@/jobs/page-evidence';
import { type ScanDraft, subscribeScanDrafts } from '@/jobs/scan-drafts';
import { type CatalogProposal, subscribeCatalogProposal } from '@/jobs/volume-proposals';
import { useHandler } from '@/lib/use-handler';

import { followSupplements } from '../insight/supplement-watch';

/** What goes on in the background about a book. */
export interface BookWork {
  enriching: boolean;
  supplementing: boolean;
  /** A new cover is being sent. */
  coverUploading: boolean;
  /** Photographed pages are being read. */
  readingPages: boolean;
  /** Photos that could not be sent and are kept on the phone. */
  pageDraftCount: number;
  /** A photographed list of volumes is being read. */
  catalogReading: boolean;
  catalogProposal: CatalogProposal | null;
  /** The search for a set's volumes. */
  aiSplit: SplitState;
  identifyJob: PageIdentifyState | null;
  /** The name that the pages gave the book, until the user has confirmed it. */
  pagesDraft: ScanDraft | null;
  /** A photographed box told that the book is a set. */
  boxRegroup: boolean;
  /** Books that are on their way to the shelf. */
  batchPending: ReadonlySet<string>;
}

const NONE: ReadonlySet<string> = new Set();

/** The newest value that a module tells about the book. */
function useTold<T>(
  bookId: string,
  first: T,
  subscribe: (listener: (value: T) => void) => () => void,
): T {
  const [told, setTold] = useState({ bookId, value: first });
  const follow = useHandler(subscribe);
  useEffect(
    () =>
      follow((value) =>
        setTold((was) =>
          was.bookId === bookId && Object.is(was.value, value) ? was : { bookId, value },
        ),
      ),
    [bookId, follow],
  );
  return told.bookId === bookId ? told.value : first;
}

export function useBookWork(id: string): BookWork {
  return {
    enriching: useTold(id, false, (tell) =>
      subscribeJobs(({ pending }) => tell(pending.some(({ bookId }) => bookId === id))),
    ),
    supplementing: useTold(id, false, (tell) => followSupplements((all) => tell(all.has(id)))),
    coverUploading: useTold(id, false, (tell) =>
      subscribeCoverUploads((bookIds) => tell(bookIds.includes(id))),
    ),
    readingPages: useTold(id, false, (tell) =>
      subscribePageEvidence((bookIds) => tell(bookIds.includes(id))),
    ),
    pageDraftCount: useTold(id, 0, (tell) => subscribePageEvidenceDraft(id, tell)),
    catalogReading: useTold(id, false, (tell) =>
      subscribeCatalogPending((bookIds) => tell(bookIds.includes(id))),
    ),
    catalogProposal: useTold<CatalogProposal | null>(id, null, (tell) =>
      subscribeCatalogProposal(id, tell),
    ),
    aiSplit: {
      busy: useTold(id, false, (tell) => subscribeAiSplit(id, ({ busy }) => tell(busy))),
      proposal: useTold<SplitState['proposal']>(id, null, (tell) =>
        subscribeAiSplit(id, ({ proposal }) => tell(proposal)),
      ),
    },
    identifyJob: useTold<PageIdentifyState | null>(id, null, (tell) => subscribeIdentify(id, tell)),
    pagesDraft: useTold<ScanDraft | null>(id, null, (tell) =>
      subscribeScanDrafts((drafts) =>
        tell(
          drafts.find(
            (draft) =>
              draft.bookId === id &&
              'source' in draft &&
              draft.source === 'pages' &&
              !draft.rejected,
          ) ?? null,
        ),
      ),
    ),
    boxRegroup: useTold(id, false, (tell) =>
      subscribeBoxRegroups((books) => tell(books.some(({ bookId }) => bookId === id))),
    ),
    batchPending: useTold(id, NONE, (tell) => subscribeBatchShelve(({ pending }) => tell(pending))),
  };
}
