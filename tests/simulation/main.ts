import { parseArgs } from 'node:util';

import { tellStory } from './story';

/**
 * Tells what may happen to a family, and whether it loses anything:
 * npm run simulate -- --from 1 --seeds 100
 * With --row and the beginning of an id, the log tells what became of that row.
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
  // Holds until all is told: a story that waits for what never comes ends without a word.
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
