/*
 * Lays out the notes side of a reading: tips unless a child is using the app, then a heading, the
 * notes or a large button for the first one, and a line about the last reading. It keeps no state
 * of its own. The session supplies the data, and presses go to `sheets`, which decides what opens.
 */
import { View } from 'react-native';

import { IconLock } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, ON_DARK, Space, themedStyles } from '@/ui/theme';
import { useColumn } from '@/ui/use-column';

import { useSession } from '../session';
import { Carousel } from './carousel';
import { NoteCard } from './note-card';
import { AddFirst, AddPill, SectionHead } from './section-head';
import { shownNotes } from './shown-notes';
import { TipSection } from './tip-section';
import { type NoteSheets } from './use-note-sheets';

/** What the family wants to remember while it reads this book. */
export function NotesPane({ sheets }: { sheets: NoteSheets }) {
  const s = useStyles();
  const { width } = useColumn();
  const { t, access, notes: all, child, added, load } = useSession();
  const { coread } = t;
  const { isChild } = access;
  // The pager gets its list from the same call with the same arguments. A card hands over only its
  // place in this list, so a different filter or order here would open another note than the one
  // pressed.
  const notes = shownNotes(all, child?.id ?? null, added.notes);
  // `every` holds for an empty list, so a child sees the line before it has written anything. A
  // `private` of null counts as secret too; a single note with 0 takes the line away.
  const isSecret = isChild && notes.every((note) => note.private !== 0);
  const write = () => sheets.write(null);
  return (
    <>
      {!isChild && <TipSection onLevels={sheets.showLevels} onSource={sheets.showSource} />}
      <View>
        <SectionHead title={isChild ? coread.myNotes : coread.familyNotes}>
          {notes.length > 0 && <AddPill label={coread.addNote} onPress={write} />}
        </SectionHead>
        {isSecret && (
          <View style={s.secret}>
            <IconLock size={13} color={ON_DARK.ink3} />
            <Text style={s.line}>{coread.parentsCantSee}</Text>
          </View>
        )}
        {notes.length > 0 ? (
          <Carousel
            items={notes}
            width={width - 2 * Space.page}
            keyOf={({ id }) => id}
            draw={(note, at) => (
              <NoteCard
                note={note}
                isNew={added.notes.includes(note.id)}
                onPress={() => sheets.open(at)}
              />
            )}
          />
        ) : (
          <AddFirst label={isChild ? coread.addFirstMyNote : coread.addFirstNote} onPress={write} />
        )}
        {load.data && <LastReading />}
      </View>
    </>
  );
}

/**
 * Drawn only once `load.data` is there; before that, a missing log could not be told from a first
 * reading.
 */
function LastReading() {
  const s = useStyles();
  const { t, lastLog } = useSession();
  const { coread, shortDate } = t;
  return (
    <Text style={[s.line, s.last]}>
      {lastLog
        ? coread.lastRead(lastLog.page_no, shortDate(lastLog.read_at), lastLog.user_name)
        : coread.firstRead}
    </Text>
  );
}

const useStyles = themedStyles(() => ({
  secret: { flexDirection: 'row', alignItems: 'center', gap: 6, marginTop: -4, marginBottom: 10 },
  line: { fontFamily: Font.regular, fontSize: 13, lineHeight: 18, color: ON_DARK.ink3 },
  last: { marginTop: 14 },
}));
