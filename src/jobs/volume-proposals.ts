import { listPageEvidence } from '@/api/book-photos';
import { confirmVolumes, type VolumeName } from '@/api/catalogue-sets';
import { type SetProposal } from '@/api/scanning';
import { scopeGuard } from '@/lib/scope';

import { byBook } from './by-book';

/** The volumes of a set as its photographed list names them, until the user has looked them over. */
export interface CatalogProposal {
  jobId: string;
  title: string;
  proposal: SetProposal;
}

const proposals = byBook<CatalogProposal>();

export const proposeVolumes = proposals.put;
export const dismissCatalogProposal = proposals.drop;

export const subscribeCatalogProposal = (
  bookId: string,
  listener: (proposal: CatalogProposal | null) => void,
) => proposals.follow((all) => listener(all.get(bookId) ?? null));

/** Fetches a list again that the phone has forgotten with a restart: the service still has it. */
export async function recallCatalogProposal(bookId: string, title: string): Promise<void> {
  const jobs = await scopeGuard()(listPageEvidence(bookId));
  const read = jobs.find(({ set_proposal: found, set_applied: isDone }) => found && !isDone);
  if (read) proposeVolumes(bookId, { jobId: read.job_id, title, proposal: read.set_proposal! });
}

export async function confirmCatalogProposal(bookId: string, volumes: VolumeName[]) {
  const jobId = proposals.get(bookId)?.jobId ?? null;
  const confirmed = await confirmVolumes(bookId, volumes, 'photo', jobId);
  proposals.drop(bookId);
  return confirmed;
}
