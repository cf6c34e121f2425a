/*
 * Checks who may call which route of the service, and what callers can see and change once they
 * are in. GUESTS maps groups of callers to the routes open to them, and REFUSED lists requests
 * with the code that must turn each of them down. All tests run against one service with three
 * families, which is set up once and shared through `home`. Rights, memberships, sessions and the
 * clock carry over from test to test, so the order counts: tests that remove people, end an
 * account or sign phones out come last.
 */
import { routesOf } from '../tests/support/routes';
import { type Caller, DAY, ISBN, SHARED, threeFamilies } from '../tests/support/three-families';
import { type Person } from './test-client';

/** Who may call which routes. A new route has to be added here. */
const GUESTS = {
  'nobody, removed, waiting, child, member, admin, owner': `
    GET /app-content/about
    GET /app-content/article/:id
    GET /app-content/faq
    POST /auth/child-pair
    GET /auth/config
    POST /auth/login
    POST /auth/register
    POST /auth/register/code
    POST /auth/reset/code
    POST /auth/reset/confirm
    POST /auth/sms/code
    POST /auth/sms/login
    GET /covers/:name
    GET /demo/books
    GET /legal/:edition/:page
    GET /statements/:token
    GET /thumbs/:name`,
  'removed, waiting, child, member, admin, owner': `
    POST /auth/logout
    POST /auth/rescope`,
  'waiting, child, member, admin, owner': `
    POST /app-content/faq/:id/vote
    POST /auth/renew
    GET /avatars/:name
    GET /books/:id/community
    GET /books/:id/contributors
    GET /books/:id/editions
    GET /books/:id/preview
    GET /books/:id/series
    GET /books/:id/sets
    GET /books/:id/volumes
    GET /location_photos/:name
    GET /me
    GET /word_photos/:name`,
  'waiting, member, admin, owner': `
    POST /auth/bind-email
    POST /auth/bind-phone
    POST /auth/email/code
    GET /auth/reauth
    POST /auth/reauth
    POST /auth/reauth/code
    GET /auth/sessions
    POST /auth/sessions/:id/revoke
    POST /auth/sessions/revoke-others
    POST /family/create
    POST /family/invites/:id/accept
    POST /family/invites/:id/decline
    POST /family/join
    POST /family/leave
    POST /family/relation
    POST /family/switch
    DELETE /me/avatar
    POST /me/avatar
    POST /me/deactivate
    GET /me/deactivation
    POST /me/display-name
    POST /me/name-public`,
  'child, member, admin, owner': `
    POST /books/:id/claim-volume
    POST /books/:id/complaints
    POST /books/:id/cover-job-photo
    POST /books/:id/cover-sample
    POST /books/:id/enrich
    POST /books/:id/lookup-later
    GET /books/:id/lookup-proposal
    POST /books/:id/lookup-proposal/reject
    POST /books/:id/name-scanned
    POST /books/:id/not-a-set
    GET /books/:id/page-evidence
    POST /books/:id/page-evidence
    GET /books/:id/proposal-scans/:scan
    POST /books/:id/proposals
    POST /books/:id/report
    POST /books/:id/retire-into
    GET /books/:id/set-hint
    GET /books/:id/share-link
    POST /books/:id/shelf
    POST /books/:id/supplement
    POST /books/:id/vocab/hide
    POST /books/:id/vocab/page-photo
    POST /books/:id/vocab/report
    GET /books/:id/vocab/shared
    POST /books/adopt
    POST /books/ai-search
    GET /books/cover-jobs/:id
    POST /books/cover-match
    DELETE /books/cover-samples/:id
    POST /books/identify-cover
    POST /books/lookup
    GET /books/page-evidence/:id
    GET /books/printed-suggestions
    POST /books/related
    POST /books/scan
    GET /books/search
    DELETE /children/:id/avatar
    POST /children/:id/avatar
    POST /events/share
    DELETE /family-sets/:id/cover
    POST /family-sets/:id/cover
    POST /feedback
    POST /home-decor/:id/tap
    POST /locations/:id/photo
    GET /me/contributions
    GET /me/contributions/:id
    GET /me/reports
    POST /plan
    POST /plan/:id/swap
    POST /plan/school
    POST /sync
    POST /vocab/lookup
    GET /wishlist/other-editions`,
  'member, admin, owner': `
    DELETE /books/:id/cover
    POST /books/:id/cover
    POST /books/:id/isbn-to-volume/check
    POST /books/:id/isbn-to-volume/confirm
    POST /books/:id/set-isbn/check
    POST /books/:id/set-isbn/confirm
    POST /books/:id/split
    GET /books/:id/volume-report
    POST /books/:id/volume-report
    POST /books/:id/volumes/confirm
    GET /books/volume-report/:id
    GET /export/shelf
    POST /export/shelf
    POST /family-sets/:id/photos
    GET /family-sets/photos/:id
    GET /family/children/:id/devices
    GET /import
    GET /import/:id
    POST /import/:id/commit
    POST /import/:id/rows/:row
    GET /import/config
    POST /import/parse
    POST /import/reject
    GET /me/family-badges
    POST /me/family-badges/seen
    POST /statements`,
  'admin, owner': `
    POST /family/approval
    POST /family/child-profile-consent
    POST /family/children/:id/consent
    POST /family/children/:id/devices/:device/revoke
    POST /family/children/:id/pair
    POST /family/children/:id/perms
    POST /family/members/:id/approve
    POST /family/members/:id/perms
    POST /family/members/:id/remove
    POST /family/name
    POST /family/transfer-owner`,
  owner: `
    POST /family/members/:id/demote
    POST /family/members/:id/promote
    POST /family/merge/:id/:action
    POST /family/merge/request`,
};

