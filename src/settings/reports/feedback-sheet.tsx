/*
 * Collects a note, screenshots and, if there is a subject, a reason, and passes them to `onSubmit`
 * once they are complete. All input lives in the sheet's state and is reset at each opening. The
 * subject decides which texts are shown and what is required: a reason with it, a note without it.
 * One error text serves checks and photo problems alike, and the next input clears it.
 */
import { useRef, useState } from 'react';
import { Pressable, View } from 'react-native';

import { Limits } from '@/constants/limits';
import { useOnOpen } from '@/lib/use-on-open';
import { BottomSheet } from '@/ui/bottom-sheet';
import { FilterChip } from '@/ui/filter-chip';
import { IconClose, IconPlus } from '@/ui/icons';
import { Image } from '@/ui/image';
import { SheetError } from '@/ui/sheet-error';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { MOST_SCREENSHOTS, pickScreenshots } from './screenshots';

/**
 * The texts of the sheet when it is about one thing, such as a book list. The user then has to
 * choose a reason.
 */
interface FeedbackSubject {
  title: string;
  /**
   * Without it the sheet shows no description at all; the general one is not used in its place.
   */
  desc?: string;
  reasonLabel: string;
  /**
   * `key` is what `onSubmit` receives as the reason, and it must be unique within the list.
   * `label` is only shown.
   */
  reasons: { key: string; label: string }[];
  noteLabel: string;
  notePh: string;
  /** The error that is shown if the user has chosen no reason. */
  needReason: string;
}

interface FeedbackSheetProps {
  visible: boolean;
  subject?: FeedbackSubject;
  /** Photos are JPEG in base64; there is a reason wherever there is a subject. */
  onSubmit: (text: string, photos: string[], reason?: string) => void;
  onCancel: () => void;
}

/** Gathers what the user has to say; the caller sends it. */
export function FeedbackSheet({ visible, subject, onSubmit, onCancel }: FeedbackSheetProps) {
  // `texts` keeps the remaining strings, from which the message about the missing photo permission
  // is taken.
  const { common, feedbackSheet: t, ...texts } = useStrings();
  const s = useStyles();
  const [text, setText] = useState('');
  // Each entry is the bare base64 text, without the `data:` prefix, which is added only for
  // display.
  const [photos, setPhotos] = useState<string[]>([]);
  const [reason, setReason] = useState<string | null>(null);
  const [error, setError] = useState<string | null>(null);
  // Counts the openings, so that a slow photo dialog can tell whether it still belongs to the
  // current one. A ref fits here because the running function must read the latest number, and a
  // change needs no render.
  const opening = useRef(0);
  // The reset happens on opening, not on closing, so input from an earlier visit never carries
  // over, however the sheet was closed.
  useOnOpen(visible, () => {
    opening.current += 1;
    setText('');
    setPhotos([]);
    setReason(null);
    setError(null);
  });

  // Opens the picker for the places that are still free. A result without a list is treated as a
  // missing permission, a thrown error as a failed photo, and each has its own message.
  const addPhotos = async () => {
    // Must be read before the wait: afterwards the counter may already belong to a later opening.
    const mine = opening.current;
    setError(null);
    try {
      const taken = await pickScreenshots(MOST_SCREENSHOTS - photos.length);
      // A browser's file dialog can outlive the sheet that asked for it. Its photos are then
      // ignored.
      if (mine !== opening.current) return;
      // The updater adds to the list as it is now, not as it was when the dialog opened. If two
      // dialogs overlap, each may have been granted the same free places, so the sum is cut to the
      // maximum.
      if (taken) setPhotos((before) => [...before, ...taken].slice(0, MOST_SCREENSHOTS));
      else setError(texts.needLibraryPerm);
    } catch {
      // A failure that belongs to an earlier opening must not show up in the present one.
      if (mine === opening.current) setError(t.photoFailed);
    }
  };

  // With a subject, a reason is enough and the note may be empty. Without one, a note is required
  // even if there are photos. The reason is null in that case, since it is reset on opening and
  // its chips are shown only with a subject, so the last branch leaves the argument out.
  const submit = () => {
    // Trimming comes before the check, so a note made of spaces counts as empty.
    const note = text.trim();
    if (subject && !reason) setError(subject.needReason);
    else if (!subject && !note) setError(t.empty);
    else if (reason) onSubmit(note, photos, reason);
    else onSubmit(note, photos);
  };

  const noteLabel = subject?.noteLabel ?? t.label;
  // Chosen by the subject's presence, unlike the label above: `??` would fall back to the general
  // description whenever a subject has none.
  const desc = subject ? subject.desc : t.desc;
  return (
    <BottomSheet
      visible={visible}
      onClose={onCancel}
      scroll
      avoidKeyboard
      action={{ label: common.submit, icon: 'check', onPress: submit }}
      secondary={{ kind: 'dismiss', label: common.cancel, onPress: onCancel }}
    >
      <SheetTitle>{subject?.title ?? t.title}</SheetTitle>
      {!!desc && <Text style={s.desc}>{desc}</Text>}
      {subject && (
        <>
          <Text style={s.label}>{subject.reasonLabel}</Text>
          <View style={s.reasons}>
            {subject.reasons.map(({ key, label }) => (
              <FilterChip
                key={key}
                label={label}
                active={key === reason}
                onPress={() => {
                  // Pressing the active chip again keeps it chosen; a reason can be changed but
                  // not withdrawn.
                  setReason(key);
                  setError(null);
                }}
              />
            ))}
          </View>
        </>
      )}
      <Text style={s.label}>{noteLabel}</Text>
      <TextField
        label={noteLabel}
        placeholder={subject?.notePh ?? t.ph}
        multiline
        maxLength={Limits.feedbackBody}
        value={text}
        onChangeText={(next) => {
          setText(next);
          setError(null);
        }}
        style={subject && s.short}
      />
      <View style={s.photos}>
        {photos.map((photo, at) => (
          <Screenshot
            key={`${at}:${photo.length}`}
            photo={photo}
            label={t.removePhoto}
            onRemove={() => setPhotos(photos.filter((_, other) => other !== at))}
          />
        ))}
        {photos.length < MOST_SCREENSHOTS && (
          <AddButton
            label={photos.length > 0 ? t.addMore : t.addPhoto}
            onPress={() => void addPhotos()}
          />
        )}
      </View>
      {!!error && <SheetError>{error}</SheetError>}
    </BottomSheet>
  );
}

