import { execFile } from 'node:child_process';
import { join } from 'node:path';
import { pathToFileURL } from 'node:url';

import { inTurn } from '@/lib/in-turn';

import { Refusal } from '../core/refusal';
import { type Listed, refuse } from './table';

const LONGEST_MS = 10_000;
const MOST_MEMORY_MB = 400;
const LONGEST_ANSWER = 50_000_000;

const COMMAND = [
  `--max-old-space-size=${MOST_MEMORY_MB}`,
  '--import',
  pathToFileURL(require.resolve('tsx')).href,
  join(__dirname, 'table-process.ts'),
];

const oneByOne = inTurn();

/**
 * The books that a spreadsheet lists. A few letters can make a table that fills all memory, so each
 * is read in a process of its own, which ends with it.
 */
export const readTableApart = (file: Buffer, longest = LONGEST_MS): Promise<Listed[]> =>
  oneByOne(
    () =>
      new Promise((resolve, reject) => {
        const limits = {
          timeout: longest,
          killSignal: 'SIGKILL',
          maxBuffer: LONGEST_ANSWER,
        } as const;
        const reader = execFile(process.execPath, COMMAND, limits, (error, answer) => {
          // One that was ended had a table that nobody could mean.
          if (error) return reject(error.signal ? refuse('format') : error);
          const { books, refused } = JSON.parse(answer);
          if (books) resolve(books);
          else reject(new Refusal(...(refused as [number, string])));
        });
        // It may end before it has read everything.
        reader.stdin?.on('error', () => {}).end(file);
      }),
  );
