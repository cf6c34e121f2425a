/*
 * Bundles the app with esbuild once, then evaluates that bundle anew for each run, inside a
 * function whose parameters shadow the globals. So each evaluation gets module state of its own,
 * while its clock, timers, random numbers and `fetch` lead to the run and its world.
 */
import { createRequire } from 'node:module';
import { join } from 'node:path';
import { compileFunction } from 'node:vm';

import { buildSync } from 'esbuild';

import type * as AppModules from './app';
import { type AppRun } from './app-run';

export type App = typeof AppModules;

/** The app's modules in one piece, so that each phone can have its own copy of all of them. */
function bundleApp(): string {
  const { outputFiles } = buildSync({
    entryPoints: [join(__dirname, 'app.ts')],
    tsconfig: join(__dirname, 'tsconfig.json'),
    bundle: true,
    write: false,
    platform: 'node',
    external: ['react'],
  });
  return outputFiles[0]!.text;
}

type Cancel = () => void;

/** Puts the story's clock, random numbers and network in the place of the computer's. */
function globalsOf(run: AppRun): Record<string, unknown> {
  const { now, world } = run.phone;
  class PhoneDate extends Date {
    constructor(...of: [] | [number]) {
      super(...((of.length === 0 ? [now()] : of) as [number]));
    }
    static override now = now;
  }
  const setInterval = (act: () => void, ms: number): Cancel => {
    let cancel = run.after(ms, function next() {
      // The next turn is booked before `act` runs, so that `cancel` already stands for it if `act`
      // clears the interval itself.
      cancel = run.after(ms, next);
      act();
    });
    return () => cancel();
  };
  const clear = (timer?: Cancel) => timer?.();
  return {
    run,
    Date: PhoneDate,
    Math: Object.create(Math, { random: { value: world.chance.next } }),
    fetch: (url: string, init: RequestInit) => run.outside(world.carry(run.phone, url, init)),
    setTimeout: (act: () => void, ms = 0): Cancel => run.after(ms, act),
    setInterval,
    clearTimeout: clear,
    clearInterval: clear,
    console: {
      warn: () => {},
      error: (...said: unknown[]) => world.note(`${run.phone.name}: ${said.join(' ')}`),
    },
  };
}

/**
 * Compiled on the first call and kept. Its parameters are named after that run's globals and
 * filled by position, so `globalsOf` must return the same keys in the same order each time.
 */
let start: ReturnType<typeof compileFunction> | null = null;

/** Evaluates the app anew for one run. */
export function loadApp(run: AppRun): App {
  const module = { exports: {} };
  const { exports } = module;
  const globals = { module, exports, require: createRequire(__filename), ...globalsOf(run) };
  start ??= compileFunction(bundleApp(), Object.keys(globals));
  start(...Object.values(globals));
  // Read from `module` again, because the bundle puts a new object in the place of `exports`.
  return module.exports as App;
}
