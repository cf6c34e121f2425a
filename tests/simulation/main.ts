import { parseArgs } from 'node:util';

import { tellStory } from './story';

/**
 * Makes up stories of what may happen to a family, and reports whether anything gets lost:
 * npm run simulate -- --from 1 --seeds 100
 * With --row and the beginning of a row's id, the log also shows how this row is sent and received.
 */
const { values } = parseArgs({
  options: {
    from: { type: 'string', default: '1' },
    seeds: { type: 'string', default: '5' },
    row: { type: 'string' },
  },
});

async function main() {
  const first = Number(values.from);
  const count = Number(values.seeds);
  let isWhole = true;
  // Stays 1 until all stories are told. If a story waits for something that never comes, the
  // process ends early, without an error.
  process.exitCode = 1;
  for (let seed = first; seed < first + count; seed += 1) {
    const { log, losses } = await tellStory(seed, values.row);
    if (losses.length === 0) continue;
    console.log([...log, '', ...losses, '', `Seed ${seed} ends with a loss`].join('\n'));
    isWhole = false;
  }
  console.log(`Told ${count} stories from seed ${first} on`);
  if (isWhole) process.exitCode = 0;
}

void main();
