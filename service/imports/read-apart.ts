import { execFile } from 'node:child_process';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';
import { promisify } from 'node:util';

import { fairTurns } from '../core/fair-turns';
import { Refusal, type RefusalCode } from '../core/refusal';
import { type Listed, refuse } from './table';

/** On a slow machine, most of this time goes by before the process begins to read. */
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
 * The books that a spreadsheet lists. Even a tiny file can make a table that fills the memory. So
 * each is read in a process of its own, and at worst only that process ends.
 */
export const readTableApart = (
  household: string,
  file: Buffer,
  longest = LONGEST_MS,
): Promise<Listed[]> => oneByOne(household, () => readNext(file, longest));

async function readNext(file: Buffer, longest: number): Promise<Listed[]> {
  const limits = { timeout: longest, maxBuffer: LONGEST_ANSWER, killSignal: 'SIGKILL' } as const;
  const reading = run(process.execPath, COMMAND, limits);
  // If the process ends before it has read the whole file, writing the rest fails. Without a
  // listener, this error would end the service.
  reading.child.stdin?.on('error', () => {}).end(file);
  const answer = await reading.catch((error) => {
    if (error.signal) return null;
    throw error;
  });
  // The process took too much time or memory, and was ended, perhaps just while it answered. No
  // sensible table needs that much.
  if (!answer?.stdout) throw refuse('format');
  const { books, refused } = JSON.parse(answer.stdout);
  if (refused) throw new Refusal(...(refused as [number, RefusalCode]));
  return books;
}
