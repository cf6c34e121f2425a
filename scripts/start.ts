import { build } from './build';
import { isBuiltFrom, sourceOf } from './built';
import { keepRunning } from './keep-running';
import { runQuietly } from './run';

/** Only here: what is developed or tested sends nothing out. */
const OPEN_LIBRARY = process.env.OPEN_LIBRARY ?? 'https://openlibrary.org';

/** A family's own app stands apart: whoever tries the sample family, or runs the tests, leaves it alone. */
const FOLDER = process.env.NODE_ENV?.trim() === 'production' ? 'dist/own' : 'dist';

const SERVICE = ['--import', 'tsx', 'service/main.ts'];
const env = { WEB_ROOT: `${FOLDER}/web`, OPEN_LIBRARY };

// A build replaces the app of a service that still runs, so a start that is refused must end before it.
runQuietly('Looking at settings, port and data', [...SERVICE, '--may-start'], env);
if (!isBuiltFrom(sourceOf(process.env), env.WEB_ROOT)) build(['web'], {}, FOLDER);
keepRunning(SERVICE, env);
