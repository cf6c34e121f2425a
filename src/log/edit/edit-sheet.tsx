/*
 * Corrects one reading log in a bottom sheet, from which it can also be deleted or its book
 * opened. EditLogSheet remembers the last log so that the sheet keeps its content while closing,
 * and remounts OneLog for each opening so that the form starts afresh. OneLog owns the form, and
 * the fields below it report partial changes through `change`. Saving turns the form into a patch
 * by the rules of edit-rules, stores only the differences and then reports the result to onSaved.
 */
import { type ReactNode, useState } from 'react';
import { Pressable, View } from 'react-native';

import { type FamilyMember, memberSignature } from '@/api/family-members';
import { Limits } from '@/constants/limits';
import { localDate, parseDay } from '@/lib/day';
import { useAction } from '@/lib/use-action';
import { useLoad } from '@/lib/use-load';
import { wholeNumber } from '@/lib/whole-number';
import { type Book, getBook } from '@/store/books';
import { type Child } from '@/store/children';
import { type ListedLog, type ReadingMode, updateReadingLog } from '@/store/reading-logs';
import { listVolumes } from '@/store/sets';
import { useBookId } from '@/sync/use-book-id';
import { BottomSheet } from '@/ui/bottom-sheet';
import { CoverThumb } from '@/ui/cover-thumb';
import { dismissKeyboard } from '@/ui/dismiss-keyboard';
import { FilterChip } from '@/ui/filter-chip';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useAfterSheet } from '@/ui/use-after-sheet';
import { useStrings, useUiLang } from '@/ui/use-strings';

import { clockText } from '../entry/log-draft';
import { WhenPicker } from '../entry/when-picker';
import { useVolumeReads } from '../volumes/use-volume-reads';
import { VolumePicker } from '../volumes/volume-picker';
import {
  changesOf,
  type EditRights,
  formOf,
  isLocked,
  leavesStreak,
  type LogForm,
  patchOf,
  type Reader,
  setOf,
} from './edit-rules';

/** The log as it is after the correction. */
export interface SavedLog {
  /**
   * The book that the log was moved to, or else its present book.
   */
  bookId: string;
  /**
   * Empty if the log was moved to a book that cannot be found.
   */
  title: string;
  read_at: string;
  duration_min: number | null;
  mode: ReadingMode | null;
  child_id: string | null;
}

interface EditSheetProps {
  /** The log to correct; null closes the sheet. */
  log: ListedLog | null;
  /**
   * The children that a reading can belong to, not React children. With an empty list the choice
   * is left out.
   */
  children: readonly Child[];
  members: FamilyMember[];
  /** Readers who are no members, by the names that were typed lately. */
  recentNames: string[];
  rights: EditRights;
  /**
   * Closing is up to the owner, who has to set `log` to null. Saving calls only onSaved, not this.
   */
  onClose: () => void;
  onSaved: (saved: SavedLog) => void;
  /**
   * Called with the log after onClose, once the sheet is gone; the same goes for onOpenBook.
   */
  onDelete: (log: ListedLog) => void;
  onOpenBook: (bookId: string) => void;
}

/** Corrects one reading. */
export function EditLogSheet({ log, ...props }: EditSheetProps) {
  // `now` is the prop as last seen, `last` the latest log that was not null, and `turn` grows with
  // each opening.
  const [opened, setOpened] = useState({ now: log, last: log, turn: 0 });
  // Setting state while rendering makes React render again at once with the new values. The
  // comparison is what ends this; without it the component would render forever.
  if (log !== opened.now) {
    // A fresh object for the same log is no new opening, so what has been typed stays. After
    // closing, `now` is null, so the same log opened again does count.
    const opens = log && log.id !== opened.now?.id;
    // Going from null to a log makes turn 1; closing keeps that log and turn 1; opening it again
    // makes turn 2.
    setOpened({ now: log, last: log ?? opened.last, turn: opened.turn + (opens ? 1 : 0) });
  }
  return (
    opened.last && <OneLog key={opened.turn} {...props} log={opened.last} visible={log !== null} />
  );
}

type OneLogProps = Omit<EditSheetProps, 'log'> & { log: ListedLog; visible: boolean };

/**
 * A log on neither a set nor a volume gives an empty list, which hides the picker and makes
 * patchOf leave the book alone.
 */
async function loadVolumes(log: ListedLog): Promise<Book[]> {
  const setId = setOf(log);
  return setId ? listVolumes(setId) : [];
}

