/*
 * Lets the user tick shelf books in a bottom sheet and hands the ticked ones to the caller. Each
 * opening empties the search and the marks and reloads the candidates. From then on the query
 * decides which rows are drawn, while the marks are held by book id and looked up in the full
 * candidate list. The two are independent, so searching never unticks a book. Storing the choice
 * and closing the sheet after it are left to the caller.
 */
import { useState } from 'react';
import { Pressable, View } from 'react-native';

import { matchesBook, searchTokens } from '@/lib/search-tokens';
import { useLoad } from '@/lib/use-load';
import { useOnOpen } from '@/lib/use-on-open';
import { type ShelfBook } from '@/store/shelf-books';
import { shownTitle } from '@/strings/shown-title';
import { BottomSheet } from '@/ui/bottom-sheet';
import { CoverThumb } from '@/ui/cover-thumb';
import { IconCheck } from '@/ui/icons';
import { PageState } from '@/ui/page-state';
import { SearchBox } from '@/ui/search-box';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { useMarks } from '@/book/use-marks';
import { type Candidate, loadCandidates } from './candidates';

/**
 * Caps the rows drawn at once; matches beyond it are just counted below the list. With 75 matches,
 * 60 rows appear and the closing line gets 75 - 60 = 15. Typing a narrower query is the way to
 * reach the others.
 */
const SHOWN = 60;

interface SetBookPickerProps {
  visible: boolean;
  setTitle: string;
  /** Books that belong to the set already, on the shelf or away. */
  memberIds: string[];
  authors: ReadonlySet<string>;
  /** The caller closes the sheet. */
  onAdd: (books: ShelfBook[]) => void;
  onClose: () => void;
}

/** Which books on the shelf join the set? */
export function SetBookPicker(props: SetBookPickerProps) {
  const { visible, setTitle, memberIds, authors, onAdd, onClose } = props;
  const { familySet: t, common } = useStrings();
  const s = useStyles();
  const [query, setQuery] = useState('');
  const { marked, toggle, clear } = useMarks();
  // A hidden sheet loads nothing: the loader then yields undefined, which the code below treats as
  // "no candidates yet". The reload on opening is what fetches the real list.
  const read = useLoad(async () =>
    visible ? loadCandidates({ memberIds, authors, untitled: t.untitled }) : undefined,
  );
  // The query and the marks are state of this component and outlive a closing while it stays
  // mounted, so they are reset here. Without it, the next opening would start with the old search
  // and old ticks.
  useOnOpen(visible, () => {
    setQuery('');
    clear();
    read.reload();
  });

  const candidates = read.data ?? [];
  const tokens = searchTokens(query);
  const found = candidates.filter(({ book }) => matchesBook(tokens, book));
  // Filters all candidates, not the found ones. Tick two books, then type a query that matches
  // neither: no row shows a tick, yet the button still counts 2 and adds both. A mark whose book
  // is missing from a reloaded list drops out.
  const chosen = candidates.filter(({ book }) => marked.has(book.id));
  return (
    <BottomSheet
      visible={visible}
      onClose={onClose}
      scroll
      avoidKeyboard
      action={{
        label: t.pickAdd(chosen.length),
        icon: 'plus',
        disabled: chosen.length === 0,
        // The books go out in the order of the candidate list, not in the order they were ticked.
        onPress: () => onAdd(chosen.map(({ book }) => book)),
      }}
      secondary={{ kind: 'dismiss', label: common.cancel, onPress: onClose }}
    >
      <SheetTitle numberOfLines={2} style={s.title}>
        {t.pickTitle(setTitle)}
      </SheetTitle>
      <SearchBox hint={t.pickPh} clears value={query} onChangeText={setQuery} />
      {!read.data && <PageState of={read} embedded />}
      {found.slice(0, SHOWN).map((candidate) => (
        <CandidateRow
          key={candidate.book.id}
          candidate={candidate}
          isChosen={marked.has(candidate.book.id)}
          onPress={() => toggle(candidate.book.id)}
        />
      ))}
      {read.data && found.length === 0 && (
        <Text style={s.none}>{tokens.length > 0 ? t.pickNoMatch : t.pickNone}</Text>
      )}
      {found.length > SHOWN && <Text style={s.more}>{t.pickMore(found.length - SHOWN)}</Text>}
    </BottomSheet>
  );
}

interface CandidateRowProps {
  candidate: Candidate;
  isChosen: boolean;
  onPress: () => void;
}

function CandidateRow({ candidate: { book, inSet }, isChosen, onPress }: CandidateRowProps) {
  const { familySet: t } = useStrings();
  const s = useStyles();
  const c = useColors();
  // The second line is the author, unless inSet names a set; then that text replaces the author. A
  // missing author leaves it empty: the spoken label skips it, and the row draws a space so that
  // its height stays the same.
  const below = inSet === null ? book.author : t.pickIn(inSet);
  return (
    <Pressable
      accessibilityRole="checkbox"
      accessibilityLabel={[shownTitle(book), below].filter(Boolean).join(', ')}
      aria-checked={isChosen}
      onPress={onPress}
      style={s.row}
    >
      <CoverThumb uri={book.cover_url} title={book.title} width={36} radius={5} />
      <View style={s.texts}>
        <Text numberOfLines={1} style={s.book}>
          {book.title}
        </Text>
        <Text numberOfLines={1} style={[s.below, inSet !== null && s.inSet]}>
          {below || ' '}
        </Text>
      </View>
      <View style={[s.box, isChosen && s.ticked]}>
        {isChosen && <IconCheck size={14} strokeWidth={3} color={c.onAccent} />}
      </View>
    </Pressable>
  );
}

/**
 * Entries such as inSet and ticked hold just what differs from below and box. They come later in
 * the rows' style arrays, where the later value wins.
 */
const useStyles = themedStyles((c) => ({
  title: { marginBottom: 14 },
  row: {
    minHeight: 66,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    borderBottomWidth: 1,
    borderBottomColor: c.line,
  },
  texts: { flex: 1, minWidth: 0, gap: 2 },
  book: { fontFamily: Font.medium, fontSize: 15, lineHeight: 21, color: c.ink },
  below: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  inSet: { color: c.accentText },
  box: {
    width: 24,
    height: 24,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1.5,
    borderRadius: 7,
    borderColor: c.ink4,
  },
  ticked: { borderColor: c.accent, backgroundColor: c.accent },
  none: {
    marginVertical: 36,
    textAlign: 'center',
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 20,
    color: c.ink3,
  },
  more: {
    marginTop: 16,
    textAlign: 'center',
    fontFamily: Font.regular,
    fontSize: 13,
    lineHeight: 19,
    color: c.ink3,
  },
}));
