import { copyFile, mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { setTimeout as pass } from 'node:timers/promises';

import { createWorker, OEM } from 'tesseract.js';

import { fairTurns } from './fair-turns';

const MODULES = join(dirname(require.resolve('tesseract.js/package.json')), '..');
const LANGUAGES = ['eng', 'chi_sim'];
/**
 * How long the reader, which is a Tesseract worker, is kept when idle: it takes much memory, but
 * somebody who photographs pages soon sends the next one.
 */
const IDLE_MS = 60_000;
/** A photo that takes longer is given up, since other families wait with theirs. */
const LONGEST_MS = 30_000;

type Reader = Awaited<ReturnType<typeof createWorker>>;

/** The reader looks for all languages in one folder; their packages have one each. */
async function gatherLanguages(): Promise<string> {
  const folder = await mkdtemp(join(tmpdir(), 'reading-'));
  for (const code of LANGUAGES) {
    const name = `${code}.traineddata.gz`;
    const data = join(MODULES, '@tesseract.js-data', code, '4.0.0_best_int', name);
    await copyFile(data, join(folder, name));
  }
  return folder;
}

async function start(): Promise<Reader> {
  const langPath = await gatherLanguages();
  const reader = await new Promise<Reader>((resolve, reject) => {
    // Without `errorHandler`, an error of the reader would end the service. Some errors during its
    // start are reported only there.
    const options = { langPath, cacheMethod: 'none', errorHandler: reject };
    createWorker(LANGUAGES, OEM.LSTM_ONLY, options).then(resolve, reject);
  }).finally(() => rm(langPath, { recursive: true, force: true }));
  // The reader's thread must not keep the service running once it is told to end.
  (reader as unknown as { worker: { unref?: () => void } }).worker.unref?.();
  return reader;
}

let reader: Promise<Reader> | null = null;
let rest: NodeJS.Timeout | undefined;

function takeReader(): Promise<Reader> {
  clearTimeout(rest);
  reader ??= start().catch((error) => {
    reader = null;
    throw error;
  });
  return reader;
}

function letRest(): void {
  clearTimeout(rest);
  rest = setTimeout(() => {
    void reader?.then((idle) => idle.terminate());
    reader = null;
  }, IDLE_MS).unref();
}

/** `confidence` goes up to 100. */
type Letters = { text: string; confidence: number };
type Paragraph = Letters & { lines: Letters[] };

/**
 * The reader gets one page at a time. It is ended after a while without a new page, and pages that
 * still waited inside it would never be answered.
 */
const oneByOne = fairTurns();

/** The letters on a photo, paragraph by paragraph; none when it takes too long. */
export const readLetters = (
  household: string,
  image: Buffer,
  longest = LONGEST_MS,
): Promise<Paragraph[]> => oneByOne(household, () => readNext(image, longest));

async function readNext(image: Buffer, longest: number): Promise<Paragraph[]> {
  const page = await takeReader();
  try {
    const reading = page.recognize(image, {}, { blocks: true, text: false });
    const read = await Promise.race([reading, pass(longest, null, { ref: false })]);
    if (!read) {
      reader = null;
      void page.terminate();
      return [];
    }
    return (read.data.blocks ?? []).flatMap(({ paragraphs }) => paragraphs);
  } finally {
    letRest();
  }
}