/**
 * The order counts: the first test asks in this order and joins the names of those who got in,
 * which has to give a key of GUESTS letter for letter. A route for the two highest roles yields
 * 'admin, owner', and a key written as 'owner, admin' would match nothing.
 */
const EVERYBODY = ['nobody', 'removed', 'waiting', 'child', 'member', 'admin', 'owner'] as const;

/**
 * OWNERS is the number of the owner's own account, so binding it to another one is refused with
 * `phone_taken`. Binding FREE is refused only for want of a code or of a fresh proof.
 */
const [FREE, OWNERS] = ['13800000000', '13800000001'];
/**
 * The new password, both for the reset that is refused for want of a code and for the one that
 * goes through in the test of phones.
 */
const NEW = 'Kpt70419';

/** Who asks for what, and why it is refused; `$mia` and the like are ids of the three families. */
const REFUSED: [who: Caller, request: string, sent: object, code: string][] = [
  // A family keeps its owner.
  ['owner', 'POST /family/leave', {}, 'owner_stays'],
  ['owner', 'POST /me/deactivate', {}, 'owner_stays'],
  ['owner', 'POST /family/members/$owner/demote', {}, 'not_allowed'],
  ['owner', 'POST /family/transfer-owner', { member_id: '$waiting' }, 'not_allowed'],
  ['owner', 'POST /family/transfer-owner', { member_id: '$child' }, 'member_not_found'],
  ['admin', 'POST /family/transfer-owner', { member_id: '$admin' }, 'not_allowed'],
  ['admin', 'POST /family/members/$owner/remove', {}, 'not_allowed'],
  // Admins decide about members, not about each other.
  ['admin', 'POST /family/members/$admin/remove', {}, 'not_allowed'],
  ['admin', 'POST /family/members/$owner/perms', {}, 'not_allowed'],
  ['admin', 'POST /family/members/$stranger/approve', {}, 'member_not_found'],
  ['owner', 'POST /family/members/$waiting/promote', {}, 'not_allowed'],
  ['member', 'POST /family/relation', { member_id: '$helper', relation: 'x' }, 'not_allowed'],

  // Ways into a family.
  ['stranger', 'POST /family/switch', { family_id: '$family' }, 'family_gone'],
  ['stranger', 'POST /family/join', { invite_code: '$formerCode' }, 'invite_code_invalid'],
  ['stranger', 'POST /family/invites/$invite/accept', {}, 'invite_code_invalid'],
  ['stranger', 'POST /family/children/$mia/pair', {}, 'child_not_found'],
  ['neighbour', 'POST /family/invites/$invite/accept', {}, 'families_max'],
  ['neighbour', 'POST /family/create', {}, 'families_max'],
  ['owner', 'POST /family/children/$leo/pair', {}, 'consent_required'],
  ['nobody', 'POST /auth/child-pair', { code: '$pairing' }, 'code_wrong'],

  // Only the family that was asked to merge may accept; the one that asked may only take it back.
  ['neighbour', 'POST /family/merge/$merge/accept', {}, 'not_allowed'],
  ['owner', 'POST /family/merge/$merge/cancel', {}, 'not_allowed'],
  ['stranger', 'POST /family/merge/$merge/accept', {}, 'merge_not_found'],
  ['stranger', 'POST /family/merge/request', { invite_code: '$code' }, 'merge_busy'],

  // Others' phones.
  ['admin', 'POST /auth/sessions/$phone/revoke', {}, 'session_not_found'],
  ['admin', 'POST /family/children/$mia/devices/$phone/revoke', {}, 'device_not_found'],
  ['stranger', 'POST /family/children/$mia/devices/$tablet/revoke', {}, 'device_not_found'],

  // What an account signs in with.
  ['nobody', 'POST /auth/sms/login', { phone: OWNERS }, 'code_required'],
  ['nobody', 'POST /auth/reset/confirm', { account: OWNERS, new_password: NEW }, 'code_required'],
  ['nobody', 'POST /auth/sms/code', { phone: FREE, purpose: 'bind' }, 'auth_missing'],
  ['stranger', 'POST /auth/sms/code', { phone: OWNERS, purpose: 'bind' }, 'phone_taken'],
  ['stranger', 'POST /auth/bind-phone', { phone: FREE }, 'code_required'],
  ['stranger', 'POST /auth/bind-email', { email: 'x@example.com' }, 'code_required'],
  // A stranger may have found the owner's phone, so its user first has to prove who they are.
  ['owner', 'POST /auth/bind-phone', { phone: FREE }, 'reauth_required'],
  ['owner', 'POST /auth/bind-email', { email: 'x@example.com' }, 'reauth_required'],
  ['owner', 'POST /auth/email/code', { email: 'x@example.com' }, 'reauth_required'],
  ['owner', 'POST /auth/reauth', {}, 'reauth_proof_required'],
  ['owner', 'POST /auth/reauth', { password: '' }, 'reauth_password_wrong'],
  ['owner', 'POST /auth/reauth', { channel: 'sms', code: '000000' }, 'code_not_requested'],

  // What is switched off for a member.
  ['helper', 'POST /books/scan', {}, 'not_allowed'],
  ['helper', 'POST /books/$book/shelf', {}, 'not_allowed'],
  ['helper', 'POST /books/$book/claim-volume', {}, 'not_allowed'],
  ['helper', 'POST /books/$book/retire-into', {}, 'not_allowed'],
  ['helper', 'POST /locations/$place/photo', {}, 'not_allowed'],
  ['helper', 'POST /family-sets/$set/photos', {}, 'not_allowed'],
  ['helper', 'DELETE /family-sets/$set/cover', {}, 'not_allowed'],
  ['helper', 'POST /import/parse', {}, 'import:no_perm'],
  ['helper', 'POST /import/$import/commit', {}, 'import:no_perm'],
  ['helper', 'POST /import/$import/rows/1', {}, 'import:no_perm'],
  ['helper', 'POST /plan', { child_id: '$mia' }, 'not_allowed'],
  ['helper', 'POST /plan/$plan/swap', {}, 'not_allowed'],

  // A child's device is for one child.
  ['child', 'POST /children/$leo/avatar', {}, 'child_forbidden'],
  ['child', 'DELETE /children/$leo/avatar', {}, 'child_forbidden'],
  ['child', 'POST /plan', { child_id: '$leo' }, 'child_forbidden'],
  ['child', 'POST /plan/$plan/swap', {}, 'child_forbidden'],
  ['child', 'POST /plan/school', { child_id: '$leo' }, 'child_forbidden'],

  // Books, children and places that belong to others.
  ['owner', `POST /books/${SHARED}/retire-into`, { into: '$book' }, 'invalid_field'],
  ['stranger', 'POST /books/$book/shelf', {}, 'book_not_found'],
  ['stranger', 'POST /import/$import/commit', {}, 'import:not_found'],
  ['stranger', 'POST /plan', { child_id: '$leo' }, 'child_not_found'],
  ['stranger', 'POST /plan/$plan/swap', {}, 'plan_not_found'],
  ['stranger', 'DELETE /children/$leo/avatar', {}, 'child_not_found'],
  ['stranger', 'DELETE /family-sets/$set/cover', {}, 'set_not_found'],
  ['stranger', 'POST /locations/$place/photo', {}, 'location_not_found'],
  ['stranger', 'DELETE /books/cover-samples/$sample', {}, 'not_found'],
  ['stranger', 'POST /statements', { child_id: '$leo', ...DAY }, 'statement_child_missing'],
];

