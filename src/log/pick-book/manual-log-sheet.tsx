/*
 * Lets a child log a reading without a timer, in two steps: choose a book, then enter day, minutes
 * and page. `ManualLogSheet` holds the state of both steps, and `picked` decides which one shows.
 * `Entry` sends back just the part that changed, which is merged into the entry. Numbers stay text
 * and the day stays a choice until `save`, which turns them into the values of the log. Each
 * opening starts from a clean state.
 */
import { useState } from 'react';
import { Pressable, View } from 'react-native';

import { addDays, localDate, parseDay, yesterday } from '@/lib/day';
import { useAction } from '@/lib/use-action';
import { useLoad } from '@/lib/use-load';
import { useOnOpen } from '@/lib/use-on-open';
import { wholeNumber } from '@/lib/whole-number';
import { addReadingLog } from '@/store/reading-logs';
import { useBookId } from '@/sync/use-book-id';
import { BottomSheet } from '@/ui/bottom-sheet';
import { CoverThumb } from '@/ui/cover-thumb';
import { DateWheel } from '@/ui/date-wheel';
import { dismissKeyboard } from '@/ui/dismiss-keyboard';
import { FilterChip } from '@/ui/filter-chip';
import { SearchBox } from '@/ui/search-box';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useStrings, useUiLang } from '@/ui/use-strings';

import {
  atTime,
  type DayChoice,
  latestEarlierDay,
  MAX_MINUTES,
  MAX_PAGE,
} from '../entry/log-draft';
import { type BookChoice, loadShelfChoices, manualChoices } from './book-choices';
import { ChoiceRows } from './choice-row';

/**
 * How far back the date wheel goes, counted from today: on 2026-06-30 its first day is 2026-05-31.
 */
const DAYS_BACK = 30;

interface ManualLogSheetProps {
  visible: boolean;
  /** The child whose own device this is. */
  childId: string | null;
  /** Read lately, the newest first. */
  recent: BookChoice[];
  onClose: () => void;
  onSaved: (book: BookChoice) => void;
}

interface ManualEntry {
  day: DayChoice;
  /**
   * Counts just while `day` is 'earlier'. It is kept when another chip is tapped, so going back to
   * 'earlier' brings the same day up again.
   */
  earlierDay: string;
  /**
   * Kept as typed, and so is `page`. An empty text is allowed, as both fields are optional.
   */
  minutes: string;
  page: string;
}

/**
 * A function and not a constant, because the latest earlier day depends on the date at the time of
 * the call.
 */
const newEntry = (): ManualEntry => ({
  day: 'today',
  earlierDay: latestEarlierDay(),
  minutes: '',
  page: '',
});

/**
 * Turns the chosen day into the moment of the reading. Today gives the present moment; another day
 * gets the present hour and minute, as the form asks for no time. Saved at 18:20 on 2 June,
 * 'yesterday' becomes 1 June, 18:20.
 */
function readTime({ day, earlierDay }: ManualEntry): Date {
  const now = new Date();
  if (day === 'today') return now;
  const at = parseDay(day === 'yesterday' ? yesterday() : earlierDay);
  return atTime(at, { h: now.getHours(), m: now.getMinutes() });
}

/** A child writes down a book that it read alone, away from this device. */
export function ManualLogSheet(props: ManualLogSheetProps) {
  const { visible, childId, recent, onClose, onSaved } = props;
  const { common, logsPage: t } = useStrings();
  // While this is null the sheet shows the list and has no save button.
  const [picked, setPicked] = useState<BookChoice | null>(null);
  // The function itself is passed, so React calls it for the first render and not for each one.
  const [entry, setEntry] = useState(newEntry);
  const [query, setQuery] = useState('');
  // The key of `Choosing`: a new number remounts it at each opening and so loads the shelf again.
  const [turn, setTurn] = useState(0);
  const bookId = useBookId(picked?.id);
  // The entry is made anew here as well, since the day may have changed while the sheet was
  // closed.
  useOnOpen(visible, () => {
    setPicked(null);
    setEntry(newEntry());
    setQuery('');
    setTurn(turn + 1);
  });

  // Without a picked book or its id for saving, nothing is written and `onSaved` isn't called.
  const save = useAction(async () => {
    if (!picked || !bookId) return;
    // The time is worked out here, at saving, so 'today' means the moment of the save and not of
    // the opening. The limits for minutes and page are applied here too; the fields themselves
    // limit just the length of the text.
    await addReadingLog(
      bookId,
      childId,
      wholeNumber(entry.minutes, MAX_MINUTES),
      null,
      readTime(entry),
      { page_no: wholeNumber(entry.page, MAX_PAGE), mode: 'solo', untimed: true },
    );
    // Reached after the write has succeeded. The book carries the id that the log was saved under,
    // which may differ from the picked one.
    onSaved({ ...picked, id: bookId });
  });
  return (
    <BottomSheet
      visible={visible}
      onClose={onClose}
      scroll
      avoidKeyboard
      action={picked && { label: t.manualSave, icon: 'check', busy: save.busy, onPress: save.run }}
      secondary={{ kind: 'dismiss', label: common.cancel, onPress: onClose }}
    >
      <SheetTitle>{t.manualTitle}</SheetTitle>
      {picked ? (
        <Entry
          book={picked}
          entry={entry}
          change={(part) => setEntry((was) => ({ ...was, ...part }))}
          onChangeBook={() => setPicked(null)}
        />
      ) : (
        <Choosing key={turn} recent={recent} query={query} onSearch={setQuery} onPick={setPicked} />
      )}
    </BottomSheet>
  );
}

