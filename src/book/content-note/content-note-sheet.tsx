/*
 * Shows a form in which a parent tags a book's content, with optional details, a remark and a
 * photo. The whole form lives in one state object, which starts afresh whenever the sheet opens;
 * each field writes its own part through the same helper. Submitting checks that a tag was chosen,
 * tidies the texts and passes the report and the remark to the caller, who closes the sheet. The
 * photo arrives asynchronously, so a counter of openings ties it to the sheet that asked for it.
 */
import { type ReactNode, useRef, useState } from 'react';
import { Pressable, View } from 'react-native';

import {
  CONTENT_HOWS,
  CONTENT_SCOPES,
  CONTENT_TAGS,
  type ContentHow,
  type ContentScope,
  type ContentTag,
} from '@/constants/content-notes';
import { Limits } from '@/constants/limits';
import { useOnOpen } from '@/lib/use-on-open';
import { BottomSheet } from '@/ui/bottom-sheet';
import { FilterChip } from '@/ui/filter-chip';
import { IconCamera } from '@/ui/icons';
import { SheetError } from '@/ui/sheet-error';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { pickEvidencePhoto } from '../report/evidence-photo';

/**
 * What the caller receives, apart from the remark. Only the tag is required; null stands for a
 * detail that was not given.
 */
interface ContentNoteReport {
  tag: ContentTag;
  how: ContentHow | null;
  scope: ContentScope | null;
  /**
   * Trimmed; null if the field was empty or held nothing but spaces.
   */
  where: string | null;
  photoBase64: string | null;
}

interface ContentNoteSheetProps {
  visible: boolean;
  onCancel: () => void;
  /** The caller closes the sheet. */
  onSubmit: (report: ContentNoteReport, note: string) => void;
}

/**
 * The blank form, also used as its type. The casts are needed because a bare null would give these
 * fields the type null, and no chosen value could then be stored in them.
 */
const EMPTY = {
  tag: null as ContentTag | null,
  how: null as ContentHow | null,
  scope: null as ContentScope | null,
  where: '',
  note: '',
  photo: null as string | null,
};

