/*
 * Compares two states of the dictionaries by running itself once in each. With `--explain`, it
 * prints a line for each word: the word, a tab and its explanation. Without it, `showChanges`
 * unpacks a commit into a temporary folder, starts the script there and here, and compares the
 * lines by what stands before the tab.
 */
import { execFileSync } from 'node:child_process';
import { copyFileSync, mkdtempSync, readFileSync, rmSync, symlinkSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join, resolve } from 'node:path';

import { EVERY_ENTRY } from '../service/books/offered';
import { chineseEntries, splitChinese } from '../service/words/chinese/dictionary';
import { lookUpWord } from '../service/words/look-up-word';
import { sentencesOf } from '../service/words/page-text';

/**
 * Shows every explanation of a word that is another one than in the last commit, since a line in
 * `service/words` can change hundreds. It takes about two minutes.
 * npx tsx scripts/changed-words.ts
 * With the name of a commit, it compares with that one.
 */
const EXPLAIN = '--explain';
const SELF = 'scripts/changed-words.ts';

function explained(word: string, sentence: string | null): string {
  const { phonetic, senses, pick } = lookUpWord(word, sentence);
  const said = senses.map(({ pos, zh, en }) => [pos, zh, en].filter(Boolean).join(' '));
  // A pick of 2 is shown as (3). One of 0 adds nothing, just like none.
  const shown = `${phonetic ?? ''} ${said.join(' | ')}${pick ? ` (${pick + 1})` : ''}`;
  // The sentence belongs to the key, so a word has one entry by itself and one for each sentence.
  return `${word}${sentence ? ` in "${sentence}"` : ''}\t${shown}`;
}

/** All words of the dictionaries, and those of the invented books' summaries in their sentences. */
function explainAll(): string[] {
  const english = readFileSync('service/words/english/ecdict/words.txt', 'utf8')
    .split('\n')
    .map((line) => line.split('\t')[0]!);
  const chinese = chineseEntries().map(({ simplified }) => simplified);
  const sentences = EVERY_ENTRY.flatMap(({ summary = [] }) => summary.flatMap(sentencesOf));
  const inSentences = sentences.flatMap((sentence) => {
    // A sentence without Latin letters gives its Chinese words and also each single character.
    const words = sentence.match(/[a-z'-]+/gi) ?? [...splitChinese(sentence), ...sentence];
    return words.map((word) => explained(word, sentence));
  });
  const alone = [...english, ...chinese].filter(Boolean).map((word) => explained(word, null));
  return [...new Set([...alone, ...inSentences])];
}

/**
 * The paths are relative, so `cwd` decides whose dictionaries are explained. Node.js would stop
 * the child at its default limit of 1 MiB of output.
 */
const explainIn = (folder: string): string[] =>
  execFileSync('node', ['--import', 'tsx', SELF, EXPLAIN], {
    cwd: folder,
    encoding: 'utf8',
    maxBuffer: Infinity,
  }).split('\n');

function showChanges(commit: string): void {
  const former = mkdtempSync(join(tmpdir(), 'words-'));
  try {
    const files = execFileSync('git', ['archive', commit], { maxBuffer: Infinity });
    execFileSync('tar', ['x', '-C', former], { input: files });
    // The archive holds only what is committed, so the packages are borrowed from here. Both runs
    // use the same ones.
    symlinkSync(resolve('node_modules'), join(former, 'node_modules'));
    // Today's script replaces the one of the commit, so that both sides print their lines in the
    // same form.
    copyFileSync(SELF, join(former, SELF));
    const read = (lines: string[]) =>
      new Map(lines.map((line) => line.split('\t') as [string, string]));
    const before = read(explainIn(former));
    // A new word counts as changed, with nothing before it. One that is gone isn't shown, as only
    // today's words are gone through.
    const changed = [...read(explainIn('.'))].filter(([word, now]) => before.get(word) !== now);
    for (const [word, now] of changed)
      console.log(`${word}\n  - ${before.get(word) ?? ''}\n  + ${now}`);
    console.log(`${changed.length} of ${before.size} explanations have changed`);
  } finally {
    // This removes the link to `node_modules`, not the packages behind it.
    rmSync(former, { recursive: true });
  }
}

if (process.argv.includes(EXPLAIN)) process.stdout.write(explainAll().join('\n'));
else showChanges(process.argv[2] ?? 'HEAD');
