/** A pattern for explanations that have any of these texts, each on a line of its own or beside others. */
const anyOf = (list: string) =>
  new RegExp(
    list
      .trim()
      .split(/\n\s*|, /)
      .join('|'),
    'i',
  );

/**
 * String.raw keeps the backslashes, so \b arrives in the pattern as a word boundary. A comma
 * followed by a blank separates two texts, so no single text may contain one.
 */
const SLANG = anyOf(String.raw`
  slang(?!\) wow), vulgar\b, coarse term, expletive, obscen, innuendo
  derog, disparag, offensive term, ethnic slur, \(mild insult
  damn, blast it, fuck, bastard, bitch, bullshit, \bcrap!
  take (liberties|advantage of sb), sexually harass
  ^@$, ^at symbol$`);

/**
 * Plain "stupid" passes, since it counts only right after "dialect)". The pattern \bidio(t|cy)
 * finds "idiot" but spares "idiom", a label that Chinese explanations carry.
 */
const INSULT = anyOf(String.raw`
  insulting term, terms? of abuse, low opinion of, sometimes offensive, discriminatory
  despised, despicable, thoroughly disliked, obnoxious
  dialect\) stupid, half-witted, \bidio(t|cy), \bmoron, subnormal intelligence
  incompetent fool, blockhead, lunatic, \bcripple
  untidy woman, unpleasant (girl|wom), cuckold, \bbeat it!`);

/**
 * The lookaheads spare "sperm whale" and "pussy willow". ^(breast|sex|gay)$ matches only if the
 * word is the whole explanation, so "breast of a bird" passes.
 */
const SEX = anyOf(String.raw`
  ^(breast|sex|gay)$, gay \(loan, \bsexual, \bsex (appeal|organ|with), \b(have|had|promiscuous) sex
  \bopposite sex, \bhomosexual, \bcohabit, \bcontracepti, \bcondom\b, \bvirgin\b
  \bmistress, \bconcubine, \badulter(y|er|ess)\b, \bprostitut, \bwhore, \bbrothel, \bslut
  \blecher, \bdissolute, \bpromiscuous, \blicentious, \blewd, \berotic, \bporn, \bamorous, \bseduc
  \bmake love, \blovemaking, \bhickey, \blove bite, \baroused state, \blust\b
  \bcopulat, \bfornicat, \bintercourse, \borgasm, \bmasturbat, \bejaculat, \bimpotence
  \b(to|gang) rape, \brapist, \bsodomy
  \bsperm\b(?! whale), \bmenstru, \bmiscarriage, \bsanitary towel, \bdischarge of blood
  \bclitoris, \bgenital, \bpenis, \bvulva, \bvagina, \bpubic, \banus, \btestic
  \breproductive (gland|tract|cell), \bexcretory opening, \bbuttocks
  \bboob, \bbreasts\b, \btits\b, \bmammary, \bmilk-secreting, \bpussy\b(?! willow)`);

const NIGHTLIFE = anyOf(String.raw`
  in a nightclub, in search of women, (pick up|chase after) girls, powerful older men
  \(young\) woman, underpants worn by women, women's underwear`);

/**
 * The \b after "heroin" and "liquor" lets "heroine" and "liquorice" through.
 */
const DRUGS = anyOf(String.raw`
  street name, take drugs, (recreational|illegal) drugs, knockout drops, narcotic, stimulant
  marijuana, cannabis, cocaine, heroin\b, amphetamine, hallucin
  get drunk, intoxicated, alcohol, table wine, whiskey, liquor\b`);

/**
 * "execute" counts only before "(sb", so "execute a plan" passes.
 */
const CRUELTY = anyOf(String.raw`
  torture, electrocution, corporal punishment, execute \(sb, exterminate, bury alive
  suicide, kill(ing|s)? (yourself|oneself|himself), homicide, \bstabs\b, slap sb, kidnap
  employs terror, enemy soldier, nuclear bomb`);

const TOILET = /defecat/i;

/**
 * None of these patterns has the g flag, so test() keeps no position between calls and they can be
 * shared.
 */
const FOR_ADULTS = [SLANG, INSULT, SEX, NIGHTLIFE, DRUGS, CRUELTY, TOILET];

/** Slang, curses and insults. */
export const isSlang = (explanation: string): boolean => SLANG.test(explanation);

export const isForAdults = (explanation: string): boolean =>
  FOR_ADULTS.some((subject) => subject.test(explanation));

/**
 * Leaves out what the dictionaries explain for adults only: "snow" is also a drug. A word that means
 * nothing else is still explained, since a parent may have marked it.
 */
export function forChildren<T>(meanings: T[], textOf: (meaning: T) => string): T[] {
  const left = meanings.filter((meaning) => !isForAdults(textOf(meaning)));
  // This fallback is the caller's own array, while left is a new one, so sorting the result in
  // place can reorder the input. An empty list comes back empty.
  return left.length > 0 ? left : meanings;
}
