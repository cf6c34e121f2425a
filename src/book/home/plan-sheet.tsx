/*
 * Shows a sheet that explains whether the book is in the plan and offers the opposite step. It
 * reads the page and its own visibility from context, and leaves the change itself to togglePick.
 */
import { BottomSheet } from '@/ui/bottom-sheet';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';

import { useBookPage, useSheet } from '../page/book-page';
import { SheetHead } from '../page/sheet-head';
import { togglePick } from './plan-actions';

export function PlanSheet() {
  const { child, planPicked, run, t } = useBookPage();
  const { visible, close } = useSheet('plan');
  const s = useStyles();
  const { plan, planSheetIn, planSheetOut, planSheetRemove, planSheetAdd } = t.bookHome;
  return (
    <BottomSheet
      visible={visible}
      onClose={() => close()}
      action={{
        label: planPicked ? planSheetRemove : planSheetAdd,
        icon: planPicked ? null : 'plus',
        // The toggle is handed to close as its callback instead of being run beside it, which
        // leaves the moment it starts to the sheet.
        onPress: () => close(() => run(togglePick)),
      }}
      secondary={{ kind: 'dismiss', label: t.common.cancel, onPress: () => close() }}
    >
      <SheetHead title={plan} />
      <Text style={s.intro}>{planPicked ? planSheetIn(child?.name) : planSheetOut}</Text>
    </BottomSheet>
  );
}

const useStyles = themedStyles((c) => ({
  intro: {
    marginTop: 10,
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 22,
    color: c.ink2,
  },
}));
