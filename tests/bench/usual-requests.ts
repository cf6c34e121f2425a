/*
 * Builds one repeatable request for each GET and POST route of a running service. The ids in a
 * route are filled with things that the person's family really has, and the fields are found by
 * asking: when the service names one that it lacks, the request is sent again with it. Each
 * attempt runs in a transaction that is rolled back. The routes in the list below are not left out
 * here, so a caller has to do that.
 */
import { type Service } from '../../service/core/service';
import { type RunningService } from '../../service/start';
import { type Person } from '../../service/test-client';
import { ask } from '../support/ask';
import { routesOf } from '../support/routes';

/** Requests that the service refuses here, since they need a code, a photo or the like. */
export const NEEDING_MORE = `
  GET /app-content/article/:id
  POST /app-content/faq/:id/vote
  POST /auth/bind-email
  POST /auth/bind-phone
  POST /auth/child-pair
  POST /auth/email/code
  POST /auth/login
  POST /auth/reauth
  POST /auth/reauth/code
  POST /auth/register
  POST /auth/register/code
  POST /auth/reset/confirm
  POST /auth/sessions/:id/revoke
  POST /auth/sms/code
  POST /auth/sms/login
  GET /avatars/:name
  POST /books/:id/claim-volume
  POST /books/:id/complaints
  POST /books/:id/cover-job-photo
  POST /books/:id/isbn-to-volume/confirm
  GET /books/:id/proposal-scans/:scan
  POST /books/:id/retire-into
  POST /books/:id/set-isbn/confirm
  POST /books/:id/volumes/confirm
  GET /books/cover-jobs/:id
  GET /books/page-evidence/:id
  GET /books/volume-report/:id
  GET /covers/:name
  POST /export/shelf
  GET /family-sets/photos/:id
  POST /family/children/:id/devices/:device/revoke
  POST /family/children/:id/pair
  POST /family/children/:id/perms
  POST /family/invites/:id/accept
  POST /family/join
  POST /family/leave
  POST /family/members/:id/approve
  POST /family/members/:id/demote
  POST /family/members/:id/perms
  POST /family/members/:id/promote
  POST /family/members/:id/remove
  POST /family/merge/:id/:action
  POST /family/merge/request
  POST /family/switch
  POST /family/transfer-owner
  POST /home-decor/:id/tap
  POST /import/:id/rows/:row
  GET /legal/:edition/:page
  GET /location_photos/:name
  POST /statements
  GET /statements/:token
  GET /thumbs/:name
  GET /word_photos/:name`
  .trim()
  .split(/\s*\n\s*/);

/** One thing of each kind that the person's family has, by the word before its id in a route. */
async function thingsOf({ db }: Service, { userId, post }: Person) {
  // Returns the first column of the first row. The query has to find one, or this throws.
  const first = (sql: string, ...values: string[]) =>
    Object.values(db.get<Record<string, string>>(sql, ...values)!)[0]!;
  const family = first('SELECT family_id FROM users WHERE id = ?', userId);
  // A bound parameter can't stand for a column name, so `column` goes into the SQL itself and must
  // be a name written in this code.
  const row = (tab: string, column = 'id') =>
    first(`SELECT ${column} FROM rows WHERE family_id = ? AND tab = ?`, family, tab);
  // The smallest table that can be imported: a heading and the title of one set. It is sent as
  // base64, and the answer gives the id for the `import` routes. This happens outside the
  // transactions of `send`, so the import is still there for every request.
  const table = `title\n${first(`SELECT title FROM books WHERE kind = 'set'`)}`;
  const data_b64 = Buffer.from(table).toString('base64');
  // A book from the readings, so that the family has something to do with it. Its ISBN is sent
  // along as well.
  const books = row('reading_logs', 'book_id');
  const things: Record<string, string> = {
    books,
    children: row('children'),
    contributions: first('SELECT id FROM contributions WHERE family_id = ?', family),
    'family-sets': row('family_sets'),
    import: (await post('/import/parse', { data_b64 })).body.id,
    plan: row('plans'),
  };
  return { things, isbn: first('SELECT isbn FROM books WHERE id = ?', books) };
}

/**
 * Requests for everything that the service offers, except those that take pictures or files, or
 * delete something. Whatever a request changes is undone, so that the next one finds the same data.
 */
export async function usualRequests(running: RunningService, person: Person) {
  const { service } = running;
  const { db } = service;
  const { things, isbn } = await thingsOf(service, person);
  const headers = {
    'Content-Type': 'application/json',
    Authorization: `Bearer ${person.token}`,
  };
  // SQLite can't begin a transaction inside another, and `send` has already begun one. So the
  // service's own transactions just run their work within it. The replacement stays on this `db`
  // after the function returns.
  db.transaction = (act) => act();

  return routesOf(service, ['get', 'post']).map((route) => {
    const [method, path] = route.split(' ') as [string, string];
    // The word before a parameter chooses the id: `/books/:id/volumes` gets that of `books`. A
    // word without an entry gets `none`, so `/covers/:name` becomes `/covers/none`.
    const idOf = (_: string, kind: string) => `${kind}/${things[kind] ?? 'none'}`;
    const address = `/api${path.replace(/([\w-]+)\/:\w+/g, idOf)}`;
    // Each route has its own fields and keeps those it has learned. A first call of `send` may
    // need several attempts, while later ones start with everything found so far.
    const sent: Record<string, string> = {
      isbn,
      child_id: things.children!,
      q: 'moon',
      text: 'Books about the moon',
    };
    const send = async (): Promise<number> => {
      // Only one `send` may run at a time, since all of them share this connection and its single
      // transaction.
      db.script('BEGIN');
      const answer = await (method === 'GET'
        ? ask(running, `${address}?${new URLSearchParams(sent)}`, { headers })
        : ask(running, address, { method, headers, body: JSON.stringify(sent) }));
      db.script('ROLLBACK');
      // Only a 400 that names a field leads to another attempt. If that field was already sent,
      // its value was refused, and the status is returned. Without this check, the same request
      // would be repeated forever.
      const lacking = answer.status === 400 && JSON.parse(await answer.text()).params?.field;
      if (!lacking || sent[lacking]) return answer.status;
      // The service says which field is missing. Any word will do.
      sent[lacking] = 'moon';
      // The rollback is done by now, so the next attempt begins its own transaction on unchanged
      // data. If the first answer lacks `name`, say, the second request carries `name: 'moon'`,
      // and its status is the result.
      return send();
    };
    return { route, send };
  });
}
