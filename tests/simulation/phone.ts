import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

import {
  DatabaseSync,
  type DatabaseSyncInstance,
  type StatementSyncInstance,
} from '@photostructure/sqlite';

import { type SqlRow } from '@/platform/sqlite-types';

import { type Chance } from '../support/chance';
import { AppRun } from './app-run';
import { type Clock } from './clock';
import { type App, loadApp } from './load-app';

/** What all phones have in common. */
export interface World {
  clock: Clock;
  chance: Chance;
  /** Brings a request to the service and its answer back, or not. */
  carry: (phone: Phone, url: string, init: RequestInit) => Promise<Response>;
  /** What a busy phone takes for its next step, if anything. */
  hold: () => Promise<void> | null;
  note: (line: string) => void;
}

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
    /** Who has it now. */
    public user: string,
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
    this.run = new AppRun(this);
    this.app = loadApp(this.run);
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

  private remembered = (key: string): string | undefined =>
    this.read<{ value: string }>(`SELECT value FROM kv WHERE key = ?`, key)[0]?.value;

  /** The family whose data it holds. */
  familyId = () => this.remembered('active_family_id');
  userId = () => this.remembered('user_id');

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
