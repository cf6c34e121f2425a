import { type StatementRequest, type StatementSnapshot } from '@/api/wire/statements';

import { type Callers } from '../core/callers';
import { type Service } from '../core/service';
import { issueStatement } from './issue';
import { statementPage, unknownStatement } from './page';

export const STATEMENTS_SCHEMA = `
CREATE TABLE IF NOT EXISTS statements (
  token TEXT PRIMARY KEY,
  family_id TEXT NOT NULL,
  lang TEXT NOT NULL,
  snapshot TEXT NOT NULL
);
`;

/** The path that the QR code on a statement leads to. */
export const statementPath = (token: string) => `/api/statements/${encodeURIComponent(token)}`;

export function statementRoutes({ adult, open }: Callers, service: Service): void {
  const { db } = service;

  adult.post<StatementSnapshot, StatementRequest>('/statements', ({ who, body, lang }) => {
    const snapshot = issueStatement(service, who, body);
    db.run(
      'INSERT INTO statements (token, family_id, lang, snapshot) VALUES (?, ?, ?, ?)',
      snapshot.token,
      who.familyId,
      lang,
      JSON.stringify(snapshot),
    );
    return snapshot;
  });

  // A teacher has the printed statement, but no account. So whoever knows the token may see the
  // page, until the family has deleted its account.
  open.get('/statements/:token', ({ param, lang, reply }) => {
    const found = db.get<{ lang: 'zh' | 'en'; snapshot: string }>(
      `SELECT lang, snapshot FROM statements s WHERE token = ?
         AND EXISTS (SELECT 1 FROM members WHERE family_id = s.family_id)`,
      param('token'),
    );
    return reply
      .code(found ? 200 : 404)
      .header('X-Robots-Tag', 'noindex')
      .type('text/html; charset=utf-8')
      .send(found ? statementPage(JSON.parse(found.snapshot), found.lang) : unknownStatement(lang));
  });
}
