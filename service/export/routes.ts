/*
 * Lets a family have its shelf sent as a table, at most twice in 30 days. A request passes the
 * address check and the quota, enters a row in `exports` and then hands the file over; if that
 * throws, a row is taken out again. The quota has no counter of its own: it is worked out from
 * those rows whenever it is needed.
 */
import { mkdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';

import { type ExportQuota, type ShelfExport } from '@/api/wire/imports';

import { type Callers, type Member } from '../core/callers';
import { sendMail } from '../core/mail';
import { Refusal } from '../core/refusal';
import { localTime, type Service } from '../core/service';
import { shelfTable } from './shelf-table';

const DAY_MS = 86_400_000;
const WINDOW_DAYS = 30;
const MOST = 2;
const EMAIL = /^[^\s@]+@[^\s@.][^\s@]*\.[^\s@]*[^\s@.]$/;

export const EXPORTS_SCHEMA = `
CREATE TABLE IF NOT EXISTS exports (family_id TEXT NOT NULL, at INTEGER NOT NULL, email TEXT NOT NULL);
CREATE INDEX IF NOT EXISTS exports_family ON exports (family_id, at);
`;

const letterWith = (file: Buffer, lang: 'zh' | 'en') => ({
  ...(lang === 'zh'
    ? { subject: '蓝鹊小屋：家里的书', text: '家里的书都在附件的表格里。' }
    : { subject: 'Your books in Wrenfold', text: 'The attached table lists your family’s books.' }),
  attachments: [{ filename: 'Wrenfold.xlsx', content: file }],
});

/** Mails the family's books as a spreadsheet. Without a mail server, it goes into the outbox. */
export function exportRoutes({ adult }: Callers, service: Service): void {
  const { db, now } = service;

  const quota = ({ familyId, userId }: Member): ExportQuota => {
    const since = now() - WINDOW_DAYS * DAY_MS;
    const all = 'SELECT at, email FROM exports WHERE family_id = ? AND at > ? ORDER BY at';
    const made = db.all<{ at: number; email: string }>(all, familyId, since);
    const user = db.get<{ email: string | null }>('SELECT email FROM users WHERE id = ?', userId);
    // Rows run from oldest to newest, so this is the second newest, whose end frees the next
    // export. With exports on 1 and 5 March, that is 31 March. With fewer than two there is
    // nothing to wait for.
    const next = made.at(-MOST);
    return {
      remaining: Math.max(0, MOST - made.length),
      window_days: WINDOW_DAYS,
      next_at: next ? localTime(next.at + WINDOW_DAYS * DAY_MS).slice(0, 10) : null,
      email: user?.email ?? null,
    };
  };

  adult.get<ExportQuota>('/export/shelf', ({ who }) => quota(who));

  /**
   * Writes the file into the outbox folder. The person who runs the service can pass it on, which the
   * refusal tells the family.
   */
  const layOut = (familyId: string, file: Buffer): never => {
    const { outbox } = service;
    if (!outbox) throw new Refusal(503, 'no_mail_server');
    const path = join(outbox, `shelf-${familyId}.xlsx`);
    try {
      mkdirSync(outbox, { recursive: true });
      // The mode applies only when the file is created; overwriting keeps the permissions it has.
      writeFileSync(path, file, { mode: 0o600 });
    } catch (error) {
      // The caller gets just a code, so the cause is logged here.
      console.error(error);
      throw new Refusal(502, 'export_send_failed');
    }
    console.log(`A shelf has been exported: ${path}`);
    // Even a written file ends in a throw, which makes the route take the row out again.
    throw new Refusal(503, 'no_mail_server');
  };

  adult.post<ShelfExport>('/export/shelf', async ({ who, body, lang, device }) => {
    const email = body.text('email', 255);
    if (!EMAIL.test(email)) throw new Refusal(400, 'export_email_invalid');
    // Nothing is awaited between this check and the INSERT below, so two requests to this process
    // can't both take the last free export.
    const { remaining, next_at } = quota(who);
    if (remaining === 0) throw new Refusal(429, 'export_limit', { next_at });
    const { file, shelf, away } = shelfTable(db, who.familyId, lang);
    // The export is counted before it is sent. Otherwise the family's other phones could ask for more
    // than is allowed in the meantime.
    db.run(
      'INSERT INTO exports (family_id, at, email) VALUES (?, ?, ?)',
      who.familyId,
      now(),
      email,
    );
    try {
      // Without `await`, a failed sending would bypass the `catch` and still count.
      if (service.mail) await sendMail(service, email, device, letterWith(file, lang));
      else layOut(who.familyId, file);
    } catch (error) {
      db.run(
        'DELETE FROM exports WHERE rowid = (SELECT MAX(rowid) FROM exports WHERE family_id = ?)',
        who.familyId,
      );
      throw error;
    }
    // The quota is read again, so `remaining` includes this export. `email` comes last to replace
    // the account's address with the one used.
    return { ...quota(who), shelf, away, email };
  });
}