let home: Awaited<ReturnType<typeof threeFamilies>>;
// The runner waits for this promise, so `home` is set before a test reads it. `void` keeps the
// families from becoming the result of the hook itself.
beforeAll(async () => void (home = await threeFamilies()));
afterAll(() => home.close());

/**
 * A function rather than a constant, because `home` is still empty while the tests are being
 * declared. The sorting also fixes the order in which a later test collects its routes, and its
 * expected lists rely on that.
 */
const allRoutes = () => routesOf(home.service).sort();

// Asks each route as each of the callers and builds the table anew from the answers, instead of
// checking only what GUESTS lists.
test('everybody gets in where they may, and nowhere else', async () => {
  const found: Record<string, string> = {};
  for (const route of allRoutes()) {
    const guests = [];
    for (const who of EVERYBODY) {
      // This body can't be read, so a request that is let in changes nothing.
      const { status } = await home.askAs(who, route, 'no JSON');
      // Only 401 and 403 count as being turned away. Another status, such as a 400 for the body or
      // a 404 for the id, means that the caller got past the check of rights.
      if (status !== 401 && status !== 403) guests.push(who);
    }
    // For `POST /auth/logout` this gives 'removed, waiting, child, member, admin, owner'. A route
    // that lets nobody in gets an empty string, which is no key of GUESTS, and so fails the test.
    found[route] = guests.join(', ');
  }
  // Turns the table round, from guests with their routes to one entry for each route. `trim`
  // removes the line break at the start, which would otherwise yield an empty route, and the split
  // takes the indentation away with the line breaks. List a route under one group only: of two
  // entries, `Object.fromEntries` keeps the later one.
  const expected = Object.entries(GUESTS).flatMap(([guests, routes]) =>
    routes
      .trim()
      .split(/\s*\n\s*/)
      .map((route) => [route, guests]),
  );
  // The whole objects are compared, so a route that the table lacks fails just as one does that
  // the table still lists after the service has dropped it.
  expect(found).toEqual(Object.fromEntries(expected));
});

