/*
 * Draws the fields for correcting a word, its line, page and photo, with a button below them to
 * delete the word. It keeps no state of its own: the values come from `form`, and each edit goes
 * back through `edit.change` as a part to merge, then returns as a new `form`. Saving and
 * cancelling are left to the screen around it. While a page is being read, only the button for
 * taking a photo is disabled, so typing can go on.
 */
import { Pressable, View } from 'react-native';

import { Limits } from '@/constants/limits';
import { IconCamera } from '@/ui/icons';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { DARK, Font, ON_DARK, Radius, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { NoPicture, PagePicture } from './page-picture';
import { type WordEdit, type WordForm as Form } from './use-word-edit';

interface WordFormProps {
  edit: WordEdit;
  /**
   * The same form as `edit.form`, but never null. The caller shows this component only while a
   * form is open, so the fields need no checks.
   */
  form: Form;
  /**
   * Deletes the whole word, not just its photo. The question whether to do so is asked by the
   * caller.
   */
  onDelete: () => void;
}

export function WordForm({ edit, form, onDelete }: WordFormProps) {
  const s = useStyles();
  const { coread: t } = useStrings();
  const { change, reading } = edit;
  // Reading comes first: during a retake the old photo is still in the form, and the label would
  // otherwise offer another one.
  const photoLabel = reading ? t.photoReading : form.photo ? t.retake : t.takePhoto;
  // The page number stays text while it is typed and becomes a number only on saving. The line is
  // stored as typed, apart from spaces at its ends, so automatic capitals and corrections are off:
  // they would change the quoted text. Removing the photo only empties it in the form; the stored
  // word keeps it until the form is saved, and cancelling brings it back.
  return (
    <View style={s.form}>
      <View style={s.field}>
        <Text style={s.label}>{t.fieldWord}</Text>
        <TextField
          dark
          autoCapitalize="none"
          autoCorrect={false}
          returnKeyType="done"
          label={t.fieldWord}
          maxLength={Limits.word}
          value={form.word}
          onChangeText={(word) => change({ word })}
        />
      </View>
      <View style={s.field}>
        <View style={s.head}>
          <Text style={[s.label, s.grows]}>{t.fieldSentence}</Text>
          <Text style={s.label}>{t.fieldPage}</Text>
          <TextField
            dark
            label={t.fieldPage}
            placeholder="—"
            keyboardType="number-pad"
            maxLength={4}
            value={form.page}
            onChangeText={(page) => change({ page })}
            style={s.page}
          />
        </View>
        <TextField
          dark
          multiline
          autoCapitalize="none"
          autoCorrect={false}
          label={t.fieldSentence}
          maxLength={Limits.wordLine}
          value={form.line}
          onChangeText={(line) => change({ line })}
        />
      </View>
      <View style={s.field}>
        <Text style={s.label}>{`${t.fieldPhoto} · ${t.optional}`}</Text>
        <View style={s.photo}>
          {form.photo ? (
            <PagePicture photo={form.photo} label={t.fieldPhoto} />
          ) : (
            <NoPicture>
              <IconCamera size={22} color={ON_DARK.ink3} />
            </NoPicture>
          )}
          <View style={s.photoActions}>
            <Pressable
              accessibilityRole="button"
              disabled={reading}
              onPress={edit.photograph}
              style={[s.button, reading && s.dimmed]}
            >
              <Text style={s.buttonText}>{photoLabel}</Text>
            </Pressable>
            {form.photo && (
              <Pressable
                accessibilityRole="button"
                hitSlop={8}
                onPress={() => change({ photo: null })}
              >
                <Text style={s.label}>{t.removePhoto}</Text>
              </Pressable>
            )}
          </View>
        </View>
        <Text style={s.label}>{t.photoPrivate}</Text>
      </View>
      <Pressable accessibilityRole="button" hitSlop={10} onPress={onDelete}>
        <Text style={s.delete}>{t.deleteEntry}</Text>
      </Pressable>
    </View>
  );
}

/**
 * `grows` takes the free width of the row, which puts the label and field for the page at its
 * right end. `dimmed` is added to `button` and changes nothing but its opacity.
 */
const useStyles = themedStyles(() => ({
  form: { gap: 24 },
  field: { gap: 10 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  grows: { flex: 1 },
  label: { fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: ON_DARK.ink2 },
  page: { width: 76, minHeight: 42, paddingHorizontal: 6, textAlign: 'center' },
  photo: { flexDirection: 'row', alignItems: 'center', gap: 16 },
  photoActions: { alignItems: 'flex-start', gap: 12 },
  button: {
    minHeight: 40,
    justifyContent: 'center',
    paddingHorizontal: 16,
    borderRadius: Radius.pill,
    backgroundColor: ON_DARK.fill,
  },
  dimmed: { opacity: 0.5 },
  buttonText: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: ON_DARK.ink },
  delete: {
    fontFamily: Font.medium,
    fontSize: 15,
    lineHeight: 21,
    color: DARK.danger,
    textAlign: 'center',
  },
}));
