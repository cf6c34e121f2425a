/*
 * Lets a reader write or change a note in a sheet over the reading. The sheet keeps its own draft,
 * fills it each time it opens and hands it to `onSave`; storing it and closing the sheet are left
 * to the owner. Who is using the app decides the last field: a child chooses whether the family
 * sees the note, a grown-up whether it is shown first.
 */
import { useState } from 'react';
import { View } from 'react-native';

import { Limits } from '@/constants/limits';
import { useOnOpen } from '@/lib/use-on-open';
import { type FamilyNote } from '@/store/family-notes';
import { BottomSheet } from '@/ui/bottom-sheet';
import { IconLock } from '@/ui/icons';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Font, ON_DARK, themedStyles } from '@/ui/theme';

import { NoteAudience } from '../../notes/note-audience';
import { NoteCoreadSwitch } from '../../notes/note-coread-switch';
import { NoteVisibility } from '../../notes/note-visibility';
import { useSession } from '../session';

export interface NoteDraft {
  /**
   * Handed over as typed. Blank text cannot be saved, but spaces around the text are not cut off
   * here.
   */
  body: string;
  /**
   * Null when the note is for no particular child.
   */
  childId: string | null;
  /** Whether a child lets the family see its note. */
  share: boolean;
  /**
   * Only a grown-up gets the switch for this. When a child edits, the note's stored value passes
   * through unchanged.
   */
  showFirst: boolean;
}

interface AddNoteSheetProps {
  visible: boolean;
  /** The note to change; null for a new one. */
  note: FamilyNote | null;
  /**
   * Passed to the save button while the owner is storing the note.
   */
  busy: boolean;
  onClose: () => void;
  onSave: (draft: NoteDraft) => void;
}

/** Writes down a thought without leaving the book. */
export function AddNoteSheet({ visible, note, busy, onClose, onSave }: AddNoteSheetProps) {
  const s = useStyles();
  const { t, uiLang, children, access } = useSession();
  const { coread, notes } = t;
  const { isChild } = access;
  // A placeholder until the sheet opens for the first time and `useOnOpen` fills in the real note.
  const [draft, setDraft] = useState<NoteDraft>(() => draftOf(null, []));
  // Builds on the latest draft, so changes to different fields in quick succession all survive.
  const change = (part: Partial<NoteDraft>) => setDraft((was) => ({ ...was, ...part }));
  // Starts over at each opening, so text that was left unsaved does not turn up in the next note.
  // The children are read at that moment too.
  useOnOpen(visible, () => {
    const ids = children.map(({ id }) => id);
    setDraft(draftOf(note, ids));
  });
  // A `private` of 0 marks a note that the family sees already. A new note has no such value and
  // is not locked.
  const locked = note?.private === 0;
  return (
    <BottomSheet
      dark
      scroll
      avoidKeyboard
      takesFocus
      closeX
      visible={visible}
      onClose={onClose}
      action={{
        label: coread.noteSave,
        icon: 'check',
        busy,
        disabled: !draft.body.trim(),
        // True only for a child who switched sharing on for a note that is not locked. For a
        // grown-up, or for a note that is shared already, it is false whatever the draft says.
        onPress: () => onSave({ ...draft, share: isChild && draft.share && !locked }),
      }}
    >
      <View style={s.head}>
        <SheetTitle dark>{note ? coread.noteEditTitle : coread.noteSheetTitle}</SheetTitle>
        {!isChild && (
          <View style={s.tag}>
            <IconLock size={12} color={ON_DARK.ink3} />
            <Text style={s.tagText}>{notes.parentsOnlyTag}</Text>
          </View>
        )}
      </View>
      <View style={s.fields}>
        <TextField
          dark
          multiline
          autoFocus
          label={coread.noteSheetPh}
          placeholder={coread.noteSheetPh}
          maxLength={Limits.familyNote}
          value={draft.body}
          onChangeText={(body) => change({ body })}
        />
        <NoteAudience
          dark
          uiLang={uiLang}
          kids={children}
          value={draft.childId}
          onChange={(childId) => change({ childId })}
        />
        {isChild ? (
          <NoteVisibility
            dark
            uiLang={uiLang}
            locked={locked}
            value={draft.share}
            onChange={(share) => change({ share })}
          />
        ) : (
          <NoteCoreadSwitch
            dark
            uiLang={uiLang}
            value={draft.showFirst}
            onChange={(showFirst) => change({ showFirst })}
          />
        )}
      </View>
    </BottomSheet>
  );
}

/**
 * A note about a child who is not in the list opens without one: `ben` with only `mia` listed
 * gives null, so the picker never holds a choice it cannot show. `share` starts as false even for
 * a note that is shared, because `locked` covers that case.
 */
const draftOf = (note: FamilyNote | null, childIds: string[]): NoteDraft => ({
  body: note?.body ?? '',
  childId: note?.child_id && childIds.includes(note.child_id) ? note.child_id : null,
  share: false,
  showFirst: note?.show_in_coread === 1,
});

const useStyles = themedStyles(() => ({
  head: { gap: 4 },
  tag: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  tagText: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 18, color: ON_DARK.ink3 },
  fields: { gap: 18, marginTop: 16 },
}));
