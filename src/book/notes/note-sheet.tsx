/*
 * Shows the form for one note, new or existing, and hands the result to its caller. The fields
 * live in a single state object that is filled from the note at each opening, so edits given up
 * earlier don't come back. `privateNote` decides whether the last choice is about sharing or about
 * reading together. Nothing is stored here: saving, deleting and closing are up to the callbacks.
 */
import { useState } from 'react';
import { View } from 'react-native';

import { Limits } from '@/constants/limits';
import { useOnOpen } from '@/lib/use-on-open';
import { type Child } from '@/store/children';
import { type FamilyNote } from '@/store/family-notes';
import { strings } from '@/strings';
import { BottomSheet } from '@/ui/bottom-sheet';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Font, themedStyles } from '@/ui/theme';

import { NoteAudience } from '@/log/notes/note-audience';
import { NoteCoreadSwitch } from '@/log/notes/note-coread-switch';
import { NoteVisibility } from '@/log/notes/note-visibility';

interface NoteSheetProps {
  visible: boolean;
  uiLang: string;
  bookTitle: string;
  /** Null for a new note. */
  note: FamilyNote | null;
  kids: readonly Pick<Child, 'id' | 'name'>[];
  onCancel: () => void;
  /** Gets the text as it was typed; the caller hides the sheet. */
  onSave: (body: string, showInCoread: boolean, childId: string | null, share: boolean) => void;
  /**
   * Takes effect only with an existing note; otherwise the second button is the one that cancels.
   */
  onDelete?: () => void;
  /**
   * On a child's own device, the sheet asks who may see the note; otherwise, whether to show it
   * when somebody reads the book together with a child.
   */
  privateNote?: boolean;
}

/**
 * A child who isn't in `kids` becomes null, so the audience choice never holds an id it can't
 * show; saving such a note then passes null. `share` starts as false even for a note that is
 * already shared, because it stands for a wish to share now.
 */
const formOf = (note: FamilyNote | null, kids: NoteSheetProps['kids']) => ({
  body: note?.body ?? '',
  inCoread: !!note?.show_in_coread,
  childId: kids.some(({ id }) => id === note?.child_id) ? note!.child_id : null,
  share: false,
});

/** Writes a note about a book for the family. */
export function NoteSheet(props: NoteSheetProps) {
  const { visible, uiLang, bookTitle, note, kids, privateNote = false } = props;
  const { onCancel, onSave, onDelete } = props;
  const s = useStyles();
  const { notes: t, common } = strings(uiLang);
  // The initializer counts only for the first render. The sheet stays mounted while hidden, so
  // useOnOpen below has to fill the form again for the next note.
  const [form, setForm] = useState(() => formOf(note, kids));
  // Merges into the latest state, so two changes before a render don't undo each other.
  const change = (part: Partial<typeof form>) => setForm((was) => ({ ...was, ...part }));
  useOnOpen(visible, () => setForm(formOf(note, kids)));

  // A note with `private` 0 is already shared, and its visibility can't be changed here. For a new
  // note the comparison is with undefined, so it isn't locked.
  const locked = note?.private === 0;
  // `share` goes out as true only if the sheet offers that choice, it was made, and the note
  // wasn't shared before. A locked note thus passes false, which means no new sharing. The button
  // is off while the text is blank.
  const save = () =>
    onSave(form.body, form.inCoread, form.childId, privateNote && form.share && !locked);
  return (
    <BottomSheet
      visible={visible}
      onClose={onCancel}
      avoidKeyboard
      takesFocus
      scroll
      action={{ label: common.save, icon: 'check', disabled: !form.body.trim(), onPress: save }}
      secondary={
        note && onDelete
          ? { label: common.del, tone: 'danger', onPress: onDelete }
          : { kind: 'dismiss', label: common.cancel, onPress: onCancel }
      }
    >
      <View style={s.header}>
        <SheetTitle>{t.sheetTitle}</SheetTitle>
        <Text numberOfLines={1} style={s.book}>
          {bookTitle}
        </Text>
      </View>
      <TextField
        autoFocus
        multiline
        label={t.sheetTitle}
        placeholder={privateNote ? t.inputPhChild : t.inputPh}
        maxLength={Limits.familyNote}
        value={form.body}
        onChangeText={(body) => change({ body })}
        style={s.body}
      />
      <View style={s.choices}>
        <NoteAudience
          kids={kids}
          value={form.childId}
          onChange={(childId) => change({ childId })}
          uiLang={uiLang}
        />
        {privateNote ? (
          <NoteVisibility
            value={form.share}
            onChange={(share) => change({ share })}
            locked={locked}
            uiLang={uiLang}
          />
        ) : (
          <NoteCoreadSwitch
            value={form.inCoread}
            onChange={(inCoread) => change({ inCoread })}
            uiLang={uiLang}
          />
        )}
      </View>
    </BottomSheet>
  );
}

const useStyles = themedStyles((c) => ({
  header: { flexDirection: 'row', alignItems: 'baseline', gap: 12, marginBottom: 14 },
  book: {
    flex: 1,
    textAlign: 'right',
    fontFamily: Font.regular,
    fontSize: 13,
    lineHeight: 18,
    color: c.ink3,
  },
  body: {
    minHeight: 120,
    maxHeight: 220,
    paddingVertical: 14,
    textAlignVertical: 'top',
    fontFamily: Font.regular,
    lineHeight: 23,
  },
  choices: { gap: 18, marginTop: 18, marginBottom: 4 },
}));