function OneLog(props: OneLogProps) {
  const { log, visible, members, rights, onClose } = props;
  const t = useStrings();
  // The log fills the form only on mounting. If the log is reloaded while the sheet is open, the
  // user's changes are not overwritten.
  const [form, setForm] = useState(() => formOf(log, members));
  // Merging into the previous state lets several changes in one event add up instead of replacing
  // each other.
  const change = (part: Partial<LogForm>) => setForm((was) => ({ ...was, ...part }));
  // A sync can give a book another id, so the link and the saved result use this one instead of
  // log.book_id.
  const bookId = useBookId(log.book_id);
  // The list is empty until it has loaded. A save before that goes without hasVolumes, so the log
  // stays with its book.
  const volumes = useLoad(() => loadVolumes(log), log.id).data ?? [];
  // The reads follow the child chosen in the form, not the one stored in the log.
  const reads = useVolumeReads(volumes, form.childId);

  const save = useAction(async () => {
    const patch = patchOf(form, log, { ...rights, members, hasVolumes: volumes.length > 0 });
    // Only differing fields are written, and a time within the same minute does not count as one,
    // so the stored seconds survive.
    await updateReadingLog(log.id, changesOf(patch, log));
    // patchOf adds book_id only if the book differs, and never for a child, so the key may be
    // missing.
    const moved = 'book_id' in patch ? patch.book_id : undefined;
    // The owner gets the whole patch, not just the changes, so time, minutes, mode and child are
    // there even if nothing was altered.
    props.onSaved({
      ...patch,
      bookId: moved ?? bookId,
      title: moved ? await titleOf(moved, volumes) : log.title,
    });
  });

  const after = useAfterSheet();
  // Closes the sheet first and goes on to `then` afterwards. The follow-up is registered before
  // onClose, so that it is already waiting when the sheet reports that it has closed.
  const leaveTo = (then: () => void) => {
    // Deleting the log or opening its book has to wait until a running save is done.
    if (save.busy) return;
    after.then(then);
    onClose();
  };
  return (
    <BottomSheet
      visible={visible}
      onClose={onClose}
      onClosed={after.onClosed}
      scroll
      avoidKeyboard
      action={{ label: t.common.save, icon: 'check', busy: save.busy, onPress: save.run }}
      dismiss={{ label: t.common.cancel, onPress: () => !save.busy && onClose() }}
      secondary={{
        label: t.logsPage.deleteLog,
        tone: 'danger',
        onPress: () => leaveTo(() => props.onDelete(log)),
      }}
    >
      <Head log={log} onOpen={() => leaveTo(() => props.onOpenBook(bookId))} />
      {volumes.length > 0 && !rights.isChild && (
        <VolumePicker
          single
          volumes={volumes}
          reads={reads}
          picks={form.volumeId ? [form.volumeId] : []}
          onToggle={(id) => change({ volumeId: id === form.volumeId ? null : id })}
        />
      )}
      <Fields {...props} form={form} change={change} />
    </BottomSheet>
  );
}

/**
 * A chosen volume is found in the loaded list; for another book, such as the set itself, the store
 * is asked.
 */
const titleOf = async (bookId: string, volumes: Book[]): Promise<string> =>
  (volumes.find(({ id }) => id === bookId) ?? (await getBook(bookId)))?.title ?? '';

/**
 * Shows the book as the log has it, even while another volume is picked in the form.
 */
function Head({ log, onOpen }: { log: ListedLog; onOpen: () => void }) {
  const s = useStyles();
  const { openBook } = useStrings().logsPage;
  return (
    <View style={s.head}>
      <CoverThumb uri={log.cover_url} title={log.title} width={40} radius={6} />
      <View style={s.headTexts}>
        <Text accessibilityRole="header" numberOfLines={2} style={s.title}>
          {log.title}
        </Text>
        <Pressable accessibilityRole="link" hitSlop={8} onPress={onOpen}>
          <Text style={s.link}>{`${openBook} ›`}</Text>
        </Pressable>
      </View>
    </View>
  );
}

interface FieldsProps extends OneLogProps {
  form: LogForm;
  change: (part: Partial<LogForm>) => void;
}

/**
 * A child sees only time, minutes and page. This matches patchOf, which for a child takes mode and
 * child from the log and leaves out the reader.
 */
