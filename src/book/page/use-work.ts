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
  /** Photos of the book are being sent to the service, or read there. */
  readingPages: boolean;
  /** How many photographed pages the phone keeps until the service has got them. */
  pageDraftCount: number;
  /** The photos that are being sent or read show a list of volumes. */
  catalogReading: boolean;
  catalogProposal: CatalogProposal | null;
  /** The search for a set's volumes. */
  aiSplit: SplitState;
  identifyJob: PageIdentifyState | null;
  /** The draft that names the book from photographed pages, until the user says yes or no. */
  pagesDraft: ScanDraft | null;
  /** A photo of the box has shown that the book is a set. */
  boxRegroup: boolean;
  /** Books that are on their way to the shelf. */
  batchPending: ReadonlySet<string>;
}

/** While nothing goes on, the page always gets these same values, so that it isn't drawn again. */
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
