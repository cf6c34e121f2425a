import { build } from './build';
import { isBuiltFrom, isInstalled, sourceOf } from './built';
import { keepRunning } from './keep-running';
import { runQuietly } from './run';

/** A default for `npm start` alone: in development and tests, Open Library isn't asked. */
const OPEN_LIBRARY = process.env.OPEN_LIBRARY ?? 'https://openlibrary.org';

/**
 * A family's own app has a folder of its own. So it isn't replaced by a build for the sample family
 * or for the tests.
 */
const FOLDER = process.env.NODE_ENV?.trim() === 'production' ? 'dist/own' : 'dist';

const SERVICE = ['--import', 'tsx', 'service/main.ts'];
const env = { WEB_ROOT: `${FOLDER}/web`, OPEN_LIBRARY };

// With the packages of another version, the service may end as soon as somebody opens a page.
if (!isInstalled()) {
  console.error('The installed packages belong to another version. Run this first: npm ci');
  process.exit(1);
}

// A build replaces the app of a service that may still be running. So this first looks whether
// another start is possible at all, and ends if it isn't.
runQuietly('Looking at settings, port and data', [...SERVICE, '--may-start'], env);
if (!isBuiltFrom(sourceOf(process.env), env.WEB_ROOT)) build(['web'], {}, FOLDER);
keepRunning(SERVICE, env);
