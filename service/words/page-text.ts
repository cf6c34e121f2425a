import { readLetters } from '../core/letters';

/** The text recognition also finds letters in pictures, but is less sure of them. */
const LEAST_SURE = 45;

const HAN = '[\\u3400-\\u9fff，。！？、；：“”]';
/** The text recognition puts a blank after each Chinese character. */
const BETWEEN_HAN = new RegExp(`(?<=${HAN})\\s+(?=${HAN})`, 'g');
const SENTENCE = /[^.!?。！？…]+[.!?。！？…]*["'”’」]*\s*/g;

/** What a paragraph says, sentence by sentence. */
export const sentencesOf = (paragraph: string): string[] =>
  (paragraph.replace(/\s+/g, ' ').replace(BETWEEN_HAN, '').match(SENTENCE) ?? [])
    .map((sentence) => sentence.trim())
    .filter((sentence) => /[a-z]{2}|[\u3400-\u9fff]/i.test(sentence));

/** The sentences on a photographed page; none when it takes too long. */
export const readPage = async (
  household: string,
  image: Buffer,
  longest?: number,
): Promise<string[]> =>
  (await readLetters(household, image, longest))
    .filter(({ confidence }) => confidence >= LEAST_SURE)
    .flatMap(({ text }) => sentencesOf(text));
