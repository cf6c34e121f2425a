/*
 * Stores each issued statement under its token and serves it as a page to whoever has that token.
 * A signed-in adult posts a request, issueStatement makes the snapshot, and the row keeps it as
 * JSON together with the language. Opening the link later reads that JSON back, so readings
 * changed since then don't alter the page.
 */
import { type StatementRequest, type StatementSnapshot } from '@/api/wire/statements';

import { type Callers } from '../core/callers';
import { type Service } from '../core/service';
import { issueStatement } from './issue';
import { statementPage, unknownStatement } from './page';

/**
 * The script can run again on a filled database, as the update touches only rows without a
 * child_id. Of several children with the same name, it prefers one that isn't deleted.
 */
export const STATEMENTS_SCHEMA = `
CREATE TABLE IF NOT EXISTS statements (
  token TEXT PRIMARY KEY,
  family_id TEXT NOT NULL,
  child_id TEXT,
  lang TEXT NOT NULL,
  snapshot TEXT NOT NULL
);
-- Earlier versions only noted the child's name.
UPDATE statements SET child_id = (
  SELECT id FROM rows WHERE family_id = statements.family_id AND tab = 'children'
    AND data ->> 'name' = snapshot ->> 'child_name' ORDER BY deleted LIMIT 1
) WHERE child_id IS NULL;
`;

/** The path that the QR code on a statement leads to. */
export const statementPath = (token: string) => `/api/statements/${encodeURIComponent(token)}`;

export function statementRoutes({ adult, open }: Callers, service: Service): void {
  const { db } = service;

  // A Refusal from issueStatement is thrown before the insert, so a refused request stores no
  // statement.
  adult.post<StatementSnapshot, StatementRequest>('/statements', ({ who, body, lang }) => {
    const snapshot = issueStatement(service, who, body);
    db.run(
      'INSERT INTO statements (token, family_id, child_id, lang, snapshot) VALUES (?, ?, ?, ?, ?)',
      snapshot.token,
      who.familyId,
      body.text('child_id', 64),
      lang,
      JSON.stringify(snapshot),
    );
    return snapshot;
  });

  // A teacher has the printed statement, but no account. So whoever knows the token may see the
  // page, until the family has deleted the child's profile or its account.
  open.get('/statements/:token', ({ param, lang, reply }) => {
    const found = db.get<{ lang: 'zh' | 'en'; snapshot: string }>(
      `SELECT lang, snapshot FROM statements s WHERE token = ?
         AND EXISTS (SELECT 1 FROM members WHERE family_id = s.family_id)
         AND NOT EXISTS (SELECT 1 FROM rows WHERE family_id = s.family_id AND tab = 'children'
                           AND id = s.child_id AND deleted = 1)`,
      param('token'),
    );
    // An unknown token has no stored language, so its page takes the one of the request.
    return reply
      .code(found ? 200 : 404)
      .header('X-Robots-Tag', 'noindex')
      .type('text/html; charset=utf-8')
      .send(found ? statementPage(JSON.parse(found.snapshot), found.lang) : unknownStatement(lang));
  });
}