function Fields(props: FieldsProps) {
  const { log, rights, form, change, children } = props;
  const s = useStyles();
  const { logsPage: t } = useStrings();
  // Held here and not in WhenFields, so that focusing the minutes or the page can close an open
  // picker.
  const [picker, setPicker] = useState<'date' | 'time' | null>(null);
  const locked = isLocked(rights);
  // Zero stands for a log without minutes. When locked, there is then nothing to lower, and the
  // field cannot be edited.
  const had = log.duration_min ?? 0;
  // For a locked log of 25 minutes, typing 40 puts 25 into the field, while 10 stays. The field
  // may also be emptied on the way to another number; if it is saved empty, patchOf keeps the 25.
  const typeMinutes = (text: string) =>
    change({ minutes: locked && (wholeNumber(text) ?? 0) > had ? String(had) : text });
  return (
    <>
      <WhenFields {...props} picker={picker} setPicker={setPicker} locked={locked} />
      {!locked && leavesStreak(form, log) && <Text style={s.hint}>{t.outOfStreak}</Text>}
      <Field label={locked ? t.fieldDurationChild : t.fieldDuration}>
        <TextField
          label={locked ? t.fieldDurationChild : t.fieldDuration}
          keyboardType="number-pad"
          maxLength={4}
          editable={!locked || had > 0}
          value={form.minutes}
          onChangeText={typeMinutes}
          onFocus={() => setPicker(null)}
          style={locked && !had && s.dimmed}
        />
        {locked && <Text style={s.hint}>{t.durationCapChild}</Text>}
      </Field>
      <Field label={t.fieldPage}>
        <TextField
          label={t.fieldPage}
          keyboardType="number-pad"
          value={form.page}
          onChangeText={(page) => change({ page })}
          onFocus={() => setPicker(null)}
        />
      </Field>
      {!rights.isChild && (
        <>
          {children.length > 0 && (
            <Field label={t.fieldChild}>
              <Chips
                of={[...children, { id: null, name: t.childUnset }]}
                isActive={({ id }) => id === form.childId}
                onPress={({ id }) => change({ childId: id })}
              />
            </Field>
          )}
          <Field label={t.fieldMode}>
            <Chips
              of={[
                { id: 'together', name: t.modeTogether } as const,
                { id: 'solo', name: t.modeSolo } as const,
              ]}
              isActive={({ id }) => id === form.mode}
              onPress={({ id }) => change({ mode: id === form.mode ? null : id })}
            />
          </Field>
          {rights.canEditReader && form.mode !== 'solo' && <ReaderField {...props} />}
        </>
      )}
    </>
  );
}

interface WhenFieldsProps extends FieldsProps {
  picker: 'date' | 'time' | null;
  setPicker: (picker: 'date' | 'time' | null) => void;
  locked: boolean;
}

/**
 * Two buttons show the day and the time, and the picker for the pressed one opens below them. Both
 * change the same `when`, so the picker always starts from the full date.
 */
function WhenFields({ log, form, change, picker, setPicker, locked }: WhenFieldsProps) {
  const s = useStyles();
  const lang = useUiLang();
  const { logsPage: t } = useStrings();
  const { when } = form;
  // Taken once on mounting, so the range does not shift under an open picker as time passes.
  const [bounds] = useState(() => boundsOf(log));
  // getMonth counts from 0, hence the 1 that is added.
  const dateText = t.dateValue(when.getFullYear(), when.getMonth() + 1, when.getDate());
  const fields = [
    { kind: 'date', label: t.fieldDate, text: dateText, style: s.dateField },
    { kind: 'time', label: t.fieldTime, text: clockText(when), style: s.timeField },
  ] as const;
  return (
    <>
      <View style={s.whenRow}>
        {fields.map(({ kind, label, text, style }) => (
          <View key={kind} style={style}>
            <Text style={s.label}>{label}</Text>
            <Pressable
              accessibilityRole="button"
              accessibilityLabel={`${label} ${text}`}
              aria-expanded={picker === kind}
              disabled={locked}
              onPress={() => {
                // Keyboard and picker take turns: opening a picker puts the keyboard away, and
                // focusing a text field closes the picker.
                dismissKeyboard();
                // A second press on the same field closes its picker; a press on the other one
                // switches, and the key then mounts a new picker.
                setPicker(picker === kind ? null : kind);
              }}
              style={[s.when, picker === kind && s.openWhen, locked && s.dimmed]}
            >
              <Text numberOfLines={1} style={s.whenText}>
                {text}
              </Text>
            </Pressable>
          </View>
        ))}
      </View>
      {picker && (
        <WhenPicker
          key={picker}
          kind={picker}
          when={when}
          {...bounds}
          lang={lang}
          onChange={(next) => change({ when: next })}
        />
      )}
    </>
  );
}

/** The days to choose from: the last ten years, and in any case the log's own day. */
function boundsOf(log: ListedLog): { min: Date; max: Date } {
  const own = parseDay(log.read_at);
  const now = new Date();
  const past = parseDay(localDate());
  // On 29 February this gives 1 March, since the year ten years earlier has no such day.
  past.setFullYear(past.getFullYear() - 10);
  // A log from twelve years ago moves the lower end to its own day, and one dated ahead of now
  // moves the upper end. Otherwise the current value would lie outside the range.
  return { min: own < past ? own : past, max: own > now ? own : now };
}

