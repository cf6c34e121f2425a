import { strings } from '@/strings';

import { buildForTests } from '../../scripts/build';
import { ENTRIES, isbnOf } from '../../service/catalogue/books';
import { button, getIn } from '../browser/enter';
import { openPhone } from '../browser/open';
import { startApp } from '../browser/start-app';
import { steerCamera } from '../browser/steered-camera';
import { figure, median } from './figure';

const BOOKS = ['thunder', 'moss', 'adun-awake', 'ducks', 'buttons', 'maps', 'soup-sea', 'receipts'];
/**
 * How much later the sheet may come while the service is silent. Some of that is chance, since a
 * browser's camera only looks for barcodes a few times a second. A sheet that waited for an answer
 * would take longer.
 */
const MOST_LATER_MS = 1000;

/**
 * The time from a barcode to the sheet of its book, with a service that answers and a silent one.
 */
export async function benchScan(): Promise<void> {
  buildForTests();
  const { home, scan } = strings('en');
  const app = await startApp({ sample: true });
  const { context, page } = await openPhone();
  const camera = await steerCamera(page);
  try {
    await page.goto(app.url);
    await getIn(page, 'parent');
    let isSilent = false;
    await page.route('**/api/**', (request) => (isSilent ? undefined : request.continue()));
    await button(page, home.batchCheckin).tap();
    const took = { answered: [] as number[], silent: [] as number[] };
    for (const [round, key] of BOOKS.entries()) {
      isSilent = round % 2 === 1;
      const start = performance.now();
      await camera.show(isbnOf(ENTRIES.find((entry) => entry.key === key)!));
      await button(page, scan.submitCheckin).waitFor();
      took[isSilent ? 'silent' : 'answered'].push(performance.now() - start);
      await camera.show(null);
      await page.keyboard.press('Escape');
      // After each barcode, the scanner takes no other one for a while.
      await page.waitForTimeout(2500);
    }
    const [answered, silent] = [median(took.answered), median(took.silent)];
    figure(
      'sheet of a scanned book while the service is silent',
      `${silent.toFixed(0)} ms, with answers ${answered.toFixed(0)} ms`,
      silent <= answered + MOST_LATER_MS,
    );
  } finally {
    await context.close();
    await app.close();
  }
}
