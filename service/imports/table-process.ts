import { buffer } from 'node:stream/consumers';

import { Refusal } from '../core/refusal';
import { readTable } from './table';

/**
 * Reads a table and prints its books. This is a process of its own, since some tables would use up
 * all the memory.
 */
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
