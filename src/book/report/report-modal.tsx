import { useState } from 'react';
import { View } from 'react-native';

import { Limits } from '@/constants/limits';
import { useOnOpen } from '@/lib/use-on-open';
import { Segments } from '@/log/entry/segments';
import { type PhotoOrigin } from '@/platform/picker';
import { BottomSheet } from '@/ui/bottom-sheet';
import { GoalChip } from '@/ui/goal-chip';
import { Image } from '@/ui/image';
import { SheetError } from '@/ui/sheet-error';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useAfterSheet } from '@/ui/use-after-sheet';
import { useStrings } from '@/ui/use-strings';

import { SheetHead } from '../page/sheet-head';
import { type BookField, collectCorrection, isPublicationField } from './correction';
import {
  type BookValues,
  CorrectionForm,
  type CorrectionEntries,
  NO_ENTRIES,
} from './correction-form';
import { PhotoButton } from './evidence-photos';
import { useEvidence } from './use-evidence';

const REASONS = ['age', 'score', 'content', 'cards', 'cover_wrong', 'mismatch', 'other'] as const;
export type ReportReason = (typeof REASONS)[number];
const ABOUT_EVALUATION: readonly ReportReason[] = ['age', 'score', 'content', 'cards'];

type Mode = 'report' | 'propose';

export interface ReportModalProps {
  visible: boolean;
  begins?: Mode;
  /** What the catalogue says now. */
  current?: BookValues;
  onSubmit: (
    reason: ReportReason,
    note: string,
    proposal: { title: string; author: string | null } | null,
  ) => void;
  onPropose: (
    values: Record<string, string>,
    readFields: BookField[],
    note: string,
    photos: string[],
    readAll: boolean,
  ) => void;
  onCancel: () => void;
  /** A button to photograph pages, from which the service evaluates the book again. */
  pageEvidence?: { label: string; disabled: boolean; onPress: () => void };
  /** False when the service evaluates no books, so there is no evaluation that could be wrong. */
  evaluates?: boolean;
  /** False when the service can't read photos, so the right values have to be typed. */
  readsPhotos?: boolean;
  hasIsbn?: boolean;
  isSet?: boolean;
  /** Opens the camera, to find the right book by its cover. */
  onScanNotThis?: () => void;
  onLooksLikeSet?: () => void;
  /** The cover that everybody sees, and a way to photograph another one. */
  sharedCover?: { uri: string | null; onPhoto: (from: PhotoOrigin, note: string) => void };
}

const EMPTY = { reason: 'age' as ReportReason, note: '', title: '', author: '' };

