/*
 * Provides the pieces that the two ISBN sheets are built from, from headings and status lines to
 * the fields for names, volumes and ownership. The fields keep no values of their own: they show
 * what the sheet's form object holds and report changes through its setters. While the form is
 * sending, the name, the volume list and the ownership buttons are all locked, so the screen keeps
 * matching what was sent.
 */
import { type ReactNode } from 'react';
import { ActivityIndicator, Pressable, View } from 'react-native';

import { useMyPerms } from '@/api/access';
import { Limits } from '@/constants/limits';
import { asChosen } from '@/platform/as-chosen';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { TitleFields } from '../titles/title-fields';
import { type Ownership } from './prefill';
import { type IsbnForm } from './use-isbn-form';

/**
 * The heading text takes up the free width, which pushes `beside` to the right end of the row.
 */
export const Heading = ({ children, beside }: { children: string; beside?: ReactNode }) => {
  const s = useStyles();
  return (
    <View style={s.headingRow}>
      <Text accessibilityRole="header" style={s.heading}>
        {children}
      </Text>
      {beside}
    </View>
  );
};

export const Hint = ({ children }: { children: string }) => (
  <Text style={useStyles().hint}>{children}</Text>
);

/** What the service is doing or has found. */
export function StatusLine({ busy = false, children }: { busy?: boolean; children: string }) {
  const s = useStyles();
  const { accent } = useColors();
  // The polite live region makes Android's screen reader announce a changed text once it has
  // finished speaking, so users hear when the check ends with a note.
  return (
    <View style={s.status}>
      {busy && <ActivityIndicator size="small" color={accent} />}
      <Text accessibilityLiveRegion="polite" style={s.statusText}>
        {children}
      </Text>
    </View>
  );
}

export const Box = ({ children }: { children: ReactNode }) => (
  <View style={useStyles().box}>{children}</View>
);

interface NameFieldProps {
  /**
   * Supplies the text, its setter and the lock while sending.
   */
  form: IsbnForm;
  label: string;
  placeholder: string;
  autoFocus?: boolean;
}

/**
 * The label is both drawn above the field and handed to it. `form.name` holds the text as typed,
 * so spaces at the ends are still in it; the sheets trim it before they use it.
 */
export const NameField = ({ form, label, ...field }: NameFieldProps) => (
  <>
    <Text style={useStyles().label}>{label}</Text>
    <TextField
      label={label}
      {...field}
      maxLength={Limits.bookTitle}
      returnKeyType="done"
      readOnly={form.sending}
      value={form.name}
      onChangeText={form.setName}
    />
  </>
);

/**
 * Without an ISBN the row and its label stay and only the value is blank. The ISBN is selectable
 * so that it can be copied.
 */
export function IsbnLine({ isbn, tag }: { isbn: string | null | undefined; tag?: string }) {
  const { setIsbn: t } = useStrings();
  const s = useStyles();
  return (
    <View style={s.isbnRow}>
      <Text style={s.label}>{t.isbnLabel}</Text>
      <Text selectable style={s.isbn}>
        {isbn ?? ''}
      </Text>
      {!!tag && <Text style={s.tag}>{tag}</Text>}
    </View>
  );
}

/** The set's volumes from the second on, and whether the family has them. */
export function OtherVolumes({ form, onlyThis }: { form: IsbnForm; onlyThis: string }) {
  const { setIsbn: t } = useStrings();
  // Numbers start at 2 because volume 1 is shown or named elsewhere in the sheet: index 0 gives
  // "2", index 3 gives "5". The hint that these titles are optional waits for the check to end,
  // since its answer may still fill the rows, and it goes once `form.others` has an entry.
  return (
    <>
      <TitleFields
        list={form.list}
        numberOf={(_, at) => String(at + 2)}
        placeholder={t.rowPh}
        addLabel={t.addRow}
        keeps={1}
        disabled={form.sending}
      />
      {!form.checking && form.others.length === 0 && <Hint>{t.othersOptional}</Hint>}
      <OwnershipChoice
        value={form.have}
        onlyThis={onlyThis}
        disabled={form.sending}
        onChange={form.setHave}
      />
    </>
  );
}

