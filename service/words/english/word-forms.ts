const formsIn = (list: string): Map<string, string> =>
  new Map(
    list.split(/\s+/).flatMap((line) => {
      const [base, forms] = line.split(':') as [string, string];
      return forms.split(',').map((form): [string, string] => [form, base]);
    }),
  );

/** Forms that no rule makes, as they stand in children's books. */
const PAST = formsIn(
  `be:am,is,are,was,were,been have:has,had do:does,did,done go:went,gone come:came see:saw,seen
  say:said make:made take:took,taken give:gave,given find:found think:thought tell:told become:became
  leave:left feel:felt put:put bring:brought begin:began,begun keep:kept hold:held write:wrote,written
  stand:stood hear:heard let:let mean:meant set:set meet:met run:ran pay:paid sit:sat
  speak:spoke,spoken lie:lay,lain lead:led read:read grow:grew,grown lose:lost fall:fell,fallen
  send:sent build:built draw:drew,drawn break:broke,broken spend:spent cut:cut rise:rose,risen
  drive:drove,driven buy:bought wear:wore,worn choose:chose,chosen eat:ate,eaten drink:drank,drunk
  sing:sang,sung swim:swam,swum ring:rang,rung sink:sank,sunk spring:sprang,sprung shake:shook,shaken
  wake:woke,woken steal:stole,stolen freeze:froze,frozen throw:threw,thrown fly:flew,flown
  blow:blew,blown know:knew,known catch:caught teach:taught fight:fought sleep:slept sweep:swept
  weep:wept creep:crept dream:dreamt leap:leapt light:lit hide:hid,hidden bite:bit,bitten
  ride:rode,ridden shine:shone shoot:shot stick:stuck dig:dug hang:hung swing:swung sting:stung
  cling:clung win:won dive:dove feed:fed bend:bent lend:lent tear:tore,torn swear:swore,sworn forget:forgot
  get:got,gotten slide:slid spin:spun kneel:knelt sell:sold shrink:shrank,shrunk fling:flung
  weave:wove,woven awake:awoke forgive:forgave flee:fled speed:sped lean:leant learn:learnt
  spell:spelt spill:spilt burn:burnt strike:struck understand:understood spit:spat lay:laid`,
);
const OTHERS = formsIn(
  `child:children grandchild:grandchildren man:men woman:women foot:feet tooth:teeth goose:geese
  mouse:mice ox:oxen person:people wolf:wolves leaf:leaves knife:knives wife:wives life:lives
  half:halves shelf:shelves elf:elves hoof:hooves calf:calves scarf:scarves dwarf:dwarves
  loaf:loaves thief:thieves good:better,best bad:worse,worst`,
);

/** Whether the word tells what somebody has done, as "fell", though some are also nouns: "saw". */
export const isPast = (word: string): boolean => PAST.has(word);

/** Whether only verbs have such a form, as "running" and "fell". */
export const isVerbForm = (word: string): boolean => PAST.has(word) || /(ing|ed)$/.test(word);

const ENDINGS: [ending: string, base: string][] = [
  ['ies', 'y'],
  ['es', ''],
  ['s', ''],
  ['ied', 'y'],
  ['ed', 'e'],
  ['ed', ''],
  ['ing', 'e'],
  ['ing', ''],
  ['iest', 'y'],
  ['ier', 'y'],
  ['est', ''],
  ['est', 'e'],
  ['er', ''],
  ['er', 'e'],
];

/** The words that this one may be a form of, beginning with itself. */
export function baseForms(form: string): string[] {
  const word = form.replace(/'s?$/, '');
  // Some write "ice-cream", and some "ice cream".
  const spelled = [' ', '-', ''].map((between) => word.replace(/[ -]/g, between));
  const forms = new Set([form, word, ...spelled]);
  const irregular = PAST.get(word) ?? OTHERS.get(word);
  if (irregular) forms.add(irregular);
  for (const [ending, base] of ENDINGS) {
    const stem = word.endsWith(ending) ? word.slice(0, -ending.length) : '';
    if (stem.length < 2) continue;
    forms.add(stem + base);
    // "running" has doubled what "run" ends with.
    if (!base && stem.at(-1) === stem.at(-2)) forms.add(stem.slice(0, -1));
  }
  // "Woke up" comes from "wake up".
  const [, verb = '', rest = ''] = /^(\S+)( .+)$/.exec(word) ?? [];
  if (verb) for (const base of baseForms(verb)) forms.add(base + rest);
  return [...forms];
}