/** Tells the shared catalogue that something about a book is wrong, or what is right. */
export function ReportModal(props: ReportModalProps) {
  const { visible, isSet = false, hasIsbn = false, sharedCover, pageEvidence } = props;
  const { evaluates = true, readsPhotos = true } = props;
  const { onSubmit, onPropose, onCancel, onScanNotThis, onLooksLikeSet } = props;
  const s = useStyles();
  const { reportModal: t, coverWrong, common, byHand } = useStrings();
  const [mode, setMode] = useState<Mode>('report');
  const [form, setForm] = useState(EMPTY);
  const [entries, setEntries] = useState(NO_ENTRIES);
  const evidence = useEvidence(t.evidenceFailed);
  const after = useAfterSheet();
  useOnOpen(visible, () => {
    setMode(props.begins ?? 'report');
    setForm(EMPTY);
    setEntries(NO_ENTRIES);
    evidence.clear();
  });

  const fill = (part: Partial<typeof form>) => setForm((was) => ({ ...was, ...part }));
  const enter = (part: Partial<CorrectionEntries>) => {
    evidence.setError(null);
    setEntries((was) => ({ ...was, ...part }));
  };
  /** Closes the sheet, and then opens another way to put the mistake right. */
  const leaveFor = (then: () => void) => {
    after.then(then);
    onCancel();
  };
  const offered = REASONS.filter(
    (one) =>
      (one !== 'cards' || !isSet) &&
      (one !== 'cover_wrong' || !!sharedCover) &&
      (one !== 'mismatch' || hasIsbn) &&
      (evaluates || !ABOUT_EVALUATION.includes(one)),
  );
  const reason = offered.includes(form.reason) ? form.reason : offered[0]!;
  const note = form.note.trim();

  const submit = () => {
    if (mode === 'report') {
      const title = reason === 'mismatch' && form.title.trim();
      onSubmit(reason, note, title ? { title, author: form.author.trim() || null } : null);
      return;
    }
    const { photos } = evidence;
    const correction = collectCorrection(entries.ticked, entries.typed, photos.length > 0);
    if ('lacks' in correction) {
      const { lacks } = correction;
      if (!lacks) return evidence.setError(readsPhotos ? t.needFields : byHand.correctDesc);
      return enter({
        flagged: lacks,
        showsFields: true,
        ...(isPublicationField(lacks) && { showsPublication: true }),
      });
    }
    onPropose(correction.values, correction.readFields, note, photos, correction.readAll);
  };

  const wordings = isSet ? t.forSet : t;
  const pages = pageEvidence && (
    <View style={s.block}>
      <Text style={s.hint}>
        {reason === 'score' ? wordings.scorePagesHint : wordings.pagesHint}
      </Text>
      <PhotoButton
        from="camera"
        label={pageEvidence.label}
        disabled={pageEvidence.disabled}
        onPress={() => leaveFor(pageEvidence.onPress)}
      />
    </View>
  );
  return (
    <BottomSheet
      visible={visible}
      onClose={onCancel}
      onClosed={after.onClosed}
      avoidKeyboard
      scroll
      action={{ label: common.submit, icon: 'check', onPress: submit }}
      secondary={{ kind: 'dismiss', label: common.cancel, onPress: onCancel }}
    >
      <View style={s.form}>
        <SheetHead title={wordings.title} />
        <Segments
          grows
          label={wordings.title}
          of={[
            { value: 'report', label: t.modeReport },
            { value: 'propose', label: t.modePropose },
          ]}
          chosen={mode}
          onPress={(one) => {
            setMode(one);
            evidence.setError(null);
          }}
        />
        {mode === 'report' ? (
          <>
            <Text style={s.hint}>{t.desc}</Text>
            <View style={s.reasons}>
              {offered.map((one) => (
                <GoalChip
                  key={one}
                  label={one === 'mismatch' && isSet ? t.forSet.mismatch : t.reasons[one]}
                  active={one === reason}
                  onPress={() => fill({ reason: one })}
                />
              ))}
            </View>
            {reason === 'cover_wrong' && sharedCover && (
              <View style={s.block}>
                <View style={s.cover}>
                  {sharedCover.uri ? (
                    <Image
                      source={{ uri: sharedCover.uri }}
                      contentFit="cover"
                      style={s.coverImage}
                    />
                  ) : (
                    <View style={s.coverImage} />
                  )}
                  <View style={s.coverTexts}>
                    <Text style={s.strong}>{coverWrong.nowLabel}</Text>
                    <Text style={s.hint}>{coverWrong.shootHint}</Text>
                  </View>
                </View>
                <View style={s.reasons}>
                  <PhotoButton
                    from="camera"
                    label={coverWrong.shoot}
                    onPress={() => leaveFor(() => sharedCover.onPhoto('camera', note))}
                  />
                  <PhotoButton
                    from="library"
                    label={coverWrong.pick}
                    onPress={() => leaveFor(() => sharedCover.onPhoto('library', note))}
                  />
                </View>
              </View>
            )}
            {reason === 'mismatch' && (
              <View style={s.block}>
                {onScanNotThis && (
                  <>
                    <Text style={s.hint}>{t.notThisGuide}</Text>
                    <PhotoButton
                      from="camera"
                      label={t.notThisShoot}
                      onPress={() => leaveFor(onScanNotThis)}
                    />
                  </>
                )}
                <Text style={s.hint}>{t.proposeHint}</Text>
                <TextField
                  label={t.proposeTitlePh}
                  placeholder={t.proposeTitlePh}
                  maxLength={Limits.proposalValue}
                  value={form.title}
                  onChangeText={(title) => fill({ title })}
                />
                <TextField
                  label={t.proposeAuthorPh}
                  placeholder={t.proposeAuthorPh}
                  maxLength={Limits.proposalValue}
                  value={form.author}
                  onChangeText={(author) => fill({ author })}
                />
              </View>
            )}
            {reason !== 'cover_wrong' && pages}
          </>
        ) : (
          <>
            <Text style={s.hint}>{readsPhotos ? t.proposeDesc : byHand.correctDesc}</Text>
            <CorrectionForm
              entries={entries}
              change={enter}
              current={props.current}
              photos={readsPhotos ? evidence.photos : null}
              onAddPhoto={async (from) => {
                // The service can read a missing value from the photo, so no field stays marked.
                if (await evidence.add(from)) setEntries((was) => ({ ...was, flagged: null }));
              }}
              onRemovePhoto={evidence.remove}
              onLooksLikeSet={onLooksLikeSet && (() => leaveFor(onLooksLikeSet))}
            />
          </>
        )}
        {!!evidence.error && <SheetError>{evidence.error}</SheetError>}
        {mode === 'propose' && <Text style={s.strong}>{t.noteLabel}</Text>}
        <TextField
          multiline
          label={t.noteLabel}
          placeholder={mode === 'report' ? wordings.ph : t.notePh}
          maxLength={Limits.reportNote}
          value={form.note}
          onChangeText={(text) => fill({ note: text })}
          style={s.note}
        />
      </View>
    </BottomSheet>
  );
}

const useStyles = themedStyles((c) => ({
  form: { gap: 14 },
  hint: { fontFamily: Font.regular, fontSize: 13, lineHeight: 20, color: c.ink3 },
  strong: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.ink },
  reasons: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  block: { gap: 10 },
  cover: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    padding: 12,
    borderRadius: Radius.inner,
    backgroundColor: c.surface,
  },
  coverImage: { width: 54, height: 72, borderRadius: 6, backgroundColor: c.coverPlaceholder },
  coverTexts: { flex: 1, gap: 2 },
  note: { minHeight: 92, paddingVertical: 12, textAlignVertical: 'top' },
}));
