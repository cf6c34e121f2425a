import { build, WEB_ROOT } from './build';
import { keepRunning } from './keep-running';

/** Only here: what is developed or tested sends nothing out. */
const OPEN_LIBRARY = process.env.OPEN_LIBRARY ?? 'https://openlibrary.org';

build(['web']);
keepRunning(['--import', 'tsx', 'service/main.ts'], { WEB_ROOT, OPEN_LIBRARY });
