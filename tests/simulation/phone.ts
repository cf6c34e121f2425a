import { mkdtempSync, rmSync } from 'node:fs';
import { createRequire } from 'node:module';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { compileFunction } from 'node:vm';

import {
  DatabaseSync,
  type DatabaseSyncInstance,
  type StatementSyncInstance,
} from '@photostructure/sqlite';
import { buildSync } from 'esbuild';

import { type SqlRow } from '@/platform/sqlite-types';

import type * as AppModules from './app';
import { AppRun } from './app-run';
import { type Chance } from '../support/chance';
import { type Clock } from './clock';

export type App = typeof AppModules;

/** What all phones have in common. */
export interface World {
  clock: Clock;
  chance: Chance;
  /** Brings a request to the service and its answer back, or not. */
  carry: (phone: Phone, url: string, init: RequestInit) => Promise<Response>;
  note: (line: string) => void;
}

const NAMES = ['module', 'exports', 'require', 'run', 'fetch', 'console', 'Date', 'Math'];
const TIMERS = ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval'];

/** The app's modules in one piece, so that each phone can have its own copy of all of them. */
const startApp = (() => {
  const { outputFiles } = buildSync({
    entryPoints: [join(__dirname, 'app.ts')],
    tsconfig: join(__dirname, 'tsconfig.json'),
    bundle: true,
    write: false,
    platform: 'node',
    external: ['react'],
  });
  return compileFunction(outputFiles[0]!.text, [...NAMES, ...TIMERS]);
})();

/** A phone or tablet of the family: its database, its clock and the app on it. */
export class Phone {
  app!: App;
  isOnline = true;
  private run: AppRun | null = null;
  private folder = mkdtempSync(join(tmpdir(), 'wrenfold-family-'));
  private reader: DatabaseSyncInstance | null = null;
  private statements = new Map<string, StatementSyncInstance>();
  private version: unknown;
  readonly secrets = new Map<string, string>();
  readonly files = new Map<string, string>();

  constructor(
    readonly name: string,
    readonly world: World,
    /** How far its clock is off. */
    public clockError = 0,
  ) {}

  now = (): number => this.world.clock.now + this.clockError;
  pathOf = (file: string): string => join(this.folder, file);
  get isRunning(): boolean {
    return this.run !== null;
  }

  start(): App {
    const run = new AppRun(this);
    this.run = run;
    const { now, world } = this;
    class PhoneDate extends Date {
      constructor(...of: [] | [number]) {
        super(...((of.length === 0 ? [now()] : of) as [number]));
      }
      static override now = now;
    }
    const again = (act: () => void, ms: number) => {
      let cancel = run.after(ms, function next() {
        cancel = run.after(ms, next);
        act();
      });
      return () => cancel();
    };
    const cancel = (timer?: () => void) => timer?.();
    const module = { exports: {} };
    startApp(
      module,
      module.exports,
      createRequire(__filename),
      run,
      (url: string, init: RequestInit) => run.outside(world.carry(this, url, init)),
      { ...console, warn: () => {}, error: (...said: unknown[]) => world.note(said.join(' ')) },
      PhoneDate,
      Object.create(Math, { random: { value: () => world.chance.next() } }),
      (act: () => void, ms = 0) => run.after(ms, act),
      cancel,
      again,
      cancel,
    );
    this.app = module.exports as App;
    return this.app;
  }

  kill(): void {
    this.run?.end();
    this.run = null;
  }

  /** Kills the app in the middle of what it does next. */
  killAfter(statements: number): void {
    if (this.run) this.run.statementsLeft = statements;
  }

  /** Looks at the database past the app. */
  read<Row = SqlRow>(sql: string, ...values: string[]): Row[] {
    this.reader ??= new DatabaseSync(this.pathOf('quarlo.db'));
    const known = this.statements.get(sql) ?? this.reader.prepare(sql);
    this.statements.set(sql, known);
    return known.all(...values) as Row[];
  }

  /** The family whose data it holds. */
  familyId(): string | undefined {
    const sql = `SELECT value FROM kv WHERE key = 'active_family_id'`;
    return this.read<{ value: string }>(sql)[0]?.value;
  }

  /** Whether anything was written since the last call. */
  hasChanged(): boolean {
    const [{ data_version: version }] = this.read('PRAGMA data_version') as [SqlRow];
    const changed = version !== this.version;
    this.version = version;
    return changed;
  }

  throwAway(): void {
    this.kill();
    this.reader?.close();
    rmSync(this.folder, { recursive: true });
  }
}
