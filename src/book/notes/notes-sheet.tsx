/*
 * Lists the family's notes on the book and leads to the sheet where one is written or changed. The
 * page's context supplies the notes, the permissions and the other sheets. A child's account gets
 * its own titles and a hint about privacy, while other accounts see a tag and a footer for
 * parents. Pressing a card or the add button closes this sheet and opens 'note', with the note or
 * with null for a new one.
 */
import { View } from 'react-native';

import { isChildAccount } from '@/api/family-members';
import { noteAuthor } from '@/log/notes/note-author';
import { type FamilyNote } from '@/store/family-notes';
import { BottomSheet } from '@/ui/bottom-sheet';
import { FadeScroll } from '@/ui/fade-scroll';
import { IconMegaphone } from '@/ui/icons';
import { MaybeButton } from '@/ui/maybe-button';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';

import { useBookPage, useSheet } from '../page/book-page';
import { SheetHead } from '../page/sheet-head';

/** What the family has written about the book. */
export function NotesSheet() {
  const { access, held, notes, sheets, t } = useBookPage();
  const { visible, close } = useSheet('notes');
  const s = useStyles();
  const { sheet } = useColors();
  const { isChild, perms } = access;
  // Adding needs the book to be held as well as the permission to log. Changing a note from its
  // card asks for the permission but not for `held`.
  const mayWrite = held && perms.log;
  // The opening is passed to `close` as its callback instead of being called beside it, so `close`
  // decides when the next sheet comes.
  const edit = (note: FamilyNote | null) => close(() => sheets.open('note', note));
  // A single note with `private` 0 is enough. On a child's account, values of 1 and 1 keep the
  // line about privacy, while 1 and 0 remove it, since it would no longer hold for the whole list.
  const isShared = notes.some((note) => note.private === 0);
  const lock = isChild ? (isShared ? null : t.notes.privateLine) : t.notes.parentsOnlyTag;
  return (
    <BottomSheet
      visible={visible}
      onClose={() => close()}
      action={
        mayWrite ? { label: t.bookHome.noteAdd, icon: 'plus', onPress: () => edit(null) } : null
      }
      secondary={
        mayWrite ? { kind: 'dismiss', label: t.common.cancel, onPress: () => close() } : null
      }
    >
      <SheetHead title={isChild ? t.notes.myTitle : t.notes.title} lock={lock} />
      {notes.length === 0 ? (
        <Text style={s.empty}>{isChild ? t.notes.myEmpty : t.notes.empty}</Text>
      ) : (
        <FadeScroll
          fadeColor={sheet}
          containerStyle={s.scroll}
          contentContainerStyle={s.notes}
          showsVerticalScrollIndicator={false}
        >
          {notes.map((note) => (
            <NoteCard
              key={note.id}
              note={note}
              // Parents can't change what a child has written on its own device.
              onPress={
                perms.log && (isChild || !isChildAccount(note.user_id))
                  ? () => edit(note)
                  : undefined
              }
            />
          ))}
        </FadeScroll>
      )}
      {!isChild && <Text style={s.footer}>{t.notes.footer}</Text>}
    </BottomSheet>
  );
}

/**
 * One note with its author, date, tags and text. Without `onPress` the card can only be read.
 */
function NoteCard({ note, onPress }: { note: FamilyNote; onPress?: () => void }) {
  const { access, kids, t } = useBookPage();
  const s = useStyles();
  const c = useColors();
  // The child the note is about, if it is among `kids`. Its tag is left out when the author has
  // the same name, so that a child's note about itself doesn't show the name twice.
  const kid = kids.find(({ id }) => id === note.child_id);
  // With no author, the badge shows a dot and the name a dash. The badge spreads the name into an
  // array because that splits by code points: a first character made of two UTF-16 units, such as
  // an emoji, isn't cut in half.
  const author = noteAuthor(note, kids, access.isChild);
  // The flag is a number, so it is compared with 1. It lights up the badge and the date and adds
  // the line with the megaphone.
  const isFirst = note.show_in_coread === 1;
  return (
    <MaybeButton onPress={onPress} style={({ pressed }) => [s.note, pressed && s.pressed]}>
      <View style={s.by}>
        <View style={[s.badge, isFirst && s.litBadge]}>
          <Text style={[s.initial, isFirst && s.litInitial]}>{[...(author ?? '·')][0]}</Text>
        </View>
        <Text numberOfLines={1} style={s.name}>
          {author || '—'}
        </Text>
        <Text style={[s.date, isFirst && s.litDate]}>{`· ${t.shortDate(note.created_at)}`}</Text>
        {kid && kid.name !== author && <Text style={s.tag}>{kid.name}</Text>}
        {access.isChild && note.private === 0 && <Text style={s.tag}>{t.notes.sharedTag}</Text>}
      </View>
      <Text style={s.body}>{note.body}</Text>
      {isFirst && (
        <View style={s.coread}>
          <IconMegaphone size={13} color={c.accentText} />
          <Text style={s.coreadText}>{t.notes.coreadTag}</Text>
        </View>
      )}
    </MaybeButton>
  );
}

/**
 * The lit styles come after the plain ones in the style arrays, so they override only colours.
 * `scroll` is limited to 360 high, and longer lists scroll inside the sheet. The tag needs
 * `overflow: 'hidden'` because iOS otherwise draws a Text's background past its rounded corners.
 */
const useStyles = themedStyles((c) => ({
  empty: {
    marginVertical: 20,
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 21,
    color: c.ink3,
  },
  scroll: { maxHeight: 360, marginTop: 14 },
  notes: { gap: 8 },
  note: { gap: 6, padding: 14, borderRadius: Radius.inner, backgroundColor: c.surface },
  pressed: { backgroundColor: c.surfaceAlt },
  by: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  badge: {
    width: 22,
    height: 22,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 11,
    backgroundColor: c.chip,
  },
  litBadge: { backgroundColor: c.accent },
  initial: { fontFamily: Font.semibold, fontSize: 11, lineHeight: 15, color: c.ink2 },
  litInitial: { color: c.onAccent },
  name: { flexShrink: 1, fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.ink },
  date: {
    // Moves the dot, which begins the text, to the middle between name and date.
    marginLeft: -3,
    fontFamily: Font.regular,
    fontSize: 12,
    lineHeight: 17,
    color: c.ink3,
  },
  litDate: { color: c.accentText },
  tag: {
    paddingVertical: 1,
    paddingHorizontal: 7,
    borderRadius: 6,
    overflow: 'hidden',
    fontFamily: Font.medium,
    fontSize: 11,
    lineHeight: 16,
    color: c.ink2,
    backgroundColor: c.chipSoft,
  },
  body: { fontFamily: Font.regular, fontSize: 14, lineHeight: 21, color: c.ink },
  coread: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  coreadText: { fontFamily: Font.medium, fontSize: 11, lineHeight: 15, color: c.accentText },
  footer: {
    marginTop: 14,
    fontFamily: Font.regular,
    fontSize: 12,
    lineHeight: 17,
    color: c.ink3,
  },
}));
