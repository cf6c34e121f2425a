/*
 * Shows a bottom sheet with two modes: reporting what is wrong with a book, or proposing the right
 * values. The report side keeps its fields in local state, while the proposal side leaves ticked
 * fields, photos and errors to useCorrection. Both share the note and one submit button, which
 * hands a single payload to onSend. Buttons that lead elsewhere don't submit: they register their
 * action, close the sheet through onCancel and act after that. Opening the sheet resets both
 * sides.
 */
import { useState } from 'react';
import { View } from 'react-native';

import { Limits } from '@/constants/limits';
import { useOnOpen } from '@/lib/use-on-open';
import { type ReportPayload } from '@/jobs/report-payload';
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
import { type BookValues, CorrectionForm } from './correction-form';
import { PhotoButton } from './evidence-photos';
import { useCorrection } from './use-correction';

type Mode = 'report' | 'propose';

interface ReportModalProps {
  visible: boolean;
  /**
   * Read when the sheet opens, so a later change has no effect until the next opening. Without it
   * the sheet starts with 'report'.
   */
  begins?: Mode;
  /** What the catalogue says now. */
  current?: BookValues;
  /**
   * Not called while a proposal is incomplete. The sheet doesn't call onCancel after sending, so
   * hiding it is up to the parent.
   */
  onSend: (report: ReportPayload) => void;
  /**
   * Also called when a button leads elsewhere, so it doesn't have to mean that the user gave up.
   */
  onCancel: () => void;
  /** A button to photograph pages, from which the service evaluates the book again. */
  pageEvidence?: { label: string; disabled: boolean; onPress: () => void };
  /** False when the service evaluates no books, so there is no evaluation that could be wrong. */
  evaluates?: boolean;
  /** False when the service can't read photos, so the right values have to be typed. */
  readsPhotos?: boolean;
  /**
   * When this is unset, the reason 'mismatch' isn't offered.
   */
  hasIsbn?: boolean;
  /**
   * Switches some texts to their wording for sets and drops the reason 'cards'.
   */
  isSet?: boolean;
  /** Opens the camera, to find the right book by its cover. */
  onScanNotThis?: () => void;
  /**
   * Handed to the correction form, wrapped so that this sheet closes first.
   */
  onLooksLikeSet?: () => void;
  /** The cover that everybody sees, and a way to photograph another one. */
  sharedCover?: { uri: string | null; onPhoto: (from: PhotoOrigin, note: string) => void };
}

/** What may be wrong, in the order of the sheet, and whether it can be wrong with this book. */
const reasonsOf = ({ evaluates = true, isSet, sharedCover, hasIsbn }: ReportModalProps) =>
  (
    [
      ['age', evaluates],
      ['score', evaluates],
      ['content', evaluates],
      ['cards', evaluates && !isSet],
      ['cover_wrong', !!sharedCover],
      ['mismatch', !!hasIsbn],
      ['other', true],
    ] as const
  ).flatMap(([reason, isOffered]) => (isOffered ? [reason] : []));

/**
 * The reason here is only a first wish: when evaluates is false, 'age' isn't offered and the sheet
 * falls back to the first reason that is.
 */
const EMPTY = { reason: 'age', note: '', title: '', author: '' };

/** Tells the shared catalogue that something about a book is wrong, or what is right. */
export function ReportModal(props: ReportModalProps) {
  const { visible, isSet = false, readsPhotos = true, sharedCover, pageEvidence } = props;
  const { onSend, onCancel, onScanNotThis, onLooksLikeSet } = props;
  const s = useStyles();
  const { reportModal: t, coverWrong, common, byHand } = useStrings();
  const [mode, setMode] = useState<Mode>('report');
  const [form, setForm] = useState(EMPTY);
  // Held here and not in CorrectionForm, which is unmounted in report mode. That way ticked fields
  // and photos survive a switch between the modes.
  const correction = useCorrection(readsPhotos);
  const after = useAfterSheet();
  // Mode, form and correction are separate states, so each needs its own reset. A new piece of
  // state has to be added here too, or it would carry over to the next opening.
  useOnOpen(visible, () => {
    setMode(props.begins ?? 'report');
    setForm(EMPTY);
    correction.clear();
  });

  // Merges into the latest state, so that changing one field keeps the others, even with two
  // changes before the next render.
  const fill = (part: Partial<typeof form>) => setForm((was) => ({ ...was, ...part }));
  /** Closes the sheet, and then opens another way to put the mistake right. */
  const leaveFor = (then: () => void) => {
    // Registered before onCancel, so that the action is already waiting when the sheet reports
    // through after.onClosed that it has closed.
    after.then(then);
    onCancel();
  };
  const offered = reasonsOf(props);
  // Derived on each render, so a reason that is no longer offered can't be sent. The list is never
  // empty, because 'other' is always in it: with no evaluation, ISBN or shared cover, it is the
  // only one left.
  const reason = offered.find((one) => one === form.reason) ?? offered[0]!;
  // Trimmed for what is sent; the text field keeps the spaces as typed.
  const note = form.note.trim();

  const submit = () => {
    if (mode === 'report') {
      // Title and author stay in the form when another reason is chosen, so the reason is checked
      // again here. A proposal needs a title: ' Moon ' with a blank author gives { title: 'Moon',
      // author: null }, while an author alone gives no proposal.
      const title = reason === 'mismatch' && form.title.trim();
      const proposal = title ? { title, author: form.author.trim() || null } : null;
      return onSend({ kind: 'report', reason, note, proposal });
    }
    // If something is missing, finish returns null and has itself marked the field or set the
    // error, so the sheet just stays open.
    const finished = correction.finish();
    if (finished) onSend({ kind: 'proposal', ...finished, note });
  };

  // Only some texts have a version for sets. The others are read from t directly, whatever the
  // book is.
  const wordings = isSet ? t.forSet : t;
  // Undefined without pageEvidence, and then nothing is drawn. It is left out for 'cover_wrong',
  // which has photo buttons of its own.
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
            // The error is drawn below both modes, so one raised by a proposal would otherwise
            // still show beside the report. A flagged field stays flagged.
            correction.forgiveError();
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
              form={correction}
              current={props.current}
              onLooksLikeSet={onLooksLikeSet && (() => leaveFor(onLooksLikeSet))}
            />
          </>
        )}
        {!!correction.error && <SheetError>{correction.error}</SheetError>}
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

/**
 * The cover and its empty placeholder share coverImage, so the texts beside them stay in place
 * when there is no cover.
 */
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
