/*
 * Assembles the card about the family's copy from a list of row functions. Each gets the page and
 * returns what it has to show, or nothing. The card vanishes if no row has anything to say.
 */
import { View } from 'react-native';

import { Card } from '@/ui/card';
import { IconLock } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';

import { useBookPage } from '../page/book-page';
import { copyRow, hintNote, listsRow, notesRow } from './kept-rows';
import { placeRow } from './place-row';
import { planRow, reactionRow, recordsRow } from './reading-rows';
import { countsInRow, familySetRow, sameWorkNote, tallyRow } from './set-rows';
import { shelfNote } from './shelf-note';
import { wishNote } from './wish-note';

/**
 * The order here is the order on the card. These are called as plain functions and not rendered as
 * components, and not at all while access is pending, so they mustn't use hooks.
 */
const ROWS = [
  wishNote,
  placeRow,
  shelfNote,
  tallyRow,
  sameWorkNote,
  recordsRow,
  reactionRow,
  planRow,
  familySetRow,
  countsInRow,
  listsRow,
  notesRow,
  copyRow,
  hintNote,
];

/** What concerns the family's own copy, one fact in each row. */
export function HomeCard() {
  const page = useBookPage();
  const { access, t } = page;
  const s = useStyles();
  const { ink3 } = useColors();
  // `flatMap` drops a row that returns `null` or `undefined`, because `[]` adds nothing, and also
  // lets one function return several rows.
  const rows = access.pending ? [] : ROWS.flatMap((row) => row(page) ?? []);
  if (rows.length === 0) return null;
  return (
    <Card style={s.card}>
      <View style={s.head}>
        <Text accessibilityRole="header" style={s.title}>
          {t.bookHome.title}
        </Text>
        {!access.isChild && (
          <>
            <IconLock size={13} color={ink3} />
            <Text style={s.tag}>{t.notes.privateTag}</Text>
          </>
        )}
      </View>
      {rows}
    </Card>
  );
}

const useStyles = themedStyles((c) => ({
  card: { paddingBottom: 4 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 4, marginBottom: 10 },
  title: { flex: 1, fontFamily: Font.bold, fontSize: 17, lineHeight: 24, color: c.ink },
  tag: { fontFamily: Font.regular, fontSize: 11, lineHeight: 15, color: c.ink3 },
}));