/**
 * Offers the active members, the names typed lately, and a chip for anybody else. The text field
 * appears as soon as the reader is a name and not a member, also after a recent name was pressed,
 * so that it can be altered.
 */
function ReaderField({ members, recentNames, form, change }: FieldsProps) {
  const s = useStyles();
  const { logsPage: t } = useStrings();
  const { reader } = form;
  // True only after the last chip was pressed. A sheet that opens with a typed name therefore does
  // not bring up the keyboard.
  const [writes, setWrites] = useState(false);
  const typed = 'name' in reader ? reader.name : null;
  // With "Grandma" among the recent names, typing "Grand" lights the last chip, and completing it
  // to "Grandma" lights that name instead. An empty name also counts as other.
  const isOther = typed !== null && !recentNames.includes(typed.trim());
  // The ids serve as React keys. The prefix keeps a typed name such as "other" apart from the id
  // of the last chip.
  const choices: { id: string; name: string; reader: Reader; active: boolean }[] = [
    ...members
      .filter(({ membership_status: status }) => status === 'active')
      .map((member) => ({
        id: member.id,
        name: memberSignature(member) ?? '—',
        reader: { memberId: member.id },
        active: 'memberId' in reader && reader.memberId === member.id,
      })),
    ...recentNames.map((name) => ({
      id: `name ${name}`,
      name,
      reader: { name },
      active: typed?.trim() === name,
    })),
    { id: 'other', name: t.readerOther, reader: { name: '' }, active: isOther },
  ];
  return (
    <Field label={t.fieldReader}>
      <Chips
        of={choices}
        isActive={({ active }) => active}
        onPress={(choice) => {
          // Pressing the last chip also empties the name. If it stays blank, signaturePatch
          // changes nothing and the log keeps its reader.
          setWrites(choice.id === 'other');
          change({ reader: choice.reader });
        }}
      />
      {typed !== null && (
        <TextField
          label={t.readerNamePlaceholder}
          placeholder={t.readerNamePlaceholder}
          maxLength={Limits.readerName}
          // The focus also brings the field into sight.
          autoFocus={writes}
          value={typed}
          onChangeText={(name) => change({ reader: { name } })}
          style={s.readerName}
        />
      )}
    </Field>
  );
}

/**
 * The label is both shown and given to the group, so a screen reader can tell what the chips
 * inside belong to.
 */
const Field = ({ label, children }: { label: string; children: ReactNode }) => {
  const s = useStyles();
  return (
    <View role="group" aria-label={label} style={s.field}>
      <Text style={s.label}>{label}</Text>
      {children}
    </View>
  );
};

interface ChipsProps<T> {
  of: T[];
  isActive: (item: T) => boolean;
  /**
   * Called for an active chip as well; the mode chips use that to clear the mode.
   */
  onPress: (item: T) => void;
}

/**
 * The id may be null so that "no child" can be a choice like the others. It also serves as the
 * key, so ids must differ within a list.
 */
function Chips<T extends { id: string | null; name: string }>({
  of,
  isActive,
  onPress,
}: ChipsProps<T>) {
  const s = useStyles();
  return (
    <View style={s.chips}>
      {of.map((item) => (
        <FilterChip
          key={item.id}
          label={item.name}
          active={isActive(item)}
          onPress={() => onPress(item)}
        />
      ))}
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  head: { flexDirection: 'row', alignItems: 'center', gap: 14, marginBottom: 6 },
  headTexts: { flex: 1, gap: 3 },
  title: { fontFamily: Font.bold, fontSize: 18, lineHeight: 24, color: c.ink },
  link: { fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: c.accentText },
  whenRow: { flexDirection: 'row', gap: 10, marginTop: 12 },
  dateField: { flex: 3, gap: 8 },
  timeField: { flex: 2, gap: 8 },
  when: {
    minHeight: 52,
    paddingHorizontal: 16,
    justifyContent: 'center',
    borderRadius: Radius.inner,
    borderWidth: 1,
    borderColor: c.hairline,
    backgroundColor: c.surface,
  },
  openWhen: { borderColor: c.accent },
  whenText: { fontFamily: Font.medium, fontSize: 16, color: c.ink },
  dimmed: { opacity: 0.5 },
  field: { marginTop: 16, gap: 8 },
  label: { fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: c.ink3 },
  hint: { marginTop: 6, fontFamily: Font.regular, fontSize: 13, lineHeight: 18, color: c.ink3 },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  readerName: { marginTop: 4 },
}));
