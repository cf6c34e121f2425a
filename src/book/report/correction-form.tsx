/*
 * Draws the form in which the user ticks the wrong fields of a book and gives the right values, by
 * photo or by hand. The ticks, typed texts, flag and open folds live in the CorrectionState passed
 * in, not here, and each edit goes back through change. CorrectionForm lays out the photo part and
 * the folds, and passes its props on to one FieldRow per field.
 */
import { type ReactNode } from 'react';
import { Pressable, View } from 'react-native';

import { TEXT_LANGUAGES } from '@/constants/text-languages';
import { looksLikeSetTitle } from '@/lib/book-title';
import { GoalChip } from '@/ui/goal-chip';
import { SheetError } from '@/ui/sheet-error';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import {
  BASIC_FIELDS,
  type BookField,
  FIELD_LENGTHS,
  isPublicationField,
  PUBLICATION_FIELDS,
} from './correction';
import { MOST_EVIDENCE } from './evidence-photo';
import { PhotoButton, PhotoTileButton, PhotoTiles } from './evidence-photos';
import { type CorrectionState } from './use-correction';

/**
 * Null stands for a value that the book lacks. The key type demands an entry for each BookField,
 * so a new field has to be added wherever such an object is built.
 */
export type BookValues = Record<BookField, string | number | null>;

interface CorrectionFormProps {
  form: CorrectionState;
  /**
   * Without it, each row says that its value isn't set.
   */
  current?: BookValues;
  /**
   * The hint about sets, under the title field, appears only if this is given.
   */
  onLooksLikeSet?: () => void;
}

/** The right values, read from the copyright page or typed by hand. */
export function CorrectionForm(props: CorrectionFormProps) {
  const { change, photos, addPhoto, removePhoto, entries } = props.form;
  const { ticked, showsFields, showsPublication } = entries;
  const s = useStyles();
  const { reportModal: t } = useStrings();
  // Counts the ticks inside the publication group alone. While that fold is closed, its aside
  // tells of them, so a ticked field can't go unnoticed in there.
  const inPublication = ticked.filter(isPublicationField).length;
  const aside = inPublication > 0 ? t.pubPicked(inPublication) : t.pubSummary;
  // Built ahead of the layout because it is used in two places: on its own if there is no photo
  // part, and otherwise inside the fold for typing by hand.
  const fields = (
    <>
      <Text style={s.group}>{t.groupBasic}</Text>
      {BASIC_FIELDS.map((field) => (
        <FieldRow key={field} field={field} {...props} />
      ))}
      <Fold
        label={t.groupPub}
        aside={showsPublication ? null : aside}
        isOpen={showsPublication}
        onPress={() => change({ showsPublication: !showsPublication })}
      >
        {PUBLICATION_FIELDS.map((field) => (
          <FieldRow key={field} field={field} {...props} />
        ))}
      </Fold>
    </>
  );
  // A missing list means that the form has no photo part. An empty list is truthy, so it passes
  // and gets the two large buttons for a first photo.
  if (!photos) return <View>{fields}</View>;
  return (
    <View style={s.form}>
      <Text style={s.section}>
        {t.photoTitle}
        <Text style={s.count}>{`  ${photos.length}/${MOST_EVIDENCE}`}</Text>
      </Text>
      {photos.length === 0 ? (
        <View style={s.buttons}>
          <PhotoButton from="camera" label={t.evidenceBtn} onPress={() => addPhoto('camera')} />
          <PhotoButton from="library" label={t.evidencePick} onPress={() => addPhoto('library')} />
        </View>
      ) : (
        <PhotoTiles photos={photos} removeLabel={t.evidenceRemove} onRemove={removePhoto}>
          {photos.length < MOST_EVIDENCE && (
            <>
              <PhotoTileButton
                from="camera"
                label={t.evidenceMore}
                onPress={() => addPhoto('camera')}
              />
              <PhotoTileButton
                from="library"
                label={t.evidenceMorePick}
                onPress={() => addPhoto('library')}
              />
            </>
          )}
        </PhotoTiles>
      )}
      <Text style={s.hint}>{ticked.length > 0 ? t.evidenceHintShot : t.evidenceHint}</Text>

      <Fold
        label={t.fillByHand}
        aside={ticked.length > 0 ? t.pubPicked(ticked.length) : null}
        isOpen={showsFields}
        onPress={() => change({ showsFields: !showsFields })}
      >
        {fields}
      </Fold>
    </View>
  );
}

interface FoldProps {
  label: string;
  /**
   * Null leaves the text empty, but the element stays, and its flex keeps the arrow at the right
   * edge.
   */
  aside: string | null;
  isOpen: boolean;
  onPress: () => void;
  children: ReactNode;
}

/**
 * The children are mounted only while the fold is open. Closing it loses no input, since what was
 * typed is held in the form's state.
 */
function Fold({ label, aside, isOpen, onPress, children }: FoldProps) {
  const s = useStyles();
  const c = useColors();
  return (
    <View>
      <Pressable accessibilityRole="button" aria-expanded={isOpen} onPress={onPress} style={s.fold}>
        <Text style={s.foldText}>{label}</Text>
        <Text numberOfLines={1} style={s.aside}>
          {aside}
        </Text>
        <MIcon name={isOpen ? 'expandLess' : 'expandMore'} size={20} color={c.chevron} />
      </Pressable>
      {isOpen && children}
    </View>
  );
}

/**
 * One field with its tick, its known value and, while it is ticked, the input for the right one.
 * Unticking hides the input but doesn't touch the typed text, so the row passes on no deletion.
 */
