/*
 * Hands the entry of the bench to `run`, with tsx loaded first.
 */
import { run } from './run';

run(['--import', 'tsx', 'tests/bench/main.ts'], { TSX_TSCONFIG_PATH: 'tests/bench/tsconfig.json' });
