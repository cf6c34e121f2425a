import { type StatementSnapshot } from '@/api/statements';

const snapshots = new Map<string, StatementSnapshot>();

/** Issued statements, for as long as the app runs. */
export const keepSnapshot = (snapshot: StatementSnapshot): void =>
  void snapshots.set(snapshot.token, snapshot);

export const getSnapshot = (token: string): StatementSnapshot | null =>
  snapshots.get(token) ?? null;
