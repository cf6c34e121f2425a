/*
 * Lets the user edit a list of volume titles in a bottom sheet and hands the filled rows to
 * onConfirm. On opening, the proposed volumes become rows, and empty ones are added up to the
 * least number for the mode. The rows live in useTitleList, TitleFields edits them, and the button
 * is derived from them at each render. Sending, closing and the busy flag are the caller's part.
 */
import { type VolumeName } from '@/api/wire/sets';
import { useOnOpen } from '@/lib/use-on-open';
import { useServiceOffers } from '@/sync/service-offers';
import { BottomSheet } from '@/ui/bottom-sheet';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { TitleFields } from '../titles/title-fields';
import { emptyRows, filledRows, titleRow, useTitleList } from '../titles/title-list';

interface VolumeListSheetProps {
  visible: boolean;
  /** `split` makes a set of a book, `add` adds volumes to a set that has some. */
  mode: 'split' | 'add';
  title: string;
  intro?: string | null;
  initial: VolumeName[];
  /**
   * Shown only in add mode and only above 0; it doesn't count towards the least number of rows.
   */
  existingCount?: number;
  busy?: boolean;
  onCancel: () => void;
  /** Forgets the list that was proposed. */
  onDiscard?: () => void;
  onConfirm: (volumes: VolumeName[]) => void;
}

/**
 * The fewest filled rows that can be confirmed, and also the fewest rows shown on opening.
 */
const LEAST = { split: 2, add: 1 };

/** Asks for the titles of a set's volumes. The caller sends them and closes the sheet. */
export function VolumeListSheet(props: VolumeListSheetProps) {
  const { visible, mode, title, intro, initial, existingCount = 0, busy = false } = props;
  const { onCancel, onDiscard, onConfirm } = props;
  const { volumeSheet: t, byHand, common } = useStrings();
  const { evaluates } = useServiceOffers();
  const s = useStyles();
  const list = useTitleList();
  const least = LEAST[mode];
  // In split mode one given volume gets 2 - 1 = 1 empty row. With three given the count is -1, so
  // emptyRows has to accept negative numbers. The keyboard focus is asked for only when nothing
  // was proposed.
  useOnOpen(visible, () => {
    const given = initial.map((volume) => titleRow(volume.title, volume.no));
    list.begin([...given, ...emptyRows(least - given.length)], { focus: initial.length === 0 });
  });

  const filled = filledRows(list.rows);
  const isEnough = filled.length >= least;
  const need = mode === 'split' ? t.needTwo : t.needOne;
  // Serves both the sheet's own closing and the cancel button. While busy neither does anything,
  // so the sheet stays until the caller is done; discarding is held back in the same way.
  const cancel = () => !busy && onCancel();
  return (
    <BottomSheet
      visible={visible}
      onClose={cancel}
      scroll
      avoidKeyboard
      takesFocus={initial.length === 0}
      action={{
        label: isEnough || busy ? t.yes : need,
        icon: 'check',
        busy,
        disabled: !isEnough || busy,
        // Passes on only number and title, so nothing else that a row holds reaches the caller.
        onPress: () => onConfirm(filled.map((row) => ({ no: row.no, title: row.title }))),
      }}
      dismiss={{ label: common.cancel, icon: 'close', onPress: cancel }}
      secondary={onDiscard && { label: t.discard, onPress: () => !busy && onDiscard() }}
    >
      <SheetTitle style={s.title}>{title}</SheetTitle>
      {!!intro && <Text style={s.text}>{intro}</Text>}
      {mode === 'add' && existingCount > 0 && (
        <Text style={s.text}>{t.existing(existingCount)}</Text>
      )}
      <TitleFields
        list={list}
        numberOf={({ no }, at) => String(mode === 'split' ? at + 1 : (no ?? '＋'))}
        placeholder={t.rowPh}
        addLabel={t.addRow}
        disabled={busy}
      />
      <Text style={s.footer}>{evaluates ? t.footer : byHand.volumesFooter}</Text>
    </BottomSheet>
  );
}

const useStyles = themedStyles((c) => ({
  title: { marginBottom: 8 },
  text: {
    marginBottom: 14,
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 21,
    color: c.ink2,
  },
  footer: { marginTop: 16, fontFamily: Font.regular, fontSize: 12, lineHeight: 18, color: c.ink3 },
}));
