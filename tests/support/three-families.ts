/*
 * Fills a running test service with a family and its neighbours, so that a test can send requests
 * as different kinds of people. Five steps run in a fixed order and share two records: `people`
 * holds who can ask, and `ids` what can be asked for. Requests name things as `$book`, and `askAs`
 * puts in the id when it sends, so a step can only name what has been stored before. Results that
 * would take the service a while are written straight to its database.
 */
import { randomUUID } from 'node:crypto';

import { idOf } from '../../service/catalogue/books';
import { keepPhoto } from '../../service/core/photos';
import { Person, testService } from '../../service/test-client';
import { ask } from './ask';

/**
 * Each key is a caller for `askAs` and, after `gather`, also the name of that person's user id, as
 * in `$admin`.
 */
const PHONES = {
  owner: '13800000001',
  admin: '13800000002',
  member: '13800000003',
  /** A member who may only log readings. */
  helper: '13800000004',
  waiting: '13800000005',
  removed: '13800000006',
  /** Has another family, is invited to this one, and asks to merge the two. */
  neighbour: '13800000007',
  stranger: '13800000008',
};
/**
 * The child has no phone. It comes in with a pairing code, in `pairTablet`.
 */
type Name = keyof typeof PHONES | 'child';
export type Caller = Name | 'nobody';

export const ISBN = '9787999999994';
/** A book that all families know. It has no words, so that no large dictionary has to be loaded. */
export const SHARED = idOf('red-thread');
/**
 * Both ends are the day on which `settle` logs a reading at 19:00, so the statement's range
 * contains it.
 */
export const DAY = { date_from: '2026-03-01', date_to: '2026-03-01' };

