import { buffer } from 'node:stream/consumers';

import { Refusal } from '../core/refusal';
import { readTable } from './table';

/** What is said of a table, by a process that may come to harm over it. */
async function main(): Promise<void> {
  const file = await buffer(process.stdin);
  const answer = (): unknown => {
    try {
      return { books: readTable(file) };
    } catch (error) {
      if (!(error instanceof Refusal)) throw error;
      return { refused: [error.status, error.code] };
    }
  };
  process.stdout.write(JSON.stringify(answer()));
}

void main();
