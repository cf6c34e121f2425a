/*
 * Lays out candidates side by side, each a link to the page of its book with cover, title and
 * reason. A book with notes also gets a dot on its cover and a text about their number after the
 * reason. The strip keeps no state and shows the entries in the order given.
 */
import { Pressable, View } from 'react-native';

import { CoverThumb } from '@/ui/cover-thumb';
import { openRoute } from '@/ui/open-route';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { CAND_W } from '../card-sizes';
import { ListStrip } from '../list-parts/side-scroll';
import { type Candidate } from './candidates';
import { genreLabel } from './reading-texts';

/** Books that could come next, each with its reason. */
export function CandidateStrip({ entries }: { entries: Candidate[] }) {
  const s = useStyles();
  const t = useStrings();
  const { school } = t.planPage;
  return (
    <ListStrip>
      {entries.map(({ book, why, notes }) => {
        // Candidates are only checked for a `book_id` when they are read, so `notes` may be
        // anything. Whatever isn't an array counts as no notes.
        const count = Array.isArray(notes) ? notes.length : 0;
        // Empty parts are filtered out before joining, so that the separator stands only between
        // two texts.
        return (
          <Pressable
            key={book.id}
            accessibilityRole="link"
            onPress={() => openRoute(`/book/${book.id}`)}
            style={s.card}
          >
            <View>
              <CoverThumb uri={book.cover_url} title={book.title} width={CAND_W} />
              {count > 0 && <View style={s.dot} />}
            </View>
            <Text numberOfLines={2} style={s.title}>
              {book.title}
            </Text>
            <Text numberOfLines={2} style={s.why}>
              {[school.why(why, t.goalLabel, genreLabel(t)), count > 0 ? school.noteDot(count) : '']
                .filter(Boolean)
                .join(' · ')}
            </Text>
          </Pressable>
        );
      })}
    </ListStrip>
  );
}

/**
 * The dot is positioned absolutely over the cover and takes no room in the card's column.
 */
const useStyles = themedStyles((c) => ({
  card: { width: CAND_W, gap: 4 },
  dot: {
    position: 'absolute',
    top: 6,
    left: 6,
    width: 9,
    height: 9,
    borderWidth: 1.5,
    borderColor: c.surface,
    borderRadius: 5,
    backgroundColor: c.danger,
  },
  title: { marginTop: 4, fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.ink },
  why: { fontFamily: Font.regular, fontSize: 12, lineHeight: 16, color: c.ink3 },
}));
