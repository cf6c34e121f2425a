import { type Meaning, meaningsInText } from './dictionary';

/**
 * The kinds of words that follow each kind in a clause, the most usual first: after "the" comes a
 * noun, or an adjective before it (`attr`). `form` is a verb as in "flew", "flies" and "flying", `aux`
 * a word such as "can", which needs a verb, and `.` the beginning and the end.
 */
const FOLLOWING = {
  '.': 'pron det n v attr adv conj prep aux form adj be to',
  det: 'n attr',
  attr: 'n attr conj',
  adj: '. conj prep to aux adv pron',
  n: '. prep conj form be v aux n to adv pron det adj',
  pron: 'v form . be aux n adj adv prep to det attr conj',
  v: 'det . prep pron adv to n adj attr conj form',
  form: 'det prep to . adv pron adj n attr conj form',
  adv: '. adj prep v form adv attr det pron conj to n',
  prep: 'det n pron attr form adj adv .',
  conj: 'pron det n attr adj v form adv prep aux be',
  aux: 'v be pron adv det n',
  be: 'adj form det adv prep pron n attr . conj to',
  to: 'v det pron be attr n',
};
type Kind = keyof typeof FOLLOWING;

/** Each step down such a list is about half as likely. */
const STEPS = new Map(
  Object.entries(FOLLOWING).flatMap(([kind, next]) =>
    next.split(' ').map((one, at): [string, number] => [`${kind} ${one}`, at]),
  ),
);
const UNHEARD = 14;

const BE = /^(am|are|be|been|is|was|were)(n't)?$|(?<!let)'(m|re|s)$/;
const AUX =
  /^(can|cannot|could|did|do|does|let's|may|might|must|shall|should|will|would)$|n't$|'ll$/;

function kindsAs(word: string, { pos, lemma }: Meaning): Kind[] {
  if (pos === 'adj') return ['adj', 'attr'];
  if (pos === 'num') return ['det'];
  if (pos !== 'v') return [pos in FOLLOWING ? (pos as Kind) : '.'];
  if (BE.test(word)) return ['be'];
  if (AUX.test(word)) return ['aux'];
  return [lemma === word ? 'v' : 'form'];
}

/** The kinds that a word can have, each with the steps by which it is less usual than the first. */
function kindsOf(word: string): [kind: Kind, steps: number][] {
  if (word === '.' || word === 'to') return [[word, 0]];
  const meanings = meaningsInText(word);
  if (/'s?$/.test(word) && meanings[0]?.lemma !== word) return [['det', 0]];
  // The dictionary lacks most names.
  if (meanings.length === 0) return [['n', 0]];
  const counts = new Map<Kind, number>();
  for (const meaning of meanings)
    for (const kind of kindsAs(word, meaning))
      counts.set(kind, (counts.get(kind) ?? 1) + meaning.met);
  const most = Math.max(...counts.values());
  return [...counts].map(([kind, count]) => [kind, Math.log2(most / count)]);
}

/** Words that may stand anywhere, so that they tell nothing about their neighbours. */
const ANYWHERE = /^(not|never|always|just|also)$/;

/** The words of the clause that has this one. */
const clauseWith = (word: string, sentence: string): string[] =>
  sentence
    .toLowerCase()
    .replace(/’/g, "'")
    .split(/[^a-z' -]+/)
    .map((clause): string[] => clause.match(/[a-z][a-z'-]*/g) ?? [])
    .find((words) => words.includes(word)) ?? [];

/**
 * What kind of word it is in a sentence. A word such as "fly" can be several kinds, and so can its
 * neighbours, so the clause can be read in many ways. The one with the fewest steps counts.
 */
export function kindIn(sentence: string, word: string): string | null {
  const words = clauseWith(word, sentence).filter((one) => one === word || !ANYWHERE.test(one));
  if (words.length === 0) return null;
  let ways: { steps: number; kinds: Kind[] }[] = [{ steps: 0, kinds: ['.'] }];
  for (const next of [...words, '.'])
    ways = kindsOf(next).map(([kind, rarity]) => {
      const longer = ways.map(({ steps, kinds }) => ({
        steps: steps + rarity + (STEPS.get(`${kinds.at(-1)} ${kind}`) ?? UNHEARD),
        kinds: [...kinds, kind],
      }));
      return longer.reduce((best, way) => (way.steps < best.steps ? way : best));
    });
  const kind = ways[0]!.kinds[words.indexOf(word) + 1]!;
  return /^(form|be|aux)$/.test(kind) ? 'v' : kind.replace('attr', 'adj');
}
