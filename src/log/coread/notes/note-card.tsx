/*
 * Draws one family note as a pressable card with its author, its date and at most five lines of
 * its text. The session supplies the translated strings and what is needed to work out the
 * author's name, while the caller decides whether the note counts as new and what a press does.
 * The round badge is exported because the heading of the pager shows it too.
 */
import { Pressable, View } from 'react-native';

import { type FamilyNote } from '@/store/family-notes';
import { Gradient } from '@/ui/gradient';
import { Text } from '@/ui/text';
import { Font, ON_DARK, Radius, themedStyles, useColors } from '@/ui/theme';

import { noteAuthor } from '../../notes/note-author';
import { useSession } from '../session';

/**
 * Compared with the body's length in UTF-16 units, not with its lines: a body of 110 is drawn
 * plain, one of 111 gets the fade over its end.
 */
const LONG = 110;

/**
 * Spreading the string splits it by code points, so an emoji at the start stays whole, where
 * `of[0]` would give half a surrogate pair. An empty string has no first element and shows the
 * dot. The badge is hidden from screen readers.
 */
export function Initial({ of }: { of: string }) {
  const s = useStyles();
  return (
    <View aria-hidden style={s.initial}>
      <Text style={s.initialText}>{[...of][0] ?? '·'}</Text>
    </View>
  );
}

interface NoteCardProps {
  note: FamilyNote;
  /** Written in this sitting. */
  isNew: boolean;
  onPress: () => void;
}

export function NoteCard({ note, isNew, onPress }: NoteCardProps) {
  const s = useStyles();
  const c = useColors();
  const { t, children, access } = useSession();
  const { coread, shortDate } = t;
  const author = noteAuthor(note, children, access.isChild);
  return (
    <Pressable accessibilityRole="button" onPress={onPress} style={[s.card, isNew && s.new]}>
      <View style={s.head}>
        <Initial of={isNew ? coread.you : (author ?? '')} />
        <Text numberOfLines={1} style={s.author}>
          {isNew ? coread.you : coread.noteFrom(author)}
        </Text>
        <Text style={s.date}>{isNew ? coread.justNow : shortDate(note.created_at)}</Text>
      </View>
      <View>
        <Text numberOfLines={5} style={s.body}>
          {note.body}
        </Text>
        {note.body.length > LONG && (
          <View style={s.fade}>
            <Gradient color={c.immersive} stops={[0, 0.7]} />
          </View>
        )}
      </View>
    </Pressable>
  );
}

/**
 * The border is transparent and not absent, so a new card differs in colour but not in size. The
 * fade takes no touches, so a press on it still reaches the card.
 */
const useStyles = themedStyles((c) => ({
  card: {
    flex: 1,
    minHeight: 120,
    gap: 10,
    padding: 16,
    borderRadius: Radius.card,
    borderWidth: 1,
    borderColor: 'transparent',
    backgroundColor: ON_DARK.fill,
  },
  new: { borderColor: c.accent },
  head: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  initial: {
    width: 24,
    height: 24,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: c.accent,
  },
  initialText: { fontFamily: Font.semibold, fontSize: 12, color: c.onAccent },
  author: {
    flex: 1,
    fontFamily: Font.medium,
    fontSize: 13,
    lineHeight: 18,
    color: ON_DARK.ink2,
  },
  date: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: ON_DARK.ink3 },
  body: { fontFamily: Font.regular, fontSize: 16, lineHeight: 24, color: ON_DARK.ink },
  fade: { position: 'absolute', left: 0, right: 0, bottom: 0, height: 36, pointerEvents: 'none' },
}));