// Goes through REFUSED first and then looks at requests that are let in but must leave something
// alone: another's invitation, or the family's shelf.
test('nobody may do more than that once they are in', async () => {
  // By now, the code for the child's device has expired, and everybody has to prove once more that
  // their account is theirs. Only the stranger does so.
  home.clock.now += 11 * 60_000;
  // Has to come before the loop: the stranger's rows for binding expect `phone_taken` and
  // `code_required`, answers that the owner, without this proof, doesn't get as far as. The
  // service hands out the code as `dev_code` in its answer, so no message has to be read.
  const { body: sent } = await home.askAs('stranger', 'POST /auth/reauth/code', { channel: 'sms' });
  await home.askAs('stranger', 'POST /auth/reauth', { channel: 'sms', code: sent.dev_code });
  const answers: string[] = [];
  for (const [who, request, sent] of REFUSED) {
    const { body } = await home.askAs(who, request, sent);
    // The answers are gathered as text and compared in one go, so a failure shows all wrong rows
    // at once, each with its caller and request, as in 'owner, POST /family/leave: owner_stays'. A
    // request that goes through without a code shows up as 'undefined'.
    answers.push(`${who}, ${request}: ${body.code}`);
  }
  expect(answers).toEqual(REFUSED.map(([who, request, , code]) => `${who}, ${request}: ${code}`));

  // The invitation is the neighbour's, not the stranger's. What the stranger is told doesn't
  // matter here, only that the neighbour still has the invitation afterwards.
  await home.askAs('stranger', 'POST /family/invites/$invite/decline');
  expect((await home.askAs('neighbour', 'GET /me')).body.invites).toHaveLength(1);

  // The number of books on the family's shelf, asked for anew at each call. `before` is kept to
  // the end of the test, to be compared after everything that the helper and the child have tried.
  const shelved = async () => (await home.askAs('owner', 'GET /me')).body.overview.shelf;
  const before = await shelved();
  // `have: 'all'` claims both volumes for the family. The helper may describe the set but not
  // change the shelf, so the answer has to be `applied` while the count stays the same.
  const box = { set_title: 'Box', volumes: ['Ours', 'Theirs'], self_no: 1, have: 'all' };
  const { body } = await home.askAs('helper', 'POST /books/$edition/set-isbn/confirm', box);
  expect([body.status, await shelved()]).toEqual(['applied', before]);

  // A member who may only log readings can still scan a book, to find out which one it is.
  const scan = async (who: Caller, isbn: string) =>
    (await home.askAs(who, 'POST /books/scan', { isbn })).body;
  // The answer for a book that the family already has. In REFUSED, the same route turns the helper
  // down when no ISBN is sent.
  const known = { book_id: home.ids.book, first_time: false, on_shelf: true };
  expect(await scan('helper', ISBN)).toMatchObject(known);
  // A number that is neither on the shelf nor cached gets the helper an answer as well, not a
  // refusal.
  expect(await scan('helper', '9787999999970')).toMatchObject({ on_shelf: false, cached: false });
  // Has to follow the scans above, which need the rights as they were. With `log` switched off
  // too, the helper can't even look a book up, and neither can Mia's device after its change.
  // Nothing switches these rights back on for the tests below.
  await home.askAs('owner', 'POST /family/children/$mia/perms', { perm: 'inventory' });
  await home.askAs('owner', 'POST /family/members/$helper/perms', { log: false });
  for (const who of ['child', 'helper'] as const) {
    expect(await scan(who, ISBN)).toMatchObject({ code: 'not_allowed' });
  }
  // Neither the set nor the four scans have changed the number of books.
  expect(await shelved()).toBe(before);
});

