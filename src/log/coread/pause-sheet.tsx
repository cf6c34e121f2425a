/*
 * Offers to resume, finish or quit a reading. Resuming is no more than closing the sheet, while
 * the other two close it and then act. Visibility and consequences are left to the caller.
 */
import { BottomSheet } from '@/ui/bottom-sheet';
import { SheetTitle } from '@/ui/sheet-title';
import { Font, ON_DARK, themedStyles } from '@/ui/theme';

import { MenuRows } from '../menu-rows';
import { useSession } from './session';

interface PauseSheetProps {
  visible: boolean;
  onClose: () => void;
  onFinish: () => void;
  onQuit: () => void;
}

/** Asks what to do when somebody goes back during a reading. The clock runs on meanwhile. */
export function PauseSheet({ visible, onClose, onFinish, onQuit }: PauseSheetProps) {
  const s = useStyles();
  const { coread: t } = useSession().t;
  // Gives back a handler, since the rows are built while rendering and nothing may run then. `act`
  // follows `onClose` within the same press and doesn't wait for the sheet to be gone.
  const leave = (act: () => void) => () => {
    onClose();
    act();
  };
  return (
    <BottomSheet
      dark
      visible={visible}
      onClose={onClose}
      action={{ label: t.pauseResume, icon: 'book', onPress: onClose }}
    >
      <SheetTitle dark>{t.pauseTitle}</SheetTitle>
      <MenuRows
        rows={[
          { label: t.pauseFinish, style: s.finish, act: leave(onFinish) },
          { label: t.pauseQuit, style: s.quit, act: leave(onQuit) },
        ]}
      />
    </BottomSheet>
  );
}

const useStyles = themedStyles(() => ({
  finish: { fontFamily: Font.semibold },
  quit: { color: ON_DARK.ink3 },
}));