/** A family that has something for every route of the service, and two people of other families. */
export async function threeFamilies() {
  const service = await testService();
  // The cast hides that this starts empty. Asking as someone whose step hasn't run yet throws on
  // the missing `token`.
  const people = {} as Record<Name, Person>;
  /** The ids of the family's things. A request contains them by name, as in `$book`. */
  const ids: Record<string, string> = {};

  // A name runs over letters, digits and underscores, so in `/books/$book/complaints` it ends at
  // the slash. Ids go into JSON text unescaped, so they must not contain quotes.
  const withIds = (text: string) =>
    text.replace(/\$(\w+)/g, (_, name: string) => {
      // A misspelt name stops here instead of reaching the service as part of a path.
      if (!ids[name]) throw new Error(`Nobody knows ${name}`);
      return ids[name];
    });
  /** Sends a request, such as "GET /me", as one of these people. */
  const askAs = async (who: Caller, request: string, body: object | string = {}) => {
    // The request is split at its space, so a path can't contain one.
    const [method, path] = withIds(request).split(' ');
    const token = who !== 'nobody' && people[who].token;
    const answer = await ask(service, service.api + path, {
      method,
      headers: {
        'Content-Type': 'application/json',
        ...(token && { Authorization: `Bearer ${token}` }),
      },
      body: typeof body === 'string' ? body : withIds(JSON.stringify(body)),
    });
    const text = await answer.text();
    // Text that doesn't start with a brace, such as a JSON array or an empty answer, gives an
    // empty `body`; `text` still holds it.
    return { status: answer.status, text, body: text.startsWith('{') ? JSON.parse(text) : {} };
  };
  // Unlike `askAs`, this accepts nothing but 200, so a failed step stops the setup with the
  // service's own words.
  const make = async (request: string, sent = {}) => {
    const { status, text, body } = await askAs('owner', request, sent);
    if (status !== 200) throw new Error(`${request}: ${text}`);
    return body;
  };

  const gather = async () => {
    for (const [name, phone] of Object.entries(PHONES)) {
      const who = await service.signIn(phone);
      Object.assign(people, { [name]: who });
      ids[name] = who.userId;
    }
    const { id, invite_code } = (await make('GET /me')).family;
    // `waiting` joins but is never approved. `$${name}` spells a reference such as `$admin`, which
    // `withIds` then replaces.
    for (const name of ['admin', 'member', 'helper', 'removed', 'waiting'] as const) {
      await people[name].scope('/family/join', { invite_code });
      if (name !== 'waiting') await make(`POST /family/members/$${name}/approve`);
    }
    await make('POST /family/members/$admin/promote');
    const onlyLogs = { inventory: false, plan: false, invite: false };
    await make('POST /family/members/$helper/perms', onlyLogs);
    await make('POST /family/members/$removed/remove');
    // Asked again after the removal. This answer's code becomes `code`, and the one with which the
    // five joined stays as `formerCode`.
    const { family } = await make('GET /me');
    Object.assign(ids, { family: id, formerCode: invite_code, code: family.invite_code });
  };

  const settle = async () => {
    const row = (name: string, values: object) => {
      ids[name] = randomUUID();
      return { id: ids[name], deleted: 0, client_rev: 0, ...values };
    };
    ids.book = (await make('POST /books/scan', { isbn: ISBN })).book_id;
    await make('POST /books/$book/name-scanned', { title: 'Our diary' });
    await make('POST /books/$book/volumes/confirm', { volumes: [{ title: '1' }, { title: '2' }] });
    ids.edition = (await make('POST /books/scan', { isbn: '9787999999987' })).book_id;
    await make('POST /books/$edition/name-scanned', { edition_of: SHARED });
    // The lists are evaluated from top to bottom, and `row` stores each id as it goes. `children`
    // must therefore precede `plans` and `reading_logs`, which read `ids.leo`. This call doesn't
    // pass through `askAs`, so `$leo` wouldn't be replaced here.
    await people.owner.sync({
      children: [row('mia', { name: 'Mia' }), row('leo', { name: 'Leo' })],
      book_locations: [row('place', { name: 'Hall' })],
      family_sets: [row('set', { title: 'Holidays' })],
      plans: [row('plan', { child_id: ids.leo, content: {} })],
      reading_logs: [
        row('reading', { child_id: ids.leo, book_id: ids.book, read_at: '2026-03-01 19:00:00' }),
      ],
    });
    ids.statement = (await make('POST /statements', { child_id: '$leo', ...DAY })).token;
    const lacking = { kind: 'missing', note: '3' };
    ids.volumes = (await make('POST /books/$book/volume-report', lacking)).id;
    await make('POST /books/$book/complaints', { kind: 'book', reason: 'other' });
    ids.complaint = (await make('GET /me/reports')).complaints[0].id;
    ids.help = (await make('GET /me/contributions')).items[0].id;
    ids.badge = (await make('GET /me/family-badges')).badges.at(-1).id;
    ids.phone = (await make('GET /auth/sessions')).sessions[0].id;
  };

  /** The service takes a while for photos and files, so this writes the results by itself. */
  const settleSlowThings = () => {
    // The insert names no columns, so the values must match the table's columns in number and
    // order, after the id. The four values for `cover_samples` make `(?, ?, ?, ?, ?)`.
    const add = (name: string, table: string, ...values: (string | number | null)[]) => {
      ids[name] = randomUUID();
      const places = values.map(() => ', ?').join('');
      service.service.db.run(`INSERT INTO ${table} VALUES (?${places})`, ids[name], ...values);
    };
    const { family, owner, book } = ids as Record<string, string>;
    const about = JSON.stringify({ bookId: SHARED });
    for (const kind of ['cover', 'pages', 'set-photo']) {
      add(kind, 'photo_jobs', kind, family, owner, about, '', '{}', null);
    }
    add('sample', 'cover_samples', family, book, null, 0);
    add('import', 'imports', family, null, '2026-03-01', 1);
    add('scan', 'user_reports', owner, '', 'scan', null, '{}', '2026-03-01', family);
    const photo = { bytes: Buffer.from('photo'), thumb: Buffer.from('photo') };
    for (const folder of ['covers', 'avatars', 'location_photos', 'word_photos'] as const) {
      ids[folder] = keepPhoto(service.service, folder, family, photo).split('/')[2];
    }
    // This one is kept without a family. The user's row gets the whole path, and `ids.face` only
    // the third piece between its slashes.
    const face = keepPhoto(service.service, 'avatars', null, photo);
    service.service.db.run('UPDATE users SET avatar_url = ? WHERE id = ?', face, owner);
    ids.face = face.split('/')[2];
  };

  const pairTablet = async () => {
    await make('POST /family/children/$mia/consent', { version: '2026-11-05' });
    const { code } = await make('POST /family/children/$mia/pair');
    // The code is redeemed without a token, as on a tablet where nobody is signed in. The token in
    // the answer makes the child a caller.
    const { token, user_id } = (await askAs('nobody', 'POST /auth/child-pair', { code })).body;
    people.child = new Person(service.call, token, user_id);
    ids.child = user_id;
    ids.tablet = (await make('GET /family/children/$mia/devices')).devices[0].id;
    // A second code, which the setup leaves unused.
    ids.pairing = (await make('POST /family/children/$mia/pair')).code;
  };

  const hearFromNeighbour = async () => {
    const phone = PHONES.neighbour;
    // This phone has already signed in during `gather`, so the clock moves on 61 seconds before it
    // asks for another code.
    service.clock.now += 61_000;
    const { dev_code: code } = (await askAs('nobody', 'POST /auth/sms/code', { phone })).body;
    await askAs('nobody', 'POST /auth/sms/login', { phone, code, invite_code: '$code' });
    // With these, the neighbour has as many families as the service allows, and can't add another.
    for (const name of ['Grandpa’s', 'Aunt’s']) {
      await people.neighbour.scope('/family/create', { name });
    }
    // `askAs` doesn't throw on a refusal, so a login that brought no invite shows only here, where
    // `invites[0]` would be undefined.
    ids.invite = (await askAs('neighbour', 'GET /me')).body.invites[0].id;
    await askAs('neighbour', 'POST /family/merge/request', { invite_code: '$code' });
    ids.merge = (await make('GET /me')).family.merge.id;
  };

  // The later steps need the earlier ids: `settleSlowThings` reads the family and the book,
  // `pairTablet` needs `$mia`, and the neighbour needs the current `$code`.
  await gather();
  await settle();
  settleSlowThings();
  await pairTablet();
  await hearFromNeighbour();
  // `ids` is the object that `askAs` reads, so a test can add an entry and use it in its next
  // request.
  return { ...service, people, ids, askAs };
}