/**
 * Sorted, so that two lists of members can be compared whatever order the service returns them in.
 */
const idsOf = (members: { id: string }[]) => members.map(({ id }) => id).sort();

/** The query contains what the routes for searches need; the others ignore it. */
const answerAt = async (who: Caller, route: string, id: string) =>
  (await home.askAs(who, `${route.replace(/:\w+/g, id)}?q=diary&isbn=${ISBN}`)).text;

/** The ids for which somebody gets another answer than for one that doesn't exist. */
async function telling(who: Caller, route: string, ids: string[]): Promise<string[]> {
  // The yardstick: what this caller hears about an id that belongs to nothing. The raw text is
  // compared, so a difference in a single field or message is enough to count as telling.
  const usual = await answerAt(who, route, 'nobodys');
  const answers = await Promise.all(ids.map((id) => answerAt(who, route, id)));
  // `Promise.all` keeps the order of `ids`, so the answer at a position belongs to the id at the
  // same position.
  return ids.filter((_, at) => answers[at] !== usual);
}

/** Whether an answer contains one of the family's ids although the request names none of them. */
async function namesFamily(who: Caller, route: string): Promise<boolean> {
  // The caller's own id is taken out, because an answer such as that of `GET /me` may name the
  // caller without giving away anything about the family.
  const { [who]: own, ...ids } = home.ids;
  // The first request shows what a route says when it finds nothing. SHARED is the id of a book,
  // so that routes for books also get to say something about one.
  const answers = [await answerAt(who, route, 'nobodys'), await answerAt(who, route, SHARED)];
  return Object.values(ids).some((id) => answers.some((answer) => answer.includes(id)));
}

