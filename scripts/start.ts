import { build, WEB_ROOT } from './build';
import { run } from './run';

build(['web']);
run('npx', ['tsx', 'service/main.ts'], { WEB_ROOT });
