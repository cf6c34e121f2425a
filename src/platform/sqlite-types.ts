export type SqlValue = null | number | string;
export type SqlRow = Record<string, SqlValue>;

/** Runs statements one after another on one connection. */
export interface SqlConnection {
  run(sql: string, params?: SqlValue[]): Promise<{ changes: number; lastInsertRowId: number }>;
  /** A script of statements, without parameters. */
  exec(sql: string): Promise<void>;
  getFirst<T = SqlRow>(sql: string, params?: SqlValue[]): Promise<T | null>;
  getAll<T = SqlRow>(sql: string, params?: SqlValue[]): Promise<T[]>;
}

export interface SqliteDriver extends SqlConnection {
  /**
   * Runs the task in one transaction. It gets a connection of its own, except in browsers, which
   * have only this one. Committed when the task completes, rolled back when it throws.
   */
  exclusive<T>(task: (connection: SqlConnection) => Promise<T>): Promise<T>;
  /**
   * Whether the exclusive transaction has its own connection, so that others can read meanwhile.
   */
  readonly separateExclusive: boolean;
  close(): Promise<void>;
}

export type OpenSqlite = (name: string) => Promise<SqliteDriver>;
