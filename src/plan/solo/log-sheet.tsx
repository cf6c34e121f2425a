/*
 * Asks for the book, page, minutes and mode of a reading and stores them as a log. Opening the
 * sheet picks a first book and the default minutes. After that the page field, the track and the
 * finished switch all edit one `PageEntry`, each through a function that returns the next entry.
 * Saving writes the log first, then celebrates a finished book, shows the notice and closes the
 * sheet. The book is looked up in the current choices at each render, and without a match nothing
 * can be saved.
 */
import { useRef, useState } from 'react';
import { Pressable, View } from 'react-native';

import { digitsIn } from '@/lib/digits';
import { useAction } from '@/lib/use-action';
import { useOnOpen } from '@/lib/use-on-open';
import { afterReading } from '@/log/after-reading';
import { Segments } from '@/log/entry/segments';
import { celebrateFinishedBook } from '@/milestones/celebrate';
import { type Book } from '@/store/books';
import { addReadingLog, type ReadingMode } from '@/store/reading-logs';
import { type BookInProgress } from '@/store/reading-now';
import { currentStrings } from '@/strings';
import { useBookId } from '@/sync/use-book-id';
import { BottomSheet, type SheetScrollHandle } from '@/ui/bottom-sheet';
import { IconMinus, IconPlus } from '@/ui/icons';
import { Switch } from '@/ui/switch';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useAfterSheet } from '@/ui/use-after-sheet';
import { useStrings } from '@/ui/use-strings';

import { BookStrip } from './book-strip';
import {
  firstEntry,
  type LogChoice,
  logChoices,
  minutesIn,
  type PageEntry,
  pageIn,
  pageToLog,
  stepped,
  steppedMinutes,
  typedPage,
  withFinished,
  withPage,
} from './page-entry';
import { PageTrack } from './page-track';

interface LogSheetProps {
  visible: boolean;
  /**
   * The book to begin with. Null begins with the first of the choices.
   */
  preselect: string | null;
  reading: BookInProgress[];
  candidates: { book: Book }[];
  childId: string | null;
  defaultMinutes: number;
  onClose: () => void;
  onLogged: () => void;
  /** Called, once the sheet is gone, when the user wants to log a book that isn't offered. */
  onOther?: () => void;
  /**
   * Hides the choice of mode and logs 'solo', whatever mode the book brings along.
   */
  soloOnly?: boolean;
}

/**
 * Holds the place until a book is chosen. `choose` then replaces the whole entry.
 */
const NOTHING: PageEntry = { pageText: '', finished: false };

