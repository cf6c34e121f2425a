import { build, WEB_ROOT } from './build';
import { keepRunning } from './keep-running';

build(['web']);
keepRunning(['--import', 'tsx', 'service/main.ts'], { WEB_ROOT });