interface ChoosingProps {
  recent: BookChoice[];
  query: string;
  onSearch: (query: string) => void;
  onPick: (book: BookChoice) => void;
}

function Choosing({ recent, query, onSearch, onPick }: ChoosingProps) {
  const s = useStyles();
  const { logsPage: t } = useStrings();
  // A shelf that fails to load arrives as an empty one, so the books read lately can still be
  // chosen.
  const { data: shelf } = useLoad(loadShelfChoices);
  // Worked out on each render, so the list follows the typing without loading again. Recent books
  // come before the rest of the shelf, and a search by title gives at most 8.
  const books = shelf && manualChoices(shelf, recent, query);
  return (
    <View style={s.choosing}>
      <SearchBox hint={t.manualPick} clears value={query} onChangeText={onSearch} />
      {books &&
        (books.length > 0 ? (
          <ChoiceRows books={books} coverWidth={34} onPick={onPick} />
        ) : (
          <Text style={s.text}>{t.manualPickNone}</Text>
        ))}
    </View>
  );
}

interface EntryProps {
  book: BookChoice;
  entry: ManualEntry;
  /**
   * Takes just the fields that change. The sheet merges them into its latest entry, so the others
   * keep their values.
   */
  change: (part: Partial<ManualEntry>) => void;
  /**
   * Clears the book but not the entry: day, minutes and page stay for the next book, unlike in the
   * `BackfillSheet`, where a change of book empties the draft.
   */
  onChangeBook: () => void;
}

function Entry({ book, entry, change, onChangeBook }: EntryProps) {
  const s = useStyles();
  const lang = useUiLang();
  const { logsPage: t } = useStrings();
  const days: [DayChoice, string][] = [
    ['today', t.manualToday],
    ['yesterday', t.manualYesterday],
    ['earlier', t.manualEarlier],
  ];
  // The keys are field names of `ManualEntry`. `as const` keeps them as literal types, without
  // which `entry[key]` would not type-check.
  const fields = [
    { key: 'minutes', label: t.manualMinutes },
    { key: 'page', label: t.manualPage },
  ] as const;
  return (
    <>
      <View style={s.book}>
        <CoverThumb uri={book.cover_url} title={book.title} width={40} radius={6} />
        <Text numberOfLines={2} style={s.bookTitle}>
          {book.title}
        </Text>
        <Pressable accessibilityRole="button" hitSlop={10} onPress={onChangeBook}>
          <Text style={s.link}>{t.manualChange}</Text>
        </Pressable>
      </View>
      <Text style={s.label}>{t.manualWhen}</Text>
      <View style={s.chips}>
        {days.map(([day, label]) => (
          <FilterChip
            key={day}
            label={label}
            active={day === entry.day}
            onPress={() => {
              // A number field below may still have the keyboard open, so it is closed before the
              // choice changes what the sheet shows.
              dismissKeyboard();
              change({ day });
            }}
          />
        ))}
      </View>
      {entry.day === 'earlier' && (
        <>
          <DateWheel
            initial={parseDay(entry.earlierDay)}
            min={parseDay(addDays(localDate(), -DAYS_BACK))}
            max={parseDay(latestEarlierDay())}
            lang={lang}
            onChange={(at) => change({ earlierDay: localDate(at) })}
          />
          <Text style={s.text}>{t.outOfStreak}</Text>
        </>
      )}
      {fields.map(({ key, label }) => (
        <View key={key}>
          <Text style={s.label}>{label}</Text>
          <TextField
            label={label}
            placeholder={t.manualOptional}
            keyboardType="number-pad"
            maxLength={4}
            value={entry[key]}
            onChangeText={(text) => change({ [key]: text })}
          />
        </View>
      ))}
      <Text style={[s.text, s.note]}>{t.manualNote}</Text>
    </>
  );
}

const useStyles = themedStyles((c) => ({
  choosing: { gap: 14, marginTop: 14 },
  text: { fontFamily: Font.regular, fontSize: 14, lineHeight: 21, color: c.ink2 },
  note: { marginTop: 14 },
  book: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    marginTop: 14,
    padding: 12,
    borderRadius: Radius.inner,
    backgroundColor: c.surface,
  },
  bookTitle: { flex: 1, fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  link: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.accentText },
  label: {
    marginTop: 16,
    marginBottom: 8,
    fontFamily: Font.medium,
    fontSize: 13,
    lineHeight: 18,
    color: c.ink3,
  },
  chips: { flexDirection: 'row', gap: 8 },
}));
