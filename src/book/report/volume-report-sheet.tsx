/*
 * Draws the form with which a family reports that a set's list of volumes is wrong, or adds to a
 * report that is still open. The kind, note and busy flag live here, while the photos and the one
 * error line come from `useEvidence`, so a failed photo and a failed submission show in the same
 * place. Submitting checks the input, hands it to `onSubmit` and waits. The caller closes the
 * sheet on success, and a failure leaves it open with everything still filled in.
 */
import { useState } from 'react';
import { View } from 'react-native';

import { type VolumeReport, type VolumeReportKind } from '@/api/catalogue-sets';
import { errorText } from '@/api/errors';
import { Limits } from '@/constants/limits';
import { useOnOpen } from '@/lib/use-on-open';
import { BottomSheet } from '@/ui/bottom-sheet';
import { GoalChip } from '@/ui/goal-chip';
import { SheetError } from '@/ui/sheet-error';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Font, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { SheetHead } from '../page/sheet-head';
import { MOST_EVIDENCE } from './evidence-photo';
import { PhotoButton, PhotoTiles } from './evidence-photos';
import { useEvidence } from './use-evidence';

/**
 * The chips appear in this order. The array type doesn't check for completeness: a kind added to
 * `VolumeReportKind` compiles without a chip here.
 */
const KINDS: VolumeReportKind[] = ['missing', 'extra', 'wrong_name', 'not_set', 'other'];

interface VolumeReportSheetProps {
  visible: boolean;
  /**
   * Counts only when there is no `pending` report, whose own kind goes first. Without either, the
   * sheet starts at 'missing'.
   */
  initialKind?: VolumeReportKind;
  /** The family's earlier report, if it is still open; the sheet then adds to that one. */
  pending?: VolumeReport | null;
  /** The caller closes the sheet; a failure is shown here. */
  onSubmit: (kind: VolumeReportKind, note: string, photos: string[]) => Promise<void>;
  onCancel: () => void;
}

/** Reports that a set has other volumes than the catalogue says. */
export function VolumeReportSheet(props: VolumeReportSheetProps) {
  const { visible, initialKind = 'missing', pending = null, onSubmit, onCancel } = props;
  const s = useStyles();
  const { volumeReport: t, common } = useStrings();
  const [kind, setKind] = useState<VolumeReportKind>(initialKind);
  const [note, setNote] = useState('');
  const [busy, setBusy] = useState(false);
  const evidence = useEvidence(t.photoFailed);
  const { photos, error, setError } = evidence;
  // The state outlives a closing, so each opening starts afresh; otherwise the last note and
  // photos would turn up in the next report. The note stays empty even when adding to a report,
  // whose earlier text is only shown above.
  useOnOpen(visible, () => {
    setKind(pending?.kind ?? initialKind);
    setNote('');
    setBusy(false);
    evidence.clear();
  });
  // A report with any other status doesn't count: the sheet then offers the chips and makes a new
  // report, though it still starts with that report's kind.
  const adds = pending?.status === 'open';

  const submit = async () => {
    // One photo or some real text is enough. A note of three spaces without a photo is trimmed to
    // nothing, so `t.need` is shown and `onSubmit` isn't called.
    if (photos.length === 0 && !note.trim()) return setError(t.need);
    setBusy(true);
    try {
      await onSubmit(kind, note.trim(), photos);
    } catch (failure) {
      // Caught here because the button drops the promise with `void`, so nobody else would hear of
      // the failure.
      setError(errorText(failure));
    } finally {
      setBusy(false);
    }
  };
  const prompt = adds ? t.supplementPh : t.notePh[kind];
  return (
    <BottomSheet
      visible={visible}
      onClose={onCancel}
      avoidKeyboard
      scroll
      action={{ label: common.submit, icon: 'check', busy, onPress: () => void submit() }}
      secondary={{ kind: 'dismiss', label: common.cancel, onPress: onCancel }}
    >
      <View style={s.form}>
        <SheetHead title={adds ? t.supplementTitle : t.sheetTitle} />
        <Text style={s.hint}>{adds ? t.supplementDesc(t.kinds[kind] ?? kind) : t.sheetDesc}</Text>
        {adds && !!pending.note && (
          <Text numberOfLines={4} style={s.hint}>
            {t.supplementPrev(pending.note)}
          </Text>
        )}
        {!adds && (
          <View style={s.row}>
            {KINDS.map((one) => (
              <GoalChip
                key={one}
                label={t.kinds[one]}
                active={one === kind}
                onPress={() => setKind(one)}
              />
            ))}
          </View>
        )}
        <Text style={s.hint}>{t.photoHint}</Text>
        {photos.length > 0 && (
          <PhotoTiles photos={photos} removeLabel={t.photoRemove} onRemove={evidence.remove} />
        )}
        {photos.length < MOST_EVIDENCE && (
          <View style={s.row}>
            <PhotoButton
              from="camera"
              label={t.shoot}
              onPress={() => void evidence.add('camera')}
            />
            <PhotoButton
              from="library"
              label={t.pick}
              onPress={() => void evidence.add('library')}
            />
          </View>
        )}
        {!!error && <SheetError>{error}</SheetError>}
        <TextField
          multiline
          label={prompt}
          placeholder={prompt}
          maxLength={Limits.reportNote}
          value={note}
          onChangeText={setNote}
          style={s.note}
        />
      </View>
    </BottomSheet>
  );
}

const useStyles = themedStyles((c) => ({
  form: { gap: 14 },
  hint: { fontFamily: Font.regular, fontSize: 13, lineHeight: 20, color: c.ink3 },
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  note: { minHeight: 92, paddingVertical: 12, textAlignVertical: 'top' },
}));
