/*
 * Offers what can be done with a word in a bottom sheet that has two sets of rows: the menu itself
 * and the reasons for a report. `page` chooses between them, and a report that was sent puts the
 * sheet into a last state that thanks the user and closes by itself. Both states are reset once
 * the sheet has closed, so it opens with the menu again.
 */
import { useState } from 'react';

import { reportVocabWord } from '@/api/words';
import { useAction } from '@/lib/use-action';
import { type VocabWord } from '@/store/vocabulary';
import { useBookId } from '@/sync/use-book-id';
import { BottomSheet } from '@/ui/bottom-sheet';
import { SheetTitle } from '@/ui/sheet-title';
import { DARK, themedStyles } from '@/ui/theme';
import { useAfterSheet } from '@/ui/use-after-sheet';
import { useStrings } from '@/ui/use-strings';

import { MenuRows } from '../menu-rows';

const THANKS_MS = 1500;
/**
 * Each value is sent with the report and is also the key of its label in `reportReasons`, so a new
 * reason needs a label too.
 */
const REASONS = ['missing', 'inappropriate', 'wrong', 'other'] as const;

interface WordMenuProps {
  visible: boolean;
  word: VocabWord | null;
  onClose: () => void;
  onEdit: () => void;
  onDelete: () => void;
}

/** What else can be done with a word: change it, report it, delete it. */
export function WordMenu({ visible, word, onClose, onEdit, onDelete }: WordMenuProps) {
  const s = useStyles();
  const { common, coread: t } = useStrings();
  const bookId = useBookId(word?.book_id);
  const [page, setPage] = useState<'menu' | 'report'>('menu');
  const [reported, setReported] = useState(false);
  const after = useAfterSheet();
  const report = useAction(async (live, reason: (typeof REASONS)[number]) => {
    // `reported` holds until the sheet has closed, so one opening sends at most one successful
    // report.
    if (!word || !bookId || reported) return;
    await reportVocabWord(bookId, word.word, reason, word.id);
    if (!live()) return;
    setReported(true);
    setTimeout(onClose, THANKS_MS);
  });

  const rows =
    page === 'menu'
      ? [
          {
            label: t.menuEdit,
            act: () => {
              onClose();
              onEdit();
            },
          },
          { label: t.menuReport, act: () => setPage('report') },
          {
            label: t.deleteEntry,
            style: s.danger,
            // `onDelete` asks a question of its own, so it is left with `after` until the sheet
            // has gone. It has to be registered before the sheet starts to close.
            act: () => {
              after.then(onDelete);
              onClose();
            },
          },
        ]
      : REASONS.map((reason) => ({
          label: t.reportReasons[reason],
          act: () => report.run(reason),
        }));
  return (
    <BottomSheet
      dark
      visible={visible}
      onClose={onClose}
      onClosed={() => {
        // Done here and not in `onClose`, or the rows would change while the sheet is still on its
        // way out.
        setPage('menu');
        setReported(false);
        after.onClosed();
      }}
      action={reported ? { label: t.reported, icon: 'check', onPress: onClose } : null}
      secondary={reported ? null : { kind: 'dismiss', label: common.cancel, onPress: onClose }}
    >
      <SheetTitle dark numberOfLines={1}>
        {page === 'menu' ? word?.word : t.reportTitle}
      </SheetTitle>
      <MenuRows rows={rows} disabled={reported || report.busy} />
    </BottomSheet>
  );
}

const useStyles = themedStyles(() => ({
  danger: { color: DARK.danger },
}));
