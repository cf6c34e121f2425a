import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';

import {
  DatabaseSync,
  type DatabaseSyncInstance,
  type StatementSyncInstance,
} from '@photostructure/sqlite';

import { type SqlRow } from '@/platform/sqlite-types';

import { TABLES } from '../../service/sync/tables';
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
  /** Ends when a busy phone goes on with its next step. Null if the phone isn't busy. */
  hold: () => Promise<void> | null;
  note: (line: string) => void;
  /** Takes note of what is new on a phone. */
  watch: (phone: Phone) => void;
}

/** All that is on a phone, as it was one night. */
export type Backup = Pick<Phone, 'user' | 'secrets' | 'files'> & { library: Map<string, Buffer> };

const LIBRARY = 'quarlo.db';
const UNSENT = [
  ...Object.keys(TABLES).map((table) => `SELECT 1 FROM ${table} WHERE dirty = 1`),
  'SELECT 1 FROM books WHERE pending = 1',
  'SELECT 1 FROM location_photos WHERE uploaded = 0',
].join(' UNION ALL ');

/** A phone or tablet of the family: its database, its clock and the app on it. */
export class Phone {
  app!: App;
  isOnline = true;
  private run: AppRun | null = null;
  private folder = mkdtempSync(join(tmpdir(), 'wrenfold-family-'));
  private reader: DatabaseSyncInstance | null = null;
  private statements = new Map<string, StatementSyncInstance>();
  private version: unknown;
  secrets = new Map<string, string>();
  files = new Map<string, string>();

  constructor(
    readonly name: string,
    /** The name of the person who has the phone now. */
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

  /** Kills the app after this many more statements, in the middle of whatever it does then. */
  killAfter(statements: number): void {
    if (this.run) this.run.statementsLeft = statements;
  }

  /** Reads the database without the app. */
  read<Row = SqlRow>(sql: string, ...values: string[]): Row[] {
    this.reader ??= new DatabaseSync(this.pathOf(LIBRARY));
    const known = this.statements.get(sql) ?? this.reader.prepare(sql);
    this.statements.set(sql, known);
    return known.all(...values) as Row[];
  }

  private remembered = (key: string): string | undefined =>
    this.read<{ value: string }>(`SELECT value FROM kv WHERE key = ?`, key)[0]?.value;

  /** The family whose data the phone holds. */
  familyId = () => this.remembered('active_family_id');
  userId = () => this.remembered('user_id');

  /** Whether anything was written since the last call. */
  hasChanged(): boolean {
    const [{ data_version: version }] = this.read('PRAGMA data_version') as [SqlRow];
    const changed = version !== this.version;
    this.version = version;
    return changed;
  }

  hasUnsent = (): boolean => this.read(UNSENT).length > 0;

  /** Call this only while the app isn't running. */
  backUp(): Backup {
    const names = readdirSync(this.folder);
    const library = new Map(names.map((name) => [name, readFileSync(this.pathOf(name))]));
    return { user: this.user, library, secrets: new Map(this.secrets), files: new Map(this.files) };
  }

  goBackTo({ user, library, secrets, files }: Backup): void {
    this.closeReader();
    for (const name of readdirSync(this.folder)) rmSync(this.pathOf(name));
    for (const [name, content] of library) writeFileSync(this.pathOf(name), content);
    this.user = user;
    this.secrets = new Map(secrets);
    this.files = new Map(files);
  }

  private closeReader(): void {
    this.reader?.close();
    this.reader = null;
    this.statements.clear();
    this.version = null;
  }

  throwAway(): void {
    this.kill();
    this.closeReader();
    rmSync(this.folder, { recursive: true });
  }
}
