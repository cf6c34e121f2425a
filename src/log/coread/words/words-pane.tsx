/*
 * Shows the offered words as chips and, below them, the marked words as cards. The words and the
 * ids added in this sitting come from the session; the offers, the failed lookups and the way to
 * open the sheet come from `sheet`. A chip opens the sheet with its word, the add buttons open it
 * without one.
 */
import { View } from 'react-native';

import { openRoute } from '@/ui/open-route';
import { themedStyles } from '@/ui/theme';

import { AddFirst, AddPill, SectionHead } from '../notes/section-head';
import { useSession } from '../session';
import { type WordSheet } from './use-word-sheet';
import { WordCard } from './word-card';
import { WordChips } from './word-chips';

/** The words that the family has marked in this book, and those from other families. */
export function WordsPane({ sheet }: { sheet: WordSheet }) {
  const s = useStyles();
  const { t, words, added } = useSession();
  const { coread } = t;
  const isNew = ({ id }: { id: string }) => added.words.includes(id);
  // New words come first, and each group keeps its order: of a, b and c with only b new, the
  // result is b, a, c.
  const ordered = [...words.filter(isNew), ...words.filter((word) => !isNew(word))];
  // Without words the heading carries no number, not a zero.
  const count = words.length > 0 ? `  ${words.length}` : '';
  return (
    <>
      {sheet.offered.length > 0 && (
        <View>
          <SectionHead title={coread.sharedTitle} />
          <WordChips words={sheet.offered} onPick={sheet.open} />
        </View>
      )}
      <View>
        <SectionHead title={coread.familyWords + count}>
          {words.length > 0 && <AddPill label={coread.addWord} onPress={() => sheet.open()} />}
        </SectionHead>
        <View style={s.cards}>
          {ordered.map((word) => (
            <WordCard
              key={word.id}
              word={word}
              isNew={isNew(word)}
              failed={sheet.failed.has(word.id)}
              onPress={() => openRoute(`/vocab/${word.id}`)}
            />
          ))}
          {words.length === 0 && (
            <AddFirst label={coread.addFirstWord} onPress={() => sheet.open()} />
          )}
        </View>
      </View>
    </>
  );
}

const useStyles = themedStyles(() => ({ cards: { gap: 10 } }));
