import { useEffect, useState } from 'react';

import { subscribeBatchShelve } from '@/jobs/batch-shelving';
import { subscribeBoxRegroups } from '@/jobs/box-regroups';
import { subscribeJobs } from '@/jobs/enrich-queue';
import { type PageIdentifyState, subscribeIdentify } from '@/jobs/identify-photos';
import { subscribePageEvidenceDraft } from '@/jobs/kept-pages';
import { subscribeCatalogPending, subscribePageEvidence } from '@/jobs/page-evidence';
import { type ScanDraft, subscribeScanDrafts } from '@/jobs/scan-drafts';
import { type CatalogProposal, subscribeCatalogProposal } from '@/jobs/volume-proposals';

import { subscribeCoverUploads } from '../cover/upload-cover';
import { type SplitState, subscribeAiSplit } from './ai-split';
import { followSupplements } from './supplement-watch';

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

/** While nothing goes on, the page gets these same values, and isn't drawn anew for them. */
const IDLE: BookWork = {
  enriching: false,
  supplementing: false,
  coverUploading: false,
  readingPages: false,
  pageDraftCount: 0,
  catalogReading: false,
  catalogProposal: null,
  aiSplit: { busy: false, proposal: null },
  identifyJob: null,
  pagesDraft: null,
  boxRegroup: false,
  batchPending: new Set(),
};

const isPagesDraft = (draft: ScanDraft) =>
  'source' in draft && draft.source === 'pages' && !draft.rejected;

export function useBookWork(id: string): BookWork {
  const [told, setTold] = useState({ id, work: IDLE });
  useEffect(() => {
    const tell = <N extends keyof BookWork>(name: N, value: BookWork[N]) =>
      setTold((was) => {
        const work = was.id === id ? was.work : IDLE;
        return Object.is(work[name], value) ? was : { id, work: { ...work, [name]: value } };
      });
    const isThis = ({ bookId }: { bookId?: string | null }) => bookId === id;
    const subscriptions = [
      subscribeJobs(({ pending }) => tell('enriching', pending.some(isThis))),
      followSupplements((all) => tell('supplementing', all.has(id))),
      subscribeCoverUploads((bookIds) => tell('coverUploading', bookIds.includes(id))),
      subscribePageEvidence((bookIds) => tell('readingPages', bookIds.includes(id))),
      subscribePageEvidenceDraft(id, (pages) => tell('pageDraftCount', pages)),
      subscribeCatalogPending((bookIds) => tell('catalogReading', bookIds.includes(id))),
      subscribeCatalogProposal(id, (proposal) => tell('catalogProposal', proposal)),
      subscribeAiSplit(id, (split) =>
        tell('aiSplit', split.busy || split.proposal ? split : IDLE.aiSplit),
      ),
      subscribeIdentify(id, (job) => tell('identifyJob', job)),
      subscribeScanDrafts((drafts) =>
        tell('pagesDraft', drafts.find((draft) => isThis(draft) && isPagesDraft(draft)) ?? null),
      ),
      subscribeBoxRegroups((books) => tell('boxRegroup', books.some(isThis))),
      subscribeBatchShelve(({ pending }) =>
        tell('batchPending', pending.size > 0 ? pending : IDLE.batchPending),
      ),
    ];
    return () => subscriptions.forEach((leave) => leave());
  }, [id]);
  return told.id === id ? told.work : IDLE;
}
