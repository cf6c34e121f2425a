import { run } from './run';

run('npx', ['tsx', '--tsconfig', 'tests/bench/tsconfig.json', 'tests/bench/main.ts']);
