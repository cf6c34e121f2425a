/*
 * Shows the notes in a bottom sheet, as pages to swipe through sideways, with buttons that act on
 * the one in view. The outer component turns `index` into a starting place and a key; the inner
 * one, mounted anew for each opening, keeps the place in view and derives the heading, buttons and
 * dots from it. Editing and deleting wait until the sheet has closed, so that whatever they open
 * does not meet this sheet on its way out.
 */
import { useState } from 'react';
import { FlatList, ScrollView, View } from 'react-native';

import { type FamilyNote } from '@/store/family-notes';
import { BottomSheet } from '@/ui/bottom-sheet';
import { KeepSwipe } from '@/ui/swipes';
import { Text } from '@/ui/text';
import { Font, ON_DARK, themedStyles } from '@/ui/theme';
import { useAfterSheet } from '@/ui/use-after-sheet';
import { useColumn } from '@/ui/use-column';

import { noteAuthor } from '../../notes/note-author';
import { useSession } from '../session';
import { Dots } from './carousel';
import { Initial } from './note-card';

/**
 * Limits the height of a page; a longer note scrolls up and down inside it.
 */
const TALLEST = 360;
/** The sheet's margins on both sides. */
const SIDES = 48;

interface NotePagerProps {
  notes: FamilyNote[];
  /** The place of the note to open at; null closes the sheet. */
  index: number | null;
  /**
   * Asked about the note in view at each render, so the buttons can change from page to page.
   */
  canEdit: (note: FamilyNote) => boolean;
  onClose: () => void;
  /** Called once the sheet is gone. */
  onEdit: (note: FamilyNote) => void;
  onDelete: (note: FamilyNote) => void;
}

/** Shows the notes one by one, in full. */
export function NotePager({ index, ...props }: NotePagerProps) {
  // `turn` counts the openings and `at` outlives the closing. Opening at 2 gives at 2, turn 1;
  // closing keeps both, so the same pager stays mounted while the sheet goes away; opening at 0
  // then gives turn 2, and the new key mounts a pager that starts at 0.
  const [opened, setOpened] = useState({ index, at: index ?? 0, turn: 0 });
  // Setting state while rendering makes React render again before it goes on to the children, so
  // no pager appears with an outdated key. The comparison is what keeps this from looping.
  if (index !== opened.index)
    setOpened({ index, at: index ?? opened.at, turn: opened.turn + (index === null ? 0 : 1) });
  return <OpenPager key={opened.turn} {...props} start={opened.at} visible={index !== null} />;
}

/**
 * A null index can't tell where the pager stood, so the place and the visibility are passed
 * separately.
 */
type OpenPagerProps = Omit<NotePagerProps, 'index'> & { start: number; visible: boolean };

function OpenPager(props: OpenPagerProps) {
  const { notes, start, visible, canEdit, onClose, onEdit, onDelete } = props;
  const s = useStyles();
  const { t, children, access } = useSession();
  const { common, coread, shortDate, gotIt } = t;
  // Pages have exactly this width, and the place is worked out from it: with a column of 390 a
  // page is 342 wide, so an offset of 500 rounds to page 1 and one of 520 to page 2.
  const width = useColumn().width - SIDES;
  const [at, setAt] = useState(start);
  const after = useAfterSheet();
  // The list can shrink while the sheet is open: place 2 with two notes left gives the note at 1.
  // An empty list gives index -1 and so no note, which the checks below allow for.
  const note = notes[Math.min(at, notes.length - 1)];
  // The note is fixed at the press, so a later change of the list or the place can't redirect the
  // action. It is registered before `onClose`, so that it is already waiting when the sheet
  // reports that it has closed.
  const leaveTo = (then: (note: FamilyNote) => void) => {
    if (note) after.then(() => then(note));
    onClose();
  };
  const edits = !!note && canEdit(note);
  const author = note ? noteAuthor(note, children, access.isChild) : null;
  return (
    <BottomSheet
      dark
      visible={visible}
      onClose={onClose}
      onClosed={after.onClosed}
      action={
        edits
          ? { label: common.edit, onPress: () => leaveTo(onEdit) }
          : { label: gotIt, icon: 'check', onPress: onClose }
      }
      dismiss={edits ? { label: common.cancel, onPress: onClose } : null}
      secondary={
        edits ? { label: common.del, tone: 'danger', onPress: () => leaveTo(onDelete) } : null
      }
    >
      {note && (
        <View style={s.head}>
          <Initial of={author ?? ''} />
          <Text numberOfLines={1} style={s.author}>
            {coread.noteFrom(author)}
          </Text>
          <Text style={s.date}>{shortDate(note.created_at)}</Text>
          {notes.length > 1 && <Text style={s.date}>{coread.noteIndex(at + 1, notes.length)}</Text>}
        </View>
      )}
      <KeepSwipe enabled={notes.length > 1}>
        <FlatList
          horizontal
          pagingEnabled
          data={notes}
          keyExtractor={({ id }) => id}
          getItemLayout={(_, index) => ({ index, length: width, offset: width * index })}
          initialScrollIndex={Math.min(start, Math.max(0, notes.length - 1))}
          showsHorizontalScrollIndicator={false}
          scrollEventThrottle={16}
          onScroll={({ nativeEvent }) => setAt(Math.round(nativeEvent.contentOffset.x / width))}
          renderItem={({ item }) => (
            <ScrollView style={{ width, maxHeight: TALLEST }} showsVerticalScrollIndicator={false}>
              <Text style={s.body}>{item.body}</Text>
            </ScrollView>
          )}
        />
      </KeepSwipe>
      {notes.length > 1 && <Dots count={notes.length} at={at} />}
    </BottomSheet>
  );
}

const useStyles = themedStyles(() => ({
  head: { flexDirection: 'row', alignItems: 'center', gap: 10, marginBottom: 14 },
  author: { flex: 1, fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: ON_DARK.ink },
  date: { fontFamily: Font.regular, fontSize: 13, lineHeight: 18, color: ON_DARK.ink3 },
  body: { fontFamily: Font.regular, fontSize: 17, lineHeight: 27, color: ON_DARK.ink },
}));
