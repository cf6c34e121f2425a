const SLANG = /slang|vulgar|derog|disparag|offensive term|obscen|ethnic slur|damn/i;
const INSULT = /unpleasant (girl|wom)|incompetent fool|obnoxious|cuckold|blockhead/i;
const SEX =
  /\b(sexual|sex appeal|have sex|make love|hickey|love bite|amorous|seduc|erotic|porn|lewd|prostitut|whore|brothel|homosexual|lesbian|copulat|masturbat|ejaculat|genital|penis|vulva|vagina|pubic|anus|testic|reproductive gland|buttocks|boob|breasts|mammary|milk-secreting|pussy|bitch|slut|tits\b)/i;
const DRUGS = /street name|marijuana|cannabis|cocaine|heroin\b|amphetamine|hallucin|narcotic/i;
const FOR_ADULTS = [SLANG, INSULT, SEX, DRUGS];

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
