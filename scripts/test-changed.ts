import { execFileSync } from 'node:child_process';

import { JEST } from './run';
import { sideBySide, tellEnd } from './side-by-side';

/** A quick check of changed files: lints only these, and runs only the tests that use them. */
const filesOf = (...args: string[]) =>
  execFileSync('git', [...args, '-z'], { encoding: 'utf8' })
    .split('\0')
    .filter(Boolean);

const changed = [
  ...filesOf('diff', 'HEAD', '--name-only', '--diff-filter=d'),
  ...filesOf('ls-files', '--others', '--exclude-standard'),
];
const ESLINT = 'node_modules/eslint/bin/eslint.js';
const QUIETLY = ['--max-warnings', '0', '--no-warn-ignored', '--pass-on-no-patterns'];

void sideBySide([
  { name: 'Type check', args: [process.env.npm_execpath!, 'run', 'typecheck'] },
  { name: 'Lint', args: [ESLINT, ...QUIETLY, ...changed] },
  { name: 'Unit tests', args: [JEST, '--onlyChanged'] },
]).then(tellEnd);
