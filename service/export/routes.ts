import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

import { type ExportQuota, type ShelfExport } from '@/api/wire/imports';

import { type Callers, type Member } from '../core/callers';
import { Refusal } from '../core/refusal';
import { localTime, newId, type Service } from '../core/service';
import { shelfTable } from './shelf-table';

const DAY_MS = 86_400_000;
const WINDOW_DAYS = 30;
const MOST = 2;
const EMAIL = /^[^\s@]+@[^\s@.][^\s@]*\.[^\s@]*[^\s@.]$/;

export const EXPORTS_SCHEMA = `
CREATE TABLE IF NOT EXISTS exports (family_id TEXT NOT NULL, at INTEGER NOT NULL, email TEXT NOT NULL);
CREATE INDEX IF NOT EXISTS exports_family ON exports (family_id, at);
`;

/** The shelf as a spreadsheet. Nobody sends mail here: the file lies in the outbox instead. */
export function exportRoutes({ adult }: Callers, service: Service): void {
  const { db, now } = service;

  const quota = ({ familyId, userId }: Member): ExportQuota => {
    const since = now() - WINDOW_DAYS * DAY_MS;
    const all = 'SELECT at, email FROM exports WHERE family_id = ? AND at > ? ORDER BY at';
    const made = db.all<{ at: number; email: string }>(all, familyId, since);
    const user = db.get<{ email: string | null }>('SELECT email FROM users WHERE id = ?', userId);
    const next = made.at(-MOST);
    return {
      remaining: Math.max(0, MOST - made.length),
      window_days: WINDOW_DAYS,
      next_at: next ? localTime(next.at + WINDOW_DAYS * DAY_MS).slice(0, 10) : null,
      email: user?.email ?? null,
    };
  };

  adult.get<ExportQuota>('/export/shelf', ({ who }) => quota(who));

  adult.post<ShelfExport>('/export/shelf', ({ who, body, lang }) => {
    const email = body.text('email', 255);
    if (!EMAIL.test(email)) throw new Refusal(400, 'export_email_invalid');
    const { remaining, next_at } = quota(who);
    if (remaining === 0) throw new Refusal(429, 'export_limit', { next_at });
    const { outbox } = service;
    if (!outbox) throw new Refusal(503, 'export_mail_unavailable');
    const { file, shelf, away } = shelfTable(db, who.familyId, lang);
    const path = join(outbox, `shelf-${newId(service)}.xlsx`);
    try {
      mkdirSync(outbox, { recursive: true });
      writeFileSync(path, file, { mode: 0o600 });
    } catch (error) {
      console.error(error);
      throw new Refusal(502, 'export_send_failed');
    }
    console.log(`A shelf has been exported: ${path}`);
    db.run('INSERT INTO exports VALUES (?, ?, ?)', who.familyId, now(), email);
    return { ...quota(who), shelf, away, email };
  });
}