/** A parent says what others may want to know of a book's content. */
export function ContentNoteSheet({ visible, onCancel, onSubmit }: ContentNoteSheetProps) {
  const strings = useStrings();
  const { common, contentTags, contentHow, contentScope } = strings;
  const t = strings.contentNotes.report;
  const s = useStyles();
  const c = useColors();
  const [form, setForm] = useState(EMPTY);
  const [error, setError] = useState<string | null>(null);
  // Counts the openings. It is a ref because the running photo request must read the latest number
  // after its await, where a state value would still be the one from its own render.
  const opening = useRef(0);
  // The sheet component can stay mounted between two notes, so the last note's entries and error
  // have to be cleared by hand.
  useOnOpen(visible, () => {
    opening.current += 1;
    setForm(EMPTY);
    setError(null);
  });
  // Builds on the latest form rather than on the one of this render, so a photo that arrives late
  // does not undo what was typed in the meantime.
  const change = (part: Partial<typeof EMPTY>) => setForm((was) => ({ ...was, ...part }));

  const submit = () => {
    const { tag, how, scope, where, note, photo } = form;
    // Without a tag nothing is sent, and the message appears at the end of the sheet, which stays
    // open with its entries.
    if (!tag) return setError(t.needTag);
    // An empty place becomes null, whereas an empty remark is passed on as an empty string.
    const report = { tag, how, scope, where: where.trim() || null, photoBase64: photo };
    onSubmit(report, note.trim());
  };
  const snap = async () => {
    // If the request began in opening 1 and the sheet has since been opened again, the counter is
    // 2 and the result is dropped, errors included. If the sheet was merely closed, the number
    // still matches and the photo enters the form, but the next opening clears it.
    const mine = opening.current;
    setError(null);
    const photo = await pickEvidencePhoto('camera');
    // In a browser, the dialog for the photo can outlive the sheet. Its photo must not get into the
    // next note.
    if (!photo || mine !== opening.current) return;
    // A string is the photo itself; what remains after this line is an object with an error. A
    // missing camera permission gets its own message, other errors share a general one.
    if (typeof photo === 'string') return change({ photo });
    setError(
      photo.error === 'camera_perm' ? strings.needCameraPerm : strings.reportModal.evidenceFailed,
    );
  };

  return (
    <BottomSheet
      visible={visible}
      onClose={onCancel}
      avoidKeyboard
      scroll
      action={{ label: common.submit, icon: 'check', onPress: submit }}
      secondary={{ label: common.cancel, kind: 'dismiss', onPress: onCancel }}
    >
      <SheetTitle>{t.title}</SheetTitle>
      <Text style={s.desc}>{t.desc}</Text>
      <Section title={t.whichTag}>
        <View style={s.chips}>
          {CONTENT_TAGS.map((tag) => (
            <FilterChip
              key={tag}
              label={contentTags[tag]}
              active={form.tag === tag}
              onPress={() => change({ tag })}
            />
          ))}
        </View>
      </Section>
      <Section title={t.whereHead} optional>
        <TextField
          label={t.whereHead}
          placeholder={t.wherePh}
          value={form.where}
          onChangeText={(where) => change({ where })}
          maxLength={Limits.reportWhere}
        />
      </Section>
      <Section title={t.howHead} optional>
        <View style={s.chips}>
          {CONTENT_HOWS.map((how) => (
            <FilterChip
              key={how}
              label={contentHow[how]}
              active={form.how === how}
              onPress={() => change({ how: form.how === how ? null : how })}
            />
          ))}
        </View>
      </Section>
      <Section title={t.scopeHead} optional>
        <View style={s.chips}>
          {CONTENT_SCOPES.map((scope) => (
            <FilterChip
              key={scope}
              label={contentScope[scope]}
              active={form.scope === scope}
              onPress={() => change({ scope: form.scope === scope ? null : scope })}
            />
          ))}
        </View>
      </Section>
      <Section title={t.moreHead} optional>
        <View style={s.more}>
          <TextField
            label={t.moreHead}
            placeholder={t.remarkPh}
            value={form.note}
            onChangeText={(note) => change({ note })}
            maxLength={Limits.reportNote}
            multiline
            style={s.note}
          />
          <Pressable
            accessibilityRole="button"
            onPress={() => void snap()}
            style={[s.photo, !!form.photo && s.held]}
          >
            <IconCamera size={20} color={form.photo ? c.tintInk : c.ink3} />
            <Text style={[s.photoLabel, !!form.photo && s.heldLabel]}>
              {form.photo ? t.photoAdded : t.photoBtn}
            </Text>
          </Pressable>
        </View>
        <Text style={s.hint}>{t.photoHint}</Text>
      </Section>
      {!!error && <SheetError>{error}</SheetError>}
    </BottomSheet>
  );
}

interface SectionProps {
  title: string;
  optional?: boolean;
  children: ReactNode;
}

/**
 * A heading with its fields below. The word for optional is nested in the heading's Text, so that
 * it flows on the same line; only the tag's section goes without it.
 */
function Section({ title, optional = false, children }: SectionProps) {
  const s = useStyles();
  const t = useStrings().contentNotes.report;
  return (
    <View style={s.section}>
      <Text style={s.head}>
        {title}
        {optional && <Text style={s.optional}>{`  ${t.optional}`}</Text>}
      </Text>
      {children}
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  desc: { marginTop: 4, fontFamily: Font.regular, fontSize: 14, lineHeight: 21, color: c.ink3 },
  section: { gap: 9, marginTop: 18 },
  head: { fontFamily: Font.semibold, fontSize: 14.5, lineHeight: 21, color: c.ink },
  optional: { fontFamily: Font.regular, fontSize: 12.5, color: c.ink3 },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  more: { flexDirection: 'row', gap: 10 },
  note: { flex: 1, minHeight: 92 },
  photo: {
    width: 92,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    paddingHorizontal: 6,
    borderRadius: Radius.inner,
    borderWidth: 1.5,
    borderStyle: 'dashed',
    borderColor: c.chevron,
  },
  held: { borderColor: c.accent, backgroundColor: c.tint },
  photoLabel: {
    textAlign: 'center',
    fontFamily: Font.medium,
    fontSize: 12,
    lineHeight: 17,
    color: c.ink3,
  },
  heldLabel: { color: c.tintInk },
  hint: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
}));