/** Notes how far a child has come in a book. */
export function LogSheet(props: LogSheetProps) {
  const { visible, preselect, childId, defaultMinutes, soloOnly = false } = props;
  const { onClose, onOther } = props;
  const s = useStyles();
  const { school: t } = useStrings().planPage;
  const [chosen, setChosen] = useState<string | null>(null);
  // Separate from `chosen` and set only on opening, so that tapping a card marks it without moving
  // the strip to it.
  const [target, setTarget] = useState<string | null>(null);
  const [entry, setEntry] = useState(NOTHING);
  const [mode, setMode] = useState<ReadingMode>('solo');
  // Kept as text so that the field can be empty while the user types. `minutesIn` reads it on
  // saving.
  const [minutes, setMinutes] = useState('');
  const scroll = useRef<SheetScrollHandle>(null);
  // May differ from the id in `chosen`. The lookup below therefore accepts either of them, and
  // saving prefers this one.
  const bookId = useBookId(chosen);
  const after = useAfterSheet();

  const choices = logChoices(props.reading, props.candidates, t);
  const choice = choices.find(({ id }) => id === chosen || id === bookId) ?? null;
  // Without a choice the page functions still need a book. Null marks its length and last page as
  // unknown.
  const book = choice ?? { pages: null, last: null };
  // Starts the entry afresh, so that a page typed for one book isn't carried over to the next. The
  // minutes stay. A book without a mode gets 'solo'.
  const choose = (next: Pick<LogChoice, 'id' | 'last' | 'pages' | 'mode'>) => {
    setChosen(next.id);
    setEntry(firstEntry(next));
    setMode((!soloOnly && next.mode) || 'solo');
  };
  // The first argument is false while the sheet is hidden, and otherwise the preselected id, or
  // `true` if there is none.
  useOnOpen(visible && (preselect ?? true), () => {
    setMinutes(String(defaultMinutes));
    const first = preselect ?? choices[0]?.id ?? null;
    setTarget(first);
    // With no book to offer, the sheet opens with its action disabled.
    if (!first) return setChosen(null);
    const known = choices.find(({ id }) => id === first);
    // A preselected book may be missing from the choices. It is chosen by its id all the same,
    // with nothing known about it, and can be saved once the choices contain it.
    choose(known ?? { id: first, last: null, pages: null, mode: null });
  });

  const save = useAction(async () => {
    if (!choice) return;
    const { finished } = entry;
    const time = minutesIn(minutes);
    const options = { page_no: pageToLog(entry, book), mode, finished };
    const id = bookId ?? choice.id;
    // If this fails, nothing below runs: no notice appears, and the sheet isn't closed from here.
    const logId = await addReadingLog(id, childId, time, null, null, options);
    // The log is already stored at this point. A failed celebration counts as no poster, as it
    // would otherwise keep the sheet open and invite the user to save the same reading again.
    const hasPoster = finished && (await celebrateFinishedBook(id, childId).catch(() => false));
    // A hook can't be called in here. Reading the strings after the waiting also gives the texts
    // that apply now.
    const { planPage, loggedToast, common } = currentStrings();
    const title = finished ? planPage.school.finishedToast : loggedToast;
    afterReading(childId, {
      hasPoster,
      notice: { title, detail: common.bookTitle(choice.title), bookId: id },
      asksAbout: finished && { logId, bookId: id, minutes: time },
    });
    onClose();
    props.onLogged();
  });

  // While the page track is held, `scroll` turns off the scrolling of the sheet, so that one drag
  // doesn't move both.
  return (
    <BottomSheet
      visible={visible}
      onClose={onClose}
      onClosed={after.onClosed}
      closeX
      scroll
      scrollHandle={scroll}
      avoidKeyboard
      action={{
        label: choice ? t.save : t.pickBook,
        icon: 'check',
        disabled: !choice,
        busy: save.busy,
        onPress: save.run,
      }}
    >
      <View style={s.page}>
        <SheetTitle>{t.logTitle}</SheetTitle>
        <BookStrip
          choices={choices}
          chosen={choice?.id ?? null}
          target={target}
          onChoose={choose}
          onOther={
            onOther &&
            (() => {
              // Registered before the sheet begins to close, so that it is in place when
              // `onClosed` is called.
              after.then(onOther);
              onClose();
            })
          }
        />
        <View style={s.part}>
          <Text style={s.label}>{t.pageLabel}</Text>
          <NumberRow
            label={t.pageLabel}
            value={entry.pageText}
            placeholder={book.last !== null && !entry.finished ? String(book.last) : '0'}
            maxLength={4}
            less="-1"
            more="+1"
            onStep={(direction) => setEntry(stepped(entry, book, direction))}
            onType={(text) => setEntry(typedPage(entry, book, text))}
          />
          <PageTrack
            pages={book.pages}
            last={book.last}
            page={pageIn(entry)}
            onPage={(page) => setEntry(withPage(entry, book, page))}
            onHold={(held) => scroll.current?.setScrollEnabled(!held)}
          />
        </View>
        <View style={s.row}>
          <Text style={s.rowLabel}>{t.finishedLabel}</Text>
          <Switch
            accessibilityLabel={t.finishedLabel}
            value={entry.finished}
            onValueChange={(finished) => setEntry(withFinished(entry, book, finished))}
          />
        </View>
        <View style={s.part}>
          <Text style={s.label}>{t.minutesLabel}</Text>
          <NumberRow
            label={t.minutesLabel}
            value={minutes}
            placeholder="0"
            maxLength={3}
            less="-5"
            more="+5"
            onStep={(direction) =>
              setMinutes(steppedMinutes(minutes, defaultMinutes, direction === 1 ? 5 : -5))
            }
            onType={(text) => setMinutes(digitsIn(text, 3))}
          />
        </View>
        {!soloOnly && (
          <View style={s.part}>
            <Text style={s.label}>{t.modeLabel}</Text>
            <Segments
              grows
              label={t.modeLabel}
              of={[
                { value: 'solo', label: t.modeSolo },
                { value: 'together', label: t.modeTogether },
              ]}
              chosen={mode}
              onPress={setMode}
            />
          </View>
        )}
      </View>
    </BottomSheet>
  );
}

interface NumberRowProps {
  label: string;
  value: string;
  placeholder: string;
  maxLength: number;
  /**
   * Only the spoken label of the button, such as "-5". The size of the step is up to `onStep`.
   */
  less: string;
  more: string;
  onStep: (direction: 1 | -1) => void;
  onType: (text: string) => void;
}

/**
 * Knows nothing about the number: the buttons report a direction, the field reports raw text, and
 * the caller works out the next value. This lets pages and minutes share the row despite their
 * different steps and limits.
 */
function NumberRow(props: NumberRowProps) {
  const s = useStyles();
  const { ink2 } = useColors();
  // Called as a function, not rendered as a component. A component defined in here would be a new
  // type at each render, and its button would be mounted again each time.
  const button = (label: string, Icon: typeof IconPlus, direction: 1 | -1) => (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      onPress={() => props.onStep(direction)}
      style={({ pressed }) => [s.button, pressed && s.pressed]}
    >
      <Icon size={20} strokeWidth={2.2} color={ink2} />
    </Pressable>
  );
  return (
    <View style={s.numbers}>
      {button(props.less, IconMinus, -1)}
      <TextField
        label={props.label}
        value={props.value}
        placeholder={props.placeholder}
        maxLength={props.maxLength}
        keyboardType="number-pad"
        returnKeyType="done"
        selectTextOnFocus
        onChangeText={props.onType}
        style={s.number}
      />
      {button(props.more, IconPlus, 1)}
    </View>
  );
}

/**
 * The buttons have a fixed size, and the number field takes the width that is left between them.
 */
const useStyles = themedStyles((c) => ({
  page: { gap: 18 },
  part: { gap: 8 },
  label: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.inkMid },
  row: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 12 },
  rowLabel: { flex: 1, fontFamily: Font.medium, fontSize: 15, lineHeight: 21, color: c.ink },
  numbers: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  // Without `minWidth`, a browser's field would not get narrower than its default width.
  number: { flex: 1, minWidth: 0, textAlign: 'center', fontFamily: Font.bold, fontSize: 22 },
  button: {
    width: 52,
    height: 52,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: Radius.inner,
    backgroundColor: c.surface,
  },
  pressed: { backgroundColor: c.track },
}));
