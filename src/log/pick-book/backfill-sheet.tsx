/*
 * Leads through two steps in one sheet: first choose a book, then fill in how it was read.
 * `picked` decides which step shows and what the two buttons of the sheet do. The form reports
 * each change into `draft`, and `save` writes the log from there, then hands the book, the log's
 * id and the draft to `onLogged`. The search text is held up here, so it outlives a trip to the
 * form and back, while the loaded lists belong to `Choosing` and are loaded anew when it mounts.
 */
import { useState } from 'react';
import { View } from 'react-native';

import { useAction } from '@/lib/use-action';
import { useLoad } from '@/lib/use-load';
import { useOnOpen } from '@/lib/use-on-open';
import { addReadingLog } from '@/store/reading-logs';
import { useBookId } from '@/sync/use-book-id';
import { BottomSheet } from '@/ui/bottom-sheet';
import { SearchBox } from '@/ui/search-box';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';
import { useAfterSheet } from '@/ui/use-after-sheet';
import { useStrings } from '@/ui/use-strings';

import { DurationForm } from '../entry/duration-form';
import { EMPTY_DRAFT, logActionLabel, type LogDraft } from '../entry/log-draft';
import { backfillSections, type BookChoice, loadBackfillChoices } from './book-choices';
import { ChoiceRows } from './choice-row';

interface BackfillSheetProps {
  visible: boolean;
  childId: string | null;
  /** Read lately, the newest first. */
  recent: BookChoice[];
  onClose: () => void;
  /**
   * Runs after the log is written. The sheet doesn't close itself then, so closing is up to the
   * caller.
   */
  onLogged: (book: BookChoice, logId: string, draft: LogDraft) => void;
  /** Called when the user wants to scan the book instead, once the sheet is gone. */
  onScan: () => void;
}

/** Logs a reading afterwards, with yesterday as the suggested day. */
export function BackfillSheet(props: BackfillSheetProps) {
  const { visible, childId, recent, onClose, onLogged, onScan } = props;
  const t = useStrings();
  const [picked, setPicked] = useState<BookChoice | null>(null);
  const [draft, setDraft] = useState(EMPTY_DRAFT);
  const [query, setQuery] = useState('');
  // Serves as the key of `Choosing`. A new number at each opening remounts it, so its lists are
  // loaded again instead of showing what was planned or read before.
  const [turn, setTurn] = useState(0);
  const after = useAfterSheet();
  // The id to save under, which may differ from the one in the list. `save` does nothing while it
  // is missing.
  const bookId = useBookId(picked?.id);
  // Draft and book change together. Otherwise minutes or a page entered for one book could be
  // saved for the next, since the form starts anew with each book's id as its key.
  const pick = (book: BookChoice | null) => {
    setPicked(book);
    setDraft(EMPTY_DRAFT);
  };
  useOnOpen(visible, () => {
    pick(null);
    setQuery('');
    setTurn(turn + 1);
  });

  // The order matters: `onLogged` needs the id that the write returns, and a failed write never
  // reaches it. It gets the book with the id that was saved, not the one that was picked.
  const save = useAction(async () => {
    if (!picked || !bookId) return;
    const { minutes, at, page_no, mode } = draft;
    const logId = await addReadingLog(bookId, childId, minutes, null, at, { page_no, mode });
    onLogged({ ...picked, id: bookId }, logId, draft);
  });
  // Both the button and the form submit through here, so neither can start a save once `visible`
  // is false.
  const submit = () => visible && save.run();
  return (
    <BottomSheet
      visible={visible}
      onClose={onClose}
      onClosed={after.onClosed}
      scroll
      avoidKeyboard
      action={
        picked
          ? { label: logActionLabel(draft, t), icon: 'check', busy: save.busy, onPress: submit }
          : {
              label: t.logsPage.backfillScan,
              icon: 'scan',
              // The scan is registered before the sheet is told to close, so that it is already
              // waiting when `after.onClosed` runs.
              onPress: () => {
                after.then(onScan);
                onClose();
              },
            }
      }
      secondary={
        picked
          ? { kind: 'dismiss', label: t.logsPage.manualChange, onPress: () => pick(null) }
          : { kind: 'dismiss', label: t.common.cancel, onPress: onClose }
      }
    >
      {picked ? (
        <DurationForm
          key={picked.id}
          title={picked.title}
          pickDay="yesterday"
          onChange={setDraft}
          onSubmit={submit}
        />
      ) : (
        <Choosing
          key={turn}
          childId={childId}
          recent={recent}
          query={query}
          onSearch={setQuery}
          onPick={pick}
        />
      )}
    </BottomSheet>
  );
}

interface ChoosingProps extends Pick<BackfillSheetProps, 'childId' | 'recent'> {
  query: string;
  onSearch: (query: string) => void;
  onPick: (book: BookChoice) => void;
}

function Choosing({ childId, recent, query, onSearch, onPick }: ChoosingProps) {
  const s = useStyles();
  const { logsPage: t } = useStrings();
  const { data: choices } = useLoad(() => loadBackfillChoices(childId), childId ?? '');
  // Stays empty until the choices are loaded. This tells loading from finding nothing: the text
  // for no books waits for `lists`.
  const lists = choices && backfillSections(choices, recent);
  // Spaces alone don't count as a search and keep the three sections. A real query replaces them
  // with one list, whose null title draws no heading.
  const sections = !lists
    ? []
    : query.trim()
      ? [{ title: null, books: lists.find(query) }]
      : [
          { title: t.backfillRecent, books: lists.recent },
          { title: t.backfillPlanned, books: lists.planned },
          { title: t.backfillShelf, books: lists.shelf },
        ];
  // Drops empty sections along with their headings. With 2 recent books, none planned and 6 on the
  // shelf, two headings remain.
  const filled = sections.filter(({ books }) => books.length > 0);
  return (
    <View style={s.body}>
      <View style={s.head}>
        <SheetTitle>{t.backfillTitle}</SheetTitle>
        <Text style={s.text}>{t.backfillDesc}</Text>
      </View>
      <SearchBox hint={t.backfillSearch} clears value={query} onChangeText={onSearch} />
      {filled.map(({ title, books }) => (
        <View key={title} style={s.section}>
          {title && <Text style={s.sectionTitle}>{title}</Text>}
          <ChoiceRows books={books} coverWidth={38} onPick={onPick} />
        </View>
      ))}
      {lists && filled.length === 0 && <Text style={s.text}>{t.backfillNone}</Text>}
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  body: { gap: 16 },
  head: { gap: 4 },
  text: { fontFamily: Font.regular, fontSize: 14, lineHeight: 21, color: c.ink2 },
  section: { gap: 8 },
  sectionTitle: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.ink3 },
}));
