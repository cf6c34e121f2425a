const SLANG =
  /slang(?!\) wow)|vulgar\b|derog|disparag|offensive term|coarse term|expletive|obscen|ethnic slur|damn|blast it|fuck|bastard|bitch|\(mild insult|take (liberties|advantage of sb)|sexually harass|innuendo|bullshit|\bcrap!|^@$|^at symbol$/i;
const INSULT =
  /insulting term|terms? of abuse|low opinion of|sometimes offensive|dialect\) stupid|discriminatory|despised|half-witted|\b(idiot|idiocy|moron|beat it!)|thoroughly disliked|subnormal intelligence|untidy woman|unpleasant (girl|wom)|incompetent fool|obnoxious|cuckold|blockhead|lunatic|\bcripple|despicable/i;
const SEX =
  /^(breast|sex|gay)$|gay \(loan|\b(sexual|sex (appeal|organ|with)|(have|had|promiscuous) sex|opposite sex|homosexual|cohabit|contracepti|virgin\b|mistress|concubine|lecher|dissolute|make love|hickey|love bite|amorous|seduc|erotic|porn|lewd|prostitut|whore|brothel|aroused state|lust\b|adulter(y|er|ess)\b|copulat|fornicat|intercourse|orgasm|(to|gang) rape|rapist|sodomy|lovemaking|promiscuous|licentious|condom\b|sperm\b(?! whale)|menstru|miscarriage|sanitary towel|clitoris|impotence|masturbat|ejaculat|genital|penis|vulva|vagina|pubic|anus|testic|reproductive (gland|tract|cell)|excretory opening|discharge of blood|buttocks|boob|breasts\b|mammary|milk-secreting|pussy\b(?! willow)|slut|tits\b)/i;
const NIGHTLIFE =
  /in a nightclub|in search of women|(pick up|chase after) girls|powerful older men|\(young\) woman|underpants worn by women|women's underwear/i;
const DRUGS =
  /street name|take drugs|get drunk|knockout drops|marijuana|cannabis|cocaine|heroin\b|amphetamine|hallucin|narcotic|stimulant|(recreational|illegal) drugs|alcohol|table wine|whiskey|liquor\b|intoxicated/i;
const CRUELTY =
  /torture|electrocution|suicide|kill(ing|s)? (yourself|oneself|himself)|homicide|employs terror|kidnap|exterminate|bury alive|corporal punishment|execute \(sb|\bstabs\b|slap sb|enemy soldier|nuclear bomb/i;
const TOILET = /defecat/i;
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
  return left.length > 0 ? left : meanings;
}
