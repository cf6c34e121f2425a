/*
 * Draws one marked word as a pressable card: the word itself, how it is said, and a line for each
 * of its senses. WordCard settles the language of the word once and hands it to both the phonetic
 * text and the sense lines, so the two cannot disagree. Where neither a sense nor a pronunciation
 * is known, a short status text stands in for them.
 */
import { Pressable, View } from 'react-native';

import { type VocabWord } from '@/store/vocabulary';
import { Text } from '@/ui/text';
import { Font, ON_DARK, Radius, themedStyles } from '@/ui/theme';

import {
  detectWordLang,
  displaySenses,
  phoneticText,
  posLabel,
  senseGloss,
  sensesOf,
  type WordSense,
} from '../../words/senses';
import { useSession } from '../session';

interface SenseLineProps {
  sense: WordSense;
  uiLang: string;
  wordLang: string | null;
}

/**
 * A sense for which senseGloss finds nothing is left out whole, so its label never stands there
 * without a meaning.
 */
export function SenseLine({ sense, uiLang, wordLang }: SenseLineProps) {
  const s = useStyles();
  const gloss = senseGloss(sense, uiLang);
  const label = posLabel(sense.pos, uiLang, wordLang);
  // The return comes after useStyles because hooks must run in the same order on each render.
  if (!gloss) return null;
  return (
    <Text style={s.sense}>
      {label && <Text style={s.pos}>{`${label} `}</Text>}
      {gloss}
    </Text>
  );
}

interface WordCardProps {
  word: VocabWord;
  /** Marked in this sitting. */
  isNew: boolean;
  /** Whether its meaning could not be found, for example without a connection. */
  failed: boolean;
  onPress: () => void;
}

export function WordCard({ word, isNew, failed, onPress }: WordCardProps) {
  const s = useStyles();
  const { t, uiLang, access } = useSession();
  const { coread } = t;
  // Shown only once the lookup has failed. A guest is told about the account that is needed,
  // anybody else gets the offline text.
  const unknown = access.isGuest ? t.guest.needAccount : coread.offlineFill;
  // The stored language wins; the spelling is consulted only when that is null or undefined.
  const lang = word.lang ?? detectWordLang(word.word);
  const phonetic = phoneticText(word.ipa, lang);
  const senses = displaySenses(sensesOf(word), uiLang);
  return (
    <Pressable accessibilityRole="button" onPress={onPress} style={[s.card, isNew && s.new]}>
      <View style={s.head}>
        <Text style={s.word}>{word.word}</Text>
        {phonetic && <Text style={s.phonetic}>{phonetic}</Text>}
        {isNew && <Text style={s.tag}>{coread.justAdded}</Text>}
      </View>
      {senses.map((sense, at) => (
        <SenseLine key={at} sense={sense} uiLang={uiLang} wordLang={lang} />
      ))}
      {/* Of words such as "because", the dictionaries only tell how they are said. */}
      {senses.length === 0 && !phonetic && (
        <Text style={s.waiting}>{failed ? unknown : coread.lookingUp}</Text>
      )}
    </Pressable>
  );
}

/**
 * The card has a transparent border from the start, so colouring it for a new word does not shift
 * the layout.
 */
const useStyles = themedStyles((c) => ({
  card: {
    gap: 6,
    padding: 16,
    borderRadius: Radius.card,
    borderWidth: 1,
    borderColor: 'transparent',
    backgroundColor: ON_DARK.fill,
  },
  new: { borderColor: c.accent },
  head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline', columnGap: 10 },
  word: { fontFamily: Font.bold, fontSize: 22, lineHeight: 30, color: ON_DARK.ink },
  phonetic: { fontFamily: Font.regular, fontSize: 14, lineHeight: 20, color: ON_DARK.ink3 },
  tag: { fontFamily: Font.medium, fontSize: 12, lineHeight: 17, color: c.accent },
  sense: { fontFamily: Font.regular, fontSize: 15, lineHeight: 22, color: ON_DARK.ink2 },
  pos: { fontFamily: Font.semibold, color: c.accent },
  waiting: { fontFamily: Font.regular, fontSize: 14, lineHeight: 20, color: ON_DARK.ink3 },
}));