// For each route, the owner's answers first show which ids it reacts to at all; then the stranger
// and the waiting member ask with exactly these ids. Without the owner's part, a route that has
// nothing to show to anyone would pass as discreet.
test('who knows all ids of a family learns nothing by them', async () => {
  const learns = { stranger: [] as string[], waiting: [] as string[] };
  const tellsNobody = [];
  for (const route of allRoutes().filter((one) => one.startsWith('GET'))) {
    const takesId = route.includes(':');
    // A route without a parameter has no place for an id, so its list stays empty and only
    // `namesFamily` can find something there.
    const ids = takesId ? await telling('owner', route, Object.values(home.ids)) : [];
    if (takesId && ids.length === 0) tellsNobody.push(route);
    for (const who of ['stranger', 'waiting'] as const) {
      // One of the two is enough: an answer that changes with the id, or one that names the family
      // unasked. `namesFamily` sends its requests only if the first check has found nothing.
      const tells = (await telling(who, route, ids)).length > 0 || (await namesFamily(who, route));
      if (tells) learns[who].push(route);
    }
  }
  // Everybody may open covers and statements, whose names can't be guessed.
  const open = ['GET /covers/:name', 'GET /statements/:token', 'GET /thumbs/:name'];
  // Where a waiting member learns more than a stranger does. `GET /me`, for one, names the owner
  // of the family they wait for, as the next test shows.
  const whoseFamily = ['GET /avatars/:name', 'GET /me', 'GET /me/deactivation'];
  // The waiting member's list is sorted again because the routes were collected in the order of
  // `allRoutes`, in which the two groups mix.
  expect(learns).toEqual({ stranger: open, waiting: [...open, ...whoseFamily].sort() });
  // A POST, which the loop leaves out. It answers with a list, and the stranger's must be empty.
  expect((await home.askAs('stranger', 'POST /plan/school')).body.items).toEqual([]);
  // If another route turns up here, it has nothing to show for any of the ids, and so isn't tested:
  // add something for it to `threeFamilies`.
  expect(tellsNobody).toEqual(['GET /app-content/article/:id', 'GET /legal/:edition/:page']);
});

test('everybody in a family is told what is theirs to know', async () => {
  const told = async (who: Caller) => (await home.askAs(who, 'GET /me')).body;
  const waiting = await told('waiting');
  // Only the fields named here are compared, but a list has to have the same length: the waiting
  // member belongs to two families, and neither shows any children.
  expect(waiting).toMatchObject({
    family: { merge: null, child_accounts: [] },
    families: [{ children: [] }, { children: [] }],
    overview: { children: 0, shelf: 0, logs: 0 },
  });
  // While waiting, one sees oneself and the owner, but not the other members.
  expect(idsOf(waiting.family.members)).toEqual([home.ids.owner, home.ids.waiting].sort());
  expect(await told('child')).toMatchObject({ family: { merge: null }, families: [], invites: [] });
  for (const who of ['waiting', 'child', 'helper'] as const) {
    // The code is held back as an empty string; if the field were missing altogether, this would
    // fail too.
    expect((await told(who)).family.invite_code).toBe('');
  }
  // Only the owner herself sees her whole e-mail address and phone number; the others see a part.
  home.service.db.run(`UPDATE users SET email = 'mum@example.com' WHERE id = ?`, home.ids.owner);
  const ownersAddress = async (who: Caller) => {
    const { members } = (await told(who)).family;
    // Fails if the owner isn't among the members that the caller is shown, as there is nothing to
    // take apart then.
    const { email, phone } = members.find(({ id }: { id: string }) => id === home.ids.owner);
    return `${email} ${phone}`;
  };
  expect(await ownersAddress('owner')).toBe('mum@example.com 13800000001');
  // Of the mailbox name only the first letter is left, and of the number the first three and the
  // last four digits.
  expect(await ownersAddress('admin')).toBe('m***@example.com 138****0001');
  expect((await home.askAs('member', 'GET /me/contributions')).body.items).toEqual([]);
  const { child, member, stranger } = home.people;
  // What the child's device sends has to reach a member of the same family with the next sync, and
  // must not reach the stranger.
  await child.sync({}, { shelf_batches: [{ book_ids: [SHARED] }] });
  expect((await member.sync()).child_shelf_batches).toHaveLength(1);
  expect((await stranger.sync()).child_shelf_batches).toEqual([]);
});

