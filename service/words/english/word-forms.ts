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
  say:said make:made take:took,taken give:gave,given find:found think:thought tell:told
  leave:left feel:felt bring:brought begin:began,begun keep:kept hold:held write:wrote,written
  stand:stood hear:heard mean:meant meet:met run:ran pay:paid sit:sat show:shown
  speak:spoke,spoken lie:lay,lain lead:led grow:grew,grown lose:lost fall:fell,fallen
  send:sent build:built draw:drew,drawn break:broke,broken bear:bore,borne spend:spent rise:rose,risen
  drive:drove,driven buy:bought wear:wore,worn choose:chose,chosen eat:ate,eaten drink:drank,drunk
  sing:sang,sung swim:swam,swum ring:rang,rung sink:sank,sunk spring:sprang,sprung shake:shook,shaken
  wake:woke,woken steal:stole,stolen freeze:froze,frozen throw:threw,thrown fly:flew,flown
  blow:blew,blown know:knew,known catch:caught teach:taught fight:fought sleep:slept sweep:swept
  weep:wept creep:crept dream:dreamt leap:leapt light:lit hide:hid,hidden bite:bit,bitten
  ride:rode,ridden shine:shone shoot:shot stick:stuck dig:dug hang:hung swing:swung sting:stung
  cling:clung win:won dive:dove feed:fed bend:bent lend:lent tear:tore,torn swear:swore,sworn
  get:got,gotten slide:slid spin:spun kneel:knelt sell:sold shrink:shrank,shrunk fling:flung
  weave:wove,woven flee:fled speed:sped lean:leant learn:learnt spell:spelt spill:spilt burn:burnt
  smell:smelt strike:struck spit:spat lay:laid wind:wound sew:sewn sow:sown mow:mown stride:strode
  slay:slew,slain tread:trod,trodden string:strung wring:wrung sling:slung
  stink:stank,stunk spoil:spoilt bleed:bled shear:shorn swell:swollen`,
);
const OTHERS = formsIn(
  `person:people ox:oxen goose:geese louse:lice wolf:wolves leaf:leaves knife:knives wife:wives life:lives
  half:halves shelf:shelves elf:elves hoof:hooves calf:calves scarf:scarves dwarf:dwarves
  loaf:loaves thief:thieves good:better,best bad:worse,worst`,
);

/** The verb of an irregular form. "Became" is made as "came", and "understood" as "stood". */
function verbOf(form: string): string | undefined {
  const [, before = '', rest = ''] =
    /^(a|be|for|mis|out|over|re|under|un|with)(.+)$/.exec(form) ?? [];
  const verb = PAST.get(rest);
  return PAST.get(form) ?? (verb && before + verb);
}

/** Whether only verbs have such a form, as "running" and "fell", though some are also nouns: "saw". */
export const isVerbForm = (word: string): boolean => !!verbOf(word) || /(ing|ed)$/.test(word);

const ENDINGS: [ending: string, base: string][] = [
  ['men', 'man'],
  ['mice', 'mouse'],
  ['feet', 'foot'],
  ['teeth', 'tooth'],
  ['children', 'child'],
  ['ies', 'y'],
  ['es', ''],
  ['s', ''],
  ['ied', 'y'],
  ['ed', 'e'],
  ['ed', ''],
  ['ying', 'ie'],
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
  const irregular = verbOf(word) ?? OTHERS.get(word);
  if (irregular) forms.add(irregular);
  for (const [ending, base] of ENDINGS) {
    const stem = word.slice(0, -ending.length);
    // "Sing" is no form of "see", but "tying" is one of "tie", and "men" of "man".
    if (!word.endsWith(ending) || (stem.length < 2 && base.length < 2)) continue;
    // "Goes" comes from "go", but "bees" don't come from "be".
    if (ending === 'es' && !/([sxzo]|[cs]h)$/.test(stem)) continue;
    // "Hoped" comes from "hope", since "hop" would double its end.
    if (!base && !/s$/.test(ending) && /^[^aeiou]*[aeiou][^aeiouwxy]$/.test(stem)) continue;
    forms.add(stem + base);
    // "running" has doubled what "run" ends with.
    if (!base && /([^aeiou])\1$/.test(stem)) forms.add(stem.slice(0, -1));
  }
  // "Woke up" comes from "wake up".
  const [, verb = '', rest = ''] = /^(\S+)( .+)$/.exec(word) ?? [];
  if (verb) for (const base of baseForms(verb)) forms.add(base + rest);
  return [...forms];
}
