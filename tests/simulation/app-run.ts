import { rmSync } from 'node:fs';

import { DatabaseSync, type DatabaseSyncInstance } from '@photostructure/sqlite';

import { type Folder } from '@/platform/files-types';
import { type OpenSqlite, type SqlConnection } from '@/platform/sqlite-types';

import { localTime, newId } from '../../service/core/service';
import { connection } from '../support/sqlite';
import { type Phone } from './phone';

/** A new promise for each caller: a shared one would keep in memory all that ever waited for it. */
const never = () => new Promise<never>(() => {});

interface RowClock {
  now: (() => number) | null;
}

/**
 * Dates new rows by the phone's clock, like everything else. The driver keeps this function even
 * after the connection is closed. So the function only holds `clock`, which is emptied then.
 */
function dateRows(db: DatabaseSyncInstance, now: () => number): RowClock {
  const clock: RowClock = { now };
  db.function('datetime', { varargs: true }, timeOf(clock));
  return clock;
}

const timeOf = (clock: RowClock) => () => clock.now && localTime(clock.now());

/**
 * One run of the app, from its start until it is killed. After that, the app gets nothing that it
 * was waiting for, and a transaction that was under way is rolled back.
 */
export class AppRun {
  isOver = false;
  /** How many more statements the app can run before it is killed. */
  statementsLeft = Infinity;
  private connections = new Map<DatabaseSyncInstance, RowClock>();

  readonly documents: Folder;
  readonly cache: Folder;

  constructor(readonly phone: Phone) {
    this.documents = this.folder('documents');
    this.cache = this.folder('cache');
  }

  end(): void {
    this.isOver = true;
    for (const db of [...this.connections.keys()]) this.close(db);
  }

  /** What comes from outside reaches the app only while it runs. */
  outside = <T>(answer: Promise<T>): Promise<T> =>
    new Promise((resolve, reject) => {
      answer.then(
        (value) => this.isOver || resolve(value),
        (error) => this.isOver || reject(error),
      );
    });

  after = (ms: number, act: () => void) =>
    this.phone.world.clock.after(ms, () => this.isOver || act());

  private async step<T>(act: () => T | Promise<T>): Promise<T> {
    await this.phone.world.hold();
    if (!this.isOver && this.statementsLeft-- <= 0) this.phone.kill();
    return this.isOver ? never() : act();
  }

  private close(db: DatabaseSyncInstance): void {
    const clock = this.connections.get(db);
    if (!clock) return;
    this.connections.delete(db);
    clock.now = null;
    if (db.isTransaction) db.exec('ROLLBACK');
    db.close();
  }

  private connect(path: string) {
    const db = new DatabaseSync(path);
    db.exec('PRAGMA synchronous = OFF');
    this.connections.set(db, dateRows(db, this.phone.now));
    const plain = connection(db);
    const gated: SqlConnection = {
      run: (sql, params) => this.step(() => plain.run(sql, params)),
      exec: (sql) => this.step(() => plain.exec(sql)),
      getFirst: (sql, params) => this.step(() => plain.getFirst(sql, params)),
      getAll: (sql, params) => this.step(() => plain.getAll(sql, params)),
    };
    return { ...gated, close: async () => this.close(db) };
  }

  openSqlite: OpenSqlite = async (name) => {
    const path = this.phone.pathOf(name);
    const shared = await this.step(() => this.connect(path));
    return {
      ...shared,
      separateExclusive: true,
      exclusive: async (task) => {
        const own = await this.step(() => this.connect(path));
        try {
          await own.exec('BEGIN');
          const result = await task(own);
          // Looks at the phone before and after the commit, to tell what the sync has brought from
          // what was written on the phone just before.
          this.phone.world.watch(this.phone);
          await own.exec('COMMIT');
          this.phone.world.watch(this.phone);
          return result;
        } finally {
          await own.close();
        }
      },
    };
  };

  removeSqlite = (name: string) =>
    this.step(() => rmSync(this.phone.pathOf(name), { force: true }));

  private folder(name: string): Folder {
    const { files } = this.phone;
    const at = (path: string) => `${name}/${path}`;
    return {
      uri: async (path) => (files.has(at(path)) ? at(path) : null),
      read: async (path) => files.get(at(path)) ?? null,
      write: (path, base64) => this.step(() => void files.set(at(path), base64)),
      writeText: (path, text) => this.step(() => void files.set(at(path), text)),
      copy: (from, to) => this.step(() => void files.set(at(to), files.get(from)!)),
      namesBefore: async () => [],
      remove: (path) =>
        this.step(() => {
          for (const file of files.keys()) if (file.startsWith(at(path))) files.delete(file);
        }),
    };
  }

  readSecret = async (name: string) => this.phone.secrets.get(name) ?? null;
  writeSecret = (name: string, value: string | null) =>
    this.step(() => {
      if (value === null) this.phone.secrets.delete(name);
      else this.phone.secrets.set(name, value);
    });

  randomUuid = () => newId({ random: this.phone.world.chance.bytes });
}