// A guest with a family of their own asks to join, is refused, asks again, becomes an admin and is
// removed. Afterwards their own family has to look exactly as it did at the start.
test('what becomes of somebody in one family changes nothing in their own', async () => {
  const guest = await home.signIn('13800000009');
  const told = async () => (await guest.get('/me')).body;
  // Kept whole, as the picture that the guest's family is compared with at the end.
  const { family: own } = await told();
  const askToJoin = () => guest.scope('/family/join', { invite_code: home.ids.code });
  await askToJoin();
  await home.askAs('owner', `POST /family/members/${guest.userId}/remove`);
  // After a removal, the session gets in only at the open routes, at logout and here, as GUESTS
  // shows. The guest has to come this way before asking for anything else.
  await guest.scope('/auth/rescope');
  // Somebody who was refused while waiting can ask again: the invite code is still the same.
  await askToJoin();
  // In this order, because somebody who is still waiting can't be promoted: REFUSED expects
  // `not_allowed` for that.
  for (const change of ['approve', 'promote']) {
    await home.askAs('owner', `POST /family/members/${guest.userId}/${change}`);
  }
  const roles = (await told()).families.map(({ role }: { role: string }) => role);
  // The guest is now an owner in one family and an admin in the other, so a mix-up of the two
  // roles would show.
  expect(roles.sort()).toEqual(['admin', 'owner']);
  // The neighbour's request to merge has to be out of the way first: while it is open, REFUSED
  // expects `merge_busy` for another one.
  await home.askAs('owner', 'POST /family/merge/$merge/decline');
  const other = (await home.askAs('stranger', 'GET /me')).body.family;
  await home.askAs('owner', 'POST /family/merge/request', { invite_code: other.invite_code });
  // Made just before the removal, and the clock stands still in between. If the code fails below,
  // it can't be because of its age.
  const { code } = (await home.askAs('owner', 'POST /family/children/$mia/pair')).body;
  await home.askAs('owner', `POST /family/members/${guest.userId}/remove`);
  await guest.scope('/auth/rescope');
  expect((await told()).family).toEqual(own);
  // The removal has also ended the family's invitations and the code for a child's device, which
  // could bring the guest back in.
  expect((await home.askAs('neighbour', 'GET /me')).body.invites).toEqual([]);
  expect((await home.askAs('nobody', 'POST /auth/child-pair', { code })).status).toBe(400);
  // The request to merge has ended, too: the guest might join the other family before it accepts.
  expect((await home.askAs('stranger', 'GET /me')).body.family.merge).toBeNull();
});

test('an account ends, and its family stays as it was', async () => {
  const told = async () => (await home.askAs('owner', 'GET /me')).body;
  const before = await told();
  expect((await home.askAs('helper', 'POST /me/deactivate')).status).toBe(200);
  const after = await told();
  expect(after.overview).toEqual(before.overview);
  // With the helper's id put back, the members have to be the same as before, so exactly this one
  // person has gone.
  expect([...idsOf(after.family.members), home.ids.helper].sort()).toEqual(
    idsOf(before.family.members),
  );
  // The helper's old session is told the reason, instead of being treated like one that never
  // existed.
  expect((await home.askAs('helper', 'GET /me')).body.code).toBe('account_deactivated');
});

test('phones are signed out by others, by a new password, and when nobody uses them', async () => {
  const account = '13800000003';
  const phones: Person[] = [];
  // Four sessions of the same account, so that each step below can end some of them and leave
  // others to compare with.
  for (let n = 0; n < 4; n++) phones.push(await home.signIn(account));
  const [first, second, third] = phones;
  const signedIn = async () => {
    const answers = await Promise.all(phones.map((phone) => phone.get('/me')));
    return answers.map(({ status }) => status === 200);
  };
  // The first phone's own session is expected at the head of the list it gets: the second phone
  // revokes `sessions[0]`, and it is the first phone that has to be out afterwards.
  const { sessions } = (await first!.get('/auth/sessions')).body;
  await second!.post(`/auth/sessions/${sessions[0].id}/revoke`);
  expect(await signedIn()).toEqual([false, true, true, true]);
  await third!.post('/auth/sessions/revoke-others');
  expect(await signedIn()).toEqual([false, false, true, false]);
  // The reset is asked for without a session. It ends the third phone's session too, the one that
  // `revoke-others` had spared.
  const { dev_code: code } = (await home.call('/auth/reset/code', { account })).body;
  await home.call('/auth/reset/confirm', { account, code, new_password: NEW });
  expect(await signedIn()).toEqual([false, false, false, false]);

  // Has to be done before the clock is moved, because it needs an owner who is still signed in.
  await home.askAs('owner', 'POST /family/children/$mia/devices/$tablet/revoke');
  expect((await home.askAs('child', 'GET /me')).body.code).toBe('device_revoked');

  // 181 days, in milliseconds. This stays at the very end, since the owner can't do anything in
  // this service afterwards without signing in again.
  home.clock.now += 181 * 86_400_000;
  expect((await home.askAs('owner', 'GET /me')).body.code).toBe('session_expired');
});
