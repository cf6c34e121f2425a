/*
 * Draws a saved word as one page: heading with edit button, pronunciation, meanings, and the
 * sentence or photo it came from. `WordView` settles the word's language first, because the
 * pronunciation, the kind label and the part-of-speech labels depend on it. Meanings are cut down
 * to those with a gloss in the user's interface language, and when none is left a button offers
 * the look-up instead. `FromBook` gets the same word and decides by itself how much of the source
 * there is to show. The lookup and the editing belong to the caller, which is told through
 * callbacks.
 */
import { Pressable, View } from 'react-native';

import { type VocabWord } from '@/store/vocabulary';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, ON_DARK, Radius, themedStyles } from '@/ui/theme';
import { useStrings, useUiLang } from '@/ui/use-strings';

import { PagePicture, usePagePhoto } from './page-picture';
import {
  detectWordLang,
  displaySenses,
  phoneticText,
  posLabel,
  senseGloss,
  sensesOf,
} from './senses';

/**
 * Part-of-speech codes that make a word count as an idiom. One sense with such a code is enough.
 */
const IDIOM = new Set(['idiom', 'lit', 'fig']);

/** What kind of Chinese word it is, where that is worth telling. */
function chineseKind(word: VocabWord): 'idiom' | 'char' | null {
  // This test comes first, so a single character with an idiomatic sense is reported as an idiom,
  // not as a character.
  if (sensesOf(word).some(({ pos }) => pos && IDIOM.has(pos))) return 'idiom';
  // Matches exactly one UTF-16 unit in this range. Two characters give null, and so does a rare
  // character stored as a surrogate pair.
  return /^[\u3400-\u9fff]$/.test(word.word) ? 'char' : null;
}

interface WordViewProps {
  word: VocabWord;
  /** The page's photo, while it is on this phone. */
  photoUri: string | null;
  /**
   * While true, the look-up button is disabled and its text says that the search is running.
   */
  looking: boolean;
  /**
   * Can be called only while no meaning is listed, since the button isn't drawn otherwise.
   */
  onLookUp: () => void;
  onEdit: () => void;
}

/** A word, what it means and where it stood. */
export function WordView({ word, photoUri, looking, onLookUp, onEdit }: WordViewProps) {
  const s = useStyles();
  const uiLang = useUiLang();
  const { coread: t, shortDate } = useStrings();
  // The stored language wins; the spelling is examined only when none is stored.
  const lang = word.lang ?? detectWordLang(word.word);
  const phonetic = phoneticText(word.ipa, lang);
  const kind = lang === 'zh' ? posLabel(chineseKind(word), uiLang, 'zh') : null;
  // Senses without a gloss in the interface language are dropped here, before the empty check
  // below. A word that has senses only in another language therefore still offers the look-up.
  const senses = displaySenses(sensesOf(word), uiLang).filter((one) => senseGloss(one, uiLang));
  return (
    <View style={s.page}>
      <View>
        <View style={s.wordRow}>
          <Text accessibilityRole="header" style={s.word}>
            {word.word}
          </Text>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={t.menuEdit}
            hitSlop={10}
            onPress={onEdit}
            style={s.edit}
          >
            <MIcon name="edit" size={18} color={ON_DARK.ink2} />
          </Pressable>
        </View>
        <View style={s.facts}>
          {phonetic && <Text style={s.phonetic}>{phonetic}</Text>}
          {kind && <Text style={s.kind}>{kind}</Text>}
        </View>
      </View>
      <View style={s.section}>
        <Text style={s.label}>{t.meanings}</Text>
        {senses.map((sense, at) => (
          <View key={at} style={s.sense}>
            <Text style={s.pos}>{posLabel(sense.pos, uiLang, lang)}</Text>
            <Text style={s.gloss}>{senseGloss(sense, uiLang)}</Text>
          </View>
        ))}
        {senses.length === 0 && (
          <Pressable accessibilityRole="button" disabled={looking} hitSlop={8} onPress={onLookUp}>
            <Text style={s.waiting}>{looking ? t.lookingUp : t.noMeaning}</Text>
          </Pressable>
        )}
      </View>
      <FromBook word={word} photoUri={photoUri} />
      <Text style={s.foot}>{t.addedBy(word.user_name, shortDate(word.created_at))}</Text>
    </View>
  );
}

