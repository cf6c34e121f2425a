/*
 * Draws the editing view of a set: its name with a rename button, one row for each book, a row
 * that opens the book picker, and a button that splits the set up. The marks live in the `edit`
 * object handed in by the page, so a press on a row only changes `edit.marked` through
 * `edit.toggle`, and the page's done button calls `edit.commit`. Adding works differently: the
 * picked books go to `addToSet` at once, without waiting for done.
 */
import { useState } from 'react';
import { Pressable, View } from 'react-native';

import { useAction } from '@/lib/use-action';
import { shownTitle } from '@/strings/shown-title';
import { Card } from '@/ui/card';
import { CoverThumb } from '@/ui/cover-thumb';
import { IconPencil, IconPlus } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { addToSet } from './change-set';
import { type SetEntry, type SetFacts } from './load-set';
import { SetBookPicker } from './set-book-picker';
import { type SetEdit } from './use-set-edit';

interface EditSetProps {
  facts: SetFacts;
  /**
   * The title as shown. For a set without a name it is a fallback text, so it may differ from
   * `facts.set.title`.
   */
  title: string;
  edit: SetEdit;
}

/** Which books belong to the set, and what it is called. */
export function EditSet({ facts, title, edit }: EditSetProps) {
  const { set, entries } = facts;
  const s = useStyles();
  const c = useColors();
  const { familySet: t } = useStrings();
  const [adding, setAdding] = useState(false);
  // Ignores the first argument that the action passes and takes the books as separate arguments
  // after it. An empty pick stops here; otherwise `addToSet` would open a transaction and announce
  // that 0 books were added.
  const add = useAction(async (_, ...books: Parameters<typeof addToSet>[1]) => {
    if (books.length > 0) await addToSet({ id: set.id, title }, books);
  });
  // Blank and absent authors are dropped, or the picker would get '' as if it were an author.
  // Books that are away count too. The authors ' Ann ', 'Ann' and null give ['Ann', 'Ann'] here,
  // and the `Set` made for the picker leaves one 'Ann'.
  const authors = entries.map(({ book }) => book.author?.trim() ?? '').filter(Boolean);
  // Counts what would be left after the marked books have gone, with books that are away included:
  // three entries with one marked give 2.
  const staying = entries.filter(({ book }) => !edit.marked.has(book.id));
  return (
    <>
      <View>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t.rename}
          onPress={edit.rename}
          style={s.name}
        >
          <Text numberOfLines={2} style={s.title}>
            {title}
          </Text>
          <IconPencil size={17} color={c.ink3} />
        </Pressable>
        <Text style={s.sub}>{t.sub(staying.length)}</Text>
      </View>
      <Card style={s.card}>
        {entries.map((entry) => (
          <EntryRow
            key={entry.book.id}
            entry={entry}
            isMarked={edit.marked.has(entry.book.id)}
            onToggle={() => edit.toggle(entry.book.id)}
          />
        ))}
        <Pressable accessibilityRole="button" onPress={() => setAdding(true)} style={s.row}>
          <View style={s.plus}>
            <IconPlus size={18} color={c.accentText} />
          </View>
          <Text style={s.add}>{t.addBooks}</Text>
        </Pressable>
      </Card>
      <Pressable accessibilityRole="button" hitSlop={8} onPress={edit.dissolve} style={s.end}>
        <Text style={s.endText}>{t.dissolve}</Text>
      </Pressable>
      <SetBookPicker
        visible={adding}
        setTitle={title}
        memberIds={entries.map(({ book }) => book.id)}
        authors={new Set(authors)}
        onClose={() => setAdding(false)}
        onAdd={(books) => {
          // Closes the picker without waiting for the write. The array is spread because `add`
          // takes each book as an argument of its own.
          setAdding(false);
          add.run(...books);
        }}
      />
    </>
  );
}

interface EntryRowProps {
  entry: SetEntry;
  /**
   * The book is to leave the set. Until the edit is committed it keeps its row, so the mark can be
   * taken back.
   */
  isMarked: boolean;
  onToggle: () => void;
}

/**
 * Being marked and being away are independent and may both hold. A mark fades cover and text and
 * strikes the title through; being away fades the cover alone, so that the text stays easy to
 * read.
 */
function EntryRow({ entry: { book, away }, isMarked, onToggle }: EntryRowProps) {
  const s = useStyles();
  const t = useStrings();
  // Keyed by the values of `away`. A reason without an entry here would leave the row without its
  // second line.
  const reasons = {
    returned: t.awayReasonReturned,
    given: t.awayReasonGiven,
    lost: t.awayReasonLost,
  };
  // Names what a press will do, not the present state, so a marked book offers to be put back.
  const label = isMarked ? t.familySet.putBack : t.familySet.takeOut;
  // For a book that is away the reason takes the author's place. With neither a reason nor an
  // author, the second line is left out.
  const below = away ? reasons[away] : book.author;
  return (
    <View style={[s.row, s.line]}>
      <View style={(isMarked || away) && s.faint}>
        <CoverThumb uri={book.cover_url} title={book.title} width={36} radius={5} />
      </View>
      <View style={[s.texts, isMarked && s.faint]}>
        <Text numberOfLines={1} style={[s.book, isMarked && s.struck]}>
          {book.title}
        </Text>
        {!!below && (
          <Text numberOfLines={1} style={s.below}>
            {below}
          </Text>
        )}
      </View>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`${label}, ${shownTitle(book)}`}
        hitSlop={8}
        onPress={onToggle}
        style={[s.toggle, isMarked && s.back]}
      >
        <Text style={[s.toggleText, isMarked && s.backText]}>{label}</Text>
      </Pressable>
    </View>
  );
}

/**
 * Where styles are combined in an array, the later one wins: `back` has to follow `toggle` to
 * replace its background, and `backText` has to follow `toggleText`. `row` also serves the row
 * that adds books, which goes without `line` because nothing follows it in the card.
 */
const useStyles = themedStyles((c) => ({
  name: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  title: { flexShrink: 1, fontFamily: Font.bold, fontSize: 22, lineHeight: 30, color: c.ink },
  sub: { marginTop: 2, fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink3 },
  card: { paddingVertical: 4 },
  row: { minHeight: 66, flexDirection: 'row', alignItems: 'center', gap: 12 },
  line: { borderBottomWidth: 1, borderBottomColor: c.line },
  faint: { opacity: 0.4 },
  texts: { flex: 1, minWidth: 0, gap: 2 },
  book: { fontFamily: Font.medium, fontSize: 15, lineHeight: 21, color: c.ink },
  struck: { textDecorationLine: 'line-through' },
  below: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  toggle: {
    height: 32,
    justifyContent: 'center',
    paddingHorizontal: 12,
    borderRadius: Radius.pill,
    backgroundColor: c.chip,
  },
  toggleText: { fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: c.ink2 },
  back: { backgroundColor: c.tint },
  backText: { color: c.tintInk },
  plus: {
    width: 36,
    height: 36,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 11,
    backgroundColor: c.tint,
  },
  add: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.accentText },
  end: { alignSelf: 'center', padding: 8 },
  endText: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.danger },
}));
