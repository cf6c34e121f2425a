import { execFile } from 'node:child_process';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { promisify } from 'node:util';

import { fairTurns } from '../core/fair-turns';
import { Refusal } from '../core/refusal';
import { type Listed, refuse } from './table';

/** On a slow computer most of it goes by before the process has begun to read. */
const LONGEST_MS = 30_000;
const MOST_MEMORY_MB = 400;
const LONGEST_ANSWER = 50_000_000;

const COMMAND = [
  `--max-old-space-size=${MOST_MEMORY_MB}`,
  '--import',
  pathToFileURL(require.resolve('tsx')).href,
  join(__dirname, 'table-process.ts'),
];

const run = promisify(execFile);
const oneByOne = fairTurns();

/**
 * The books that a spreadsheet lists. A few letters can make a table that fills all memory, so each
 * is read in a process of its own, which ends with it.
 */
export const readTableApart = (
  household: string,
  file: Buffer,
  longest = LONGEST_MS,
): Promise<Listed[]> => oneByOne(household, () => readNext(file, longest));

async function readNext(file: Buffer, longest: number): Promise<Listed[]> {
  const limits = { timeout: longest, maxBuffer: LONGEST_ANSWER, killSignal: 'SIGKILL' } as const;
  const reading = run(process.execPath, COMMAND, limits);
  // It may end before it has read everything.
  reading.child.stdin?.on('error', () => {}).end(file);
  const answer = await reading.catch((error) => {
    if (error.signal) return null;
    throw error;
  });
  // Who had to be ended, even in the moment of answering, had a table that nobody could mean.
  if (!answer?.stdout) throw refuse('format');
  const { books, refused } = JSON.parse(answer.stdout);
  if (refused) throw new Refusal(...(refused as [number, string]));
  return books;
}