interface OwnershipChoiceProps {
  /**
   * The current answer. A press shows only after the parent passes the new value back in.
   */
  value: Ownership;
  /**
   * The finished label of the second button, not a flag.
   */
  onlyThis: string;
  disabled: boolean;
  /**
   * Runs on every press, even if that choice is already the current one.
   */
  onChange: (have: Ownership) => void;
}

/**
 * Asks whether the family has the whole set or only this book. Left out for users who may not
 * change the shelf.
 */
export function OwnershipChoice({ value, onlyThis, disabled, onChange }: OwnershipChoiceProps) {
  const { setIsbn: t } = useStrings();
  const s = useStyles();
  // All hooks run before this return, so their order stays the same if the permission changes
  // while the sheet is open. Only the question disappears: the sheets still send `form.have` with
  // whatever value it holds.
  if (!useMyPerms().inventory) return null;
  // `as const` keeps 'all' and 'this' as literal types; as plain strings they wouldn't fit
  // `onChange`.
  return (
    <>
      <Heading>{t.haveLabel}</Heading>
      <View style={s.segments}>
        {(
          [
            ['all', t.haveAll],
            ['this', onlyThis],
          ] as const
        ).map(([have, label]) => (
          <Pressable
            key={have}
            accessibilityRole="button"
            {...asChosen(have === value)}
            disabled={disabled}
            onPress={() => onChange(have)}
            style={[s.segment, have === value && s.segmentChosen]}
          >
            <Text
              numberOfLines={2}
              style={[s.segmentLabel, have === value && s.segmentLabelChosen]}
            >
              {label}
            </Text>
          </Pressable>
        ))}
      </View>
    </>
  );
}

/**
 * `flex: 1` makes both segments equally wide whatever their labels. The chosen styles only
 * override colours and font, so they must come after the base styles in the arrays. `overflow:
 * 'hidden'` on the tag is what makes iOS clip a text's background to its round corners.
 */
const useStyles = themedStyles((c) => ({
  headingRow: {
    minHeight: 32,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    marginTop: 20,
    marginBottom: 8,
  },
  heading: { flex: 1, fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  label: { fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: c.ink3 },
  hint: { marginTop: 10, fontFamily: Font.regular, fontSize: 12, lineHeight: 18, color: c.ink3 },
  status: { flexDirection: 'row', alignItems: 'center', gap: 9, marginTop: 6, marginBottom: 10 },
  statusText: { flex: 1, fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink2 },
  box: {
    gap: 8,
    marginTop: 10,
    padding: 14,
    borderRadius: Radius.inner,
    backgroundColor: c.surface,
  },
  isbnRow: { flexDirection: 'row', alignItems: 'center', gap: 10, marginTop: 4 },
  isbn: {
    flex: 1,
    fontFamily: Font.medium,
    fontSize: 14,
    lineHeight: 20,
    fontVariant: ['tabular-nums'],
    color: c.ink,
  },
  tag: {
    paddingHorizontal: 9,
    paddingVertical: 3,
    borderRadius: Radius.pill,
    overflow: 'hidden',
    fontFamily: Font.medium,
    fontSize: 11,
    lineHeight: 16,
    backgroundColor: c.tint,
    color: c.tintInk,
  },
  segments: { flexDirection: 'row', gap: 8 },
  segment: {
    flex: 1,
    minHeight: 48,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 12,
    paddingVertical: 8,
    borderRadius: Radius.inner,
    backgroundColor: c.surface,
  },
  segmentChosen: { backgroundColor: c.ink },
  segmentLabel: {
    textAlign: 'center',
    fontFamily: Font.medium,
    fontSize: 14,
    lineHeight: 19,
    color: c.ink2,
  },
  segmentLabelChosen: { fontFamily: Font.semibold, color: c.onInk },
}));