/**
 * Shows the source in one of three forms: a card if there is a sentence or a photo, the bare page
 * number if that is all there is, or nothing.
 */
function FromBook({ word, photoUri }: Pick<WordViewProps, 'word' | 'photoUri'>) {
  const s = useStyles();
  const { coread: t } = useStrings();
  // Depends on `photo_url` alone, so the picture's place is kept even while `photoUri` is null.
  const photo = word.photo_url ? { path: word.photo_url, uri: photoUri } : null;
  // The hook has to run on every render, so it stands before the early return and takes null when
  // there is no photo. Its result decides whether the privacy note appears.
  const isShown = !!usePagePhoto(photo);
  // A page number of 0 counts as missing, just like null.
  const page = word.page_no ? t.pageN(word.page_no) : null;
  if (!word.sentence && !photo) return page && <Text style={s.foot}>{page}</Text>;
  return (
    <View style={s.section}>
      <View style={s.head}>
        <Text style={s.label}>{t.fromBook}</Text>
        {page && <Text style={s.foot}>{page}</Text>}
      </View>
      <View style={s.card}>
        <View style={s.lines}>
          {word.sentence && <Text style={s.sentence}>{word.sentence}</Text>}
          {word.sentence_trans && <Text style={s.trans}>{word.sentence_trans}</Text>}
        </View>
        {photo && <PagePicture photo={photo} label={t.fieldPhoto} />}
      </View>
      {isShown && <Text style={s.foot}>{t.photoPrivate}</Text>}
    </View>
  );
}

/**
 * The accent colour of the part-of-speech label is the only value taken from the theme passed in;
 * the other colours are the fixed `ON_DARK` ones.
 */
const useStyles = themedStyles((c) => ({
  page: { gap: 26 },
  wordRow: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  word: {
    flexShrink: 1,
    fontFamily: Font.bold,
    fontSize: 38,
    lineHeight: 48,
    color: ON_DARK.ink,
  },
  edit: {
    width: 34,
    height: 34,
    borderRadius: 17,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: ON_DARK.fill,
  },
  facts: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  phonetic: { fontFamily: Font.regular, fontSize: 16, lineHeight: 23, color: ON_DARK.ink2 },
  kind: {
    paddingHorizontal: 8,
    paddingVertical: 2,
    borderRadius: 7,
    overflow: 'hidden',
    backgroundColor: ON_DARK.fill,
    fontFamily: Font.medium,
    fontSize: 12,
    lineHeight: 17,
    color: ON_DARK.ink2,
  },
  section: { gap: 10 },
  head: { flexDirection: 'row', alignItems: 'baseline', justifyContent: 'space-between' },
  label: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: ON_DARK.ink3 },
  sense: { flexDirection: 'row', gap: 12 },
  pos: {
    minWidth: 34,
    fontFamily: Font.semibold,
    fontSize: 15,
    lineHeight: 24,
    color: c.accent,
  },
  gloss: { flex: 1, fontFamily: Font.regular, fontSize: 17, lineHeight: 25, color: ON_DARK.ink },
  waiting: { fontFamily: Font.regular, fontSize: 15, lineHeight: 22, color: ON_DARK.ink2 },
  card: {
    flexDirection: 'row',
    gap: 14,
    padding: 16,
    borderRadius: Radius.card,
    backgroundColor: ON_DARK.fill,
  },
  lines: { flex: 1, gap: 8 },
  sentence: { fontFamily: Font.medium, fontSize: 17, lineHeight: 26, color: ON_DARK.ink },
  trans: { fontFamily: Font.regular, fontSize: 14, lineHeight: 21, color: ON_DARK.ink2 },
  foot: { fontFamily: Font.regular, fontSize: 13, lineHeight: 18, color: ON_DARK.ink3 },
}));