function FieldRow(props: CorrectionFormProps & { field: BookField }) {
  const { field, form, current, onLooksLikeSet } = props;
  const { change, photos } = form;
  const { ticked, typed, flagged } = form.entries;
  const s = useStyles();
  const c = useColors();
  const { reportModal: t, setIsbn, byHand } = useStrings();
  const isTicked = ticked.includes(field);
  // There is one flag for the whole form, so at most one row shows an error.
  const isFlagged = field === flagged;
  const value = typed[field] ?? '';
  // Widened to string keys, because the known language is an arbitrary string and a field may lack
  // a hint. The fallbacks below catch a lookup that finds nothing.
  const languages: Record<string, string> = t.langValues;
  const hints: Record<string, string> = t.fieldHints;

  const known = current?.[field];
  // A language code is shown by its name, or as it stands if it has none. An empty text or 0
  // counts as not set, as null does.
  const shown = known && (field === 'language_of_text' ? (languages[known] ?? known) : known);
  // Clears the flag whichever field it marks, so a change of the ticks also removes an error in
  // another row.
  const toggle = () =>
    change({
      ticked: isTicked ? ticked.filter((one) => one !== field) : [...ticked, field],
      flagged: null,
    });
  // The flag goes only if it marks this field and the text holds more than blanks: "  " trims to
  // "" and keeps the error, while "12" clears it.
  const type = (text: string) =>
    change({
      typed: { ...typed, [field]: text },
      flagged: isFlagged && text.trim() ? null : flagged,
    });
  // A language is picked from chips, so it can only be one of TEXT_LANGUAGES. Tapping the active
  // chip sends an empty text through type, which clears the value but leaves the field ticked.
  const isLanguage = field === 'language_of_text';
  // The known value is struck through once its field is ticked, as it is to be replaced. The text
  // for a missing value is never struck.
  return (
    <View style={s.field}>
      <Pressable
        accessibilityRole="checkbox"
        aria-checked={isTicked}
        onPress={toggle}
        style={s.fieldHead}
      >
        <MIcon
          name={isTicked ? 'checkBox' : 'checkBoxOutlineBlank'}
          filled={isTicked}
          size={22}
          color={isTicked ? c.accent : c.dotOff}
        />
        <Text style={[s.name, isFlagged && s.bad]}>{t.fields[field]}</Text>
        <Text
          numberOfLines={1}
          style={[s.known, !shown && s.unset, !!shown && isTicked && s.struck]}
        >
          {shown || t.notSet}
        </Text>
      </Pressable>
      {isTicked && (
        <View style={s.fieldBody}>
          {isLanguage ? (
            <View style={s.languages}>
              {TEXT_LANGUAGES.map((language) => (
                <GoalChip
                  key={language}
                  onCard
                  label={languages[language]!}
                  active={language === value}
                  onPress={() => type(language === value ? '' : language)}
                />
              ))}
            </View>
          ) : (
            <TextField
              label={t.fields[field]}
              placeholder={hints[field] ?? t.valuePh}
              maxLength={FIELD_LENGTHS[field]}
              keyboardType={field === 'pages' ? 'number-pad' : 'default'}
              value={value}
              onChangeText={type}
              style={isFlagged && { borderColor: c.danger }}
            />
          )}
          {!!photos?.length && (
            <Text style={s.hint}>{isLanguage ? t.langFromBody : t.readFromPhotoState}</Text>
          )}
          {field === 'title' && onLooksLikeSet && looksLikeSetTitle(value) && (
            <Text accessibilityRole="button" style={s.hint} onPress={onLooksLikeSet}>
              {`${setIsbn.reportHint} `}
              <Text style={s.link}>{setIsbn.reportLink}</Text>
            </Text>
          )}
          {isFlagged && (
            <SheetError>
              {isLanguage ? t.needLang : photos ? t.needValue : byHand.correctDesc}
            </SheetError>
          )}
        </View>
      )}
    </View>
  );
}

/**
 * count and link style a text nested in another, from which they inherit size and line height, so
 * they set only font and colour.
 */
const useStyles = themedStyles((c) => ({
  form: { gap: 10 },
  section: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.ink },
  count: { fontFamily: Font.regular, color: c.ink3 },
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  hint: { fontFamily: Font.regular, fontSize: 12, lineHeight: 18, color: c.ink3 },
  fold: { minHeight: 48, flexDirection: 'row', alignItems: 'center', gap: 10 },
  foldText: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.ink },
  aside: {
    flex: 1,
    textAlign: 'right',
    fontFamily: Font.regular,
    fontSize: 12,
    lineHeight: 17,
    color: c.ink3,
  },
  group: { marginBottom: 4, fontFamily: Font.medium, fontSize: 12, lineHeight: 17, color: c.ink3 },
  field: { marginBottom: 8, borderRadius: Radius.inner, backgroundColor: c.surface },
  fieldHead: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingHorizontal: 14,
  },
  name: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.ink },
  known: {
    flex: 1,
    textAlign: 'right',
    fontFamily: Font.regular,
    fontSize: 13,
    lineHeight: 18,
    color: c.ink2,
  },
  unset: { color: c.inkFaint },
  struck: { textDecorationLine: 'line-through', color: c.ink3 },
  bad: { color: c.danger },
  fieldBody: { gap: 8, paddingHorizontal: 14, paddingBottom: 14 },
  languages: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
  link: { fontFamily: Font.semibold, color: c.accentText },
}));