interface ScreenshotProps {
  photo: string;
  label: string;
  onRemove: () => void;
}

/**
 * The remove button overlaps the picture's corner. It is 22 wide, and `hitSlop` adds 10 on each
 * side, so it takes presses over 42.
 */
function Screenshot({ photo, label, onRemove }: ScreenshotProps) {
  const s = useStyles();
  const { onInk } = useColors();
  return (
    <View>
      <Image source={{ uri: `data:image/jpeg;base64,${photo}` }} style={s.photo} />
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={label}
        hitSlop={10}
        onPress={onRemove}
        style={s.remove}
      >
        <IconClose size={12} color={onInk} strokeWidth={2.6} />
      </Pressable>
    </View>
  );
}

/**
 * Shown only while there is room for another screenshot. The caller changes the label once the
 * first one has been added.
 */
function AddButton({ label, onPress }: { label: string; onPress: () => void }) {
  const s = useStyles();
  const { ink2 } = useColors();
  return (
    <Pressable accessibilityRole="button" onPress={onPress} style={s.add}>
      <IconPlus size={16} color={ink2} />
      <Text style={s.addLabel}>{label}</Text>
    </Pressable>
  );
}

/**
 * `short` is applied on top of the text field's own style when there is a subject, where the note
 * is optional.
 */
const useStyles = themedStyles((c) => ({
  desc: { marginTop: 6, fontFamily: Font.regular, fontSize: 14, lineHeight: 21, color: c.ink3 },
  label: {
    marginTop: 18,
    marginBottom: 8,
    fontFamily: Font.semibold,
    fontSize: 13,
    lineHeight: 18,
    color: c.ink2,
  },
  reasons: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  short: { minHeight: 84 },
  photos: { flexDirection: 'row', alignItems: 'center', gap: 12, marginTop: 14 },
  photo: { width: 64, height: 64, borderRadius: 10, backgroundColor: c.surface },
  remove: {
    position: 'absolute',
    top: -7,
    right: -7,
    width: 22,
    height: 22,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 11,
    backgroundColor: c.ink,
  },
  add: {
    flexShrink: 1,
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 7,
    paddingHorizontal: 16,
    borderRadius: Radius.pill,
    backgroundColor: c.surface,
  },
  addLabel: { flexShrink: 1, fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: c.ink2 },
}));
