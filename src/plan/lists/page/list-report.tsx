/*
 * Fills the shared feedback sheet with the wording and reasons for an official list, and passes
 * what the user sends to the report outbox.
 */
import { LIST_REPORT_REASONS_OFFICIAL } from '@/api/contributions';
import { submitReport } from '@/jobs/report-outbox';
import { useAction } from '@/lib/use-action';
import { type ListSummary } from '@/store/book-lists';
import { useStrings } from '@/ui/use-strings';

import { FeedbackSheet } from '@/settings/reports/feedback-sheet';

interface ListReportProps {
  list: ListSummary;
  visible: boolean;
  onClose: () => void;
}

/** Tells the service what is wrong with one of its lists. */
export function ListReport({ list, visible, onClose }: ListReportProps) {
  const { listReport: t } = useStrings();
  const send = useAction((_, body: string, photos: string[], reason?: string) => {
    // Closes the sheet before the report is submitted, so the user doesn't wait for the outcome.
    onClose();
    // Ties the report to the list by its id, with the title as it reads at that moment. The reason
    // is optional and may be undefined.
    const ref = { kind: 'list', id: list.id, reason, title: list.title };
    return submitReport('', '', { kind: 'feedback', body, photos, ref });
  });
  return (
    <FeedbackSheet
      visible={visible}
      subject={{
        title: t.title(list.title),
        desc: t.desc,
        reasonLabel: t.reasonLabel,
        reasons: LIST_REPORT_REASONS_OFFICIAL.map((key) => ({ key, label: t.reasons[key] })),
        noteLabel: t.noteLabel,
        notePh: t.notePh,
        needReason: t.needReason,
      }}
      onSubmit={send.run}
      onCancel={onClose}
    />
  );
}
