/*
 * Explains the sample shelf in a sheet and enters it when the visitor confirms. One action covers
 * the whole attempt, and its busy flag drives the button's label and keeps the sheet open
 * meanwhile.
 */
import { useState } from 'react';

import { errorText } from '@/api/errors';
import { useAction } from '@/lib/use-action';
import { useOnOpen } from '@/lib/use-on-open';
import { BottomSheet } from '@/ui/bottom-sheet';
import { SheetError } from '@/ui/sheet-error';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { enterSampleShelf } from './enter-sample-shelf';

/** Offers a look at the sample shelf to a child whose device isn't set up yet. */
export function SampleSheet({ visible, onClose }: { visible: boolean; onClose: () => void }) {
  const { guest: t } = useStrings();
  const s = useStyles();
  const [error, setError] = useState<string | null>(null);
  // Without this, an error from an earlier attempt would still be there when the sheet opens
  // again.
  useOnOpen(visible, () => setError(null));
  const enter = useAction(async () => {
    setError(null);
    try {
      // False means the visitor declined, so the sheet stays open without an error. Only a thrown
      // failure shows a text.
      if (await enterSampleShelf()) onClose();
    } catch (failure) {
      setError(errorText(failure));
    }
  });
  // A request to close is ignored while entering, so a failure still has a place to appear.
  return (
    <BottomSheet
      visible={visible}
      onClose={() => enter.busy || onClose()}
      closeX
      action={{
        label: enter.busy ? t.introBusy : t.introConfirm,
        icon: 'next',
        busy: enter.busy,
        onPress: enter.run,
      }}
    >
      <Text accessibilityRole="header" style={s.title}>
        {t.introTitle}
      </Text>
      <Text style={s.body}>{t.introBody}</Text>
      {!!error && <SheetError>{error}</SheetError>}
    </BottomSheet>
  );
}

const useStyles = themedStyles((c) => ({
  title: { marginBottom: 10, fontFamily: Font.bold, fontSize: 20, lineHeight: 28, color: c.ink },
  body: { fontFamily: Font.regular, fontSize: 15, lineHeight: 23, color: c.ink2 },
}));
