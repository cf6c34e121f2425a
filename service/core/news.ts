import { type SyncResponse } from '@/api/wire/sync';

import { newId, type Service } from './service';

export const NEWS_SCHEMA = `
CREATE TABLE IF NOT EXISTS news (
  id TEXT PRIMARY KEY,
  family_id TEXT,
  user_id TEXT,
  kind TEXT NOT NULL,
  body TEXT NOT NULL,
  at INTEGER NOT NULL
);
CREATE INDEX IF NOT EXISTS news_family ON news (family_id);
CREATE INDEX IF NOT EXISTS news_user ON news (user_id);
`;

/** News that the app announces once. Each kind is a list in the answer to a sync. */
type News = Required<
  Pick<
    SyncResponse,
    | 'name_resets'
    | 'complaint_updates'
    | 'cover_updates'
    | 'credential_changes'
    | 'child_notices'
    | 'child_shelf_batches'
    | 'broadcasts'
  >
>;
type Kind = keyof News;

const KEPT_MS = 14 * 86_400_000;

/**
 * Who gets the news: a whole family, one member for as long as they are with that family, or a user
 * in whichever family they are.
 */
type To = { family: string; user?: string } | { family?: string; user: string };

export function addNews<K extends Kind>(
  service: Service,
  to: To,
  kind: K,
  { id = newId(service), ...body }: Omit<News[K][number], 'id'> & { id?: string },
): void {
  const { db, now } = service;
  db.run('DELETE FROM news WHERE at < ?', now() - KEPT_MS);
  db.run(
    'INSERT OR IGNORE INTO news (id, family_id, user_id, kind, body, at) VALUES (?, ?, ?, ?, ?, ?)',
    id,
    to.family ?? null,
    to.user ?? null,
    kind,
    JSON.stringify(body),
    now(),
  );
}

const OWN = 'IFNULL(family_id, ?1) IS ?1 AND user_id = ?2';
const FAMILYS = 'family_id = ?1 AND user_id IS ?2';

export const newsFor = <K extends Kind>({ db, now }: Service, to: To, kind: K): News[K] =>
  db
    .all<{ id: string; body: string }>(
      `SELECT id, body FROM news WHERE ${to.user ? OWN : FAMILYS} AND kind = ? AND at > ? ORDER BY at DESC`,
      to.family ?? null,
      to.user ?? null,
      kind,
      now() - KEPT_MS,
    )
    .map(({ id, body }) => ({ id, ...JSON.parse(body) })) as News[K];
