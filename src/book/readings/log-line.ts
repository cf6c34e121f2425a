/*
 * Turns one reading into a line of text. The parts are joined without a separator, so each has to
 * bring its own, and a missing part becomes an empty string.
 */
import { signerLabel } from '@/api/family-members';
import { childPhrase } from '@/log/receipts';

import { type BookPage } from '../page/book-page';
import { type BookLog } from '../page/load-book';

/** One reading in one line: when, which volume, how long, by whom and for whom. */
export function logLine(page: BookPage, log: BookLog): string {
  const { allVolumes, setHasVolumes, members, access, t } = page;
  const { logsPage } = t;
  const volume = setHasVolumes && allVolumes.find(({ id }) => id === log.book_id);
  const signer = signerLabel(log, members);
  const after = (text: string | null | undefined | false) => (text ? ` · ${text}` : '');
  // A child gets no name here. Others see that no child took part only if access.hasChild holds.
  const forWhom = () => {
    if (access.isChild) return '';
    if (log.child_name) return childPhrase(t, log.child_name, log.mode);
    return access.hasChild ? logsPage.noChild : '';
  };
  // Cuts the time to minutes: "2024-05-03T20:15:30" becomes "2024-05-03 20:15".
  return [
    log.read_at.slice(0, 16).replace('T', ' '),
    after(volume && volume.title),
    log.duration_min ? logsPage.minutesSuffix(log.duration_min) : '',
    after(signer),
    log.page_no ? logsPage.pageSuffix(log.page_no) : '',
    after(log.mode && (log.mode === 'solo' ? logsPage.soloBadge : logsPage.coreadBadge)),
    forWhom(),
  ].join('');
}
