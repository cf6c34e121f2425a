import { type SqlRow } from '@/platform/sqlite-types';

import { type Service } from '../../service/core/service';
import { TABLES } from '../../service/sync/tables';
import { type Home } from './home';
import { type Phone } from './phone';

/** A child that has a device of its own. */
interface Child {
  id: string;
  userId: string | undefined;
}

/** What a phone shows of its family, row by row, or only what this child may see of it. */
function shownOn(phone: Phone, child: Child | null): Map<string, string> {
  const shown = new Map<string, string>();
  // `created_at` is left out: phones may differ there, since each keeps the first date that it has
  // heard.
  const add = (table: string, { rev: _, dirty: __, created_at: ___, ...row }: SqlRow) =>
    shown.set(`${table} ${row.id}`, JSON.stringify(row));
  for (const table of Object.keys(TABLES)) {
    const owner = table === 'children' ? 'id' : 'child_id';
    const isSeen = (row: SqlRow) => {
      if (!child || !TABLES[table]!.perChild) return true;
      if (table === 'family_notes') return row.user_id === child.userId;
      return !row[owner] || row[owner] === child.id;
    };
    phone
      .read(`SELECT * FROM ${table} WHERE deleted = 0`)
      .filter(isSeen)
      .forEach((row) => add(table, row));
  }
  // A child's device never hears of a book that is only there for another child.
  const ours = child ? `WHERE COALESCE(child_id, '') IN ('', '${child.id}')` : '';
  const books = `SELECT * FROM books WHERE id IN (SELECT book_id FROM family_books
    UNION SELECT book_id FROM reading_logs ${ours} UNION SELECT book_id FROM wishlist ${ours})`;
  // Two people may give different books the same ISBN. On each phone, the book that it heard of
  // last has the ISBN, so phones may differ.
  for (const row of phone.read(books)) add('books', { ...row, isbn: null });
  return shown;
}

/** Where a phone shows something else than a new phone, which has everything from the service. */
function findDifferences(phone: Phone, fresh: Phone, child: Child | null = null): string[] {
  const [mine, theirs] = [shownOn(phone, child), shownOn(fresh, child)];
  return [...new Set([...mine.keys(), ...theirs.keys()])]
    .filter((key) => mine.get(key) !== theirs.get(key))
    .map((key) => `${phone.name} shows ${key} as\n  ${mine.get(key)}, not\n  ${theirs.get(key)}`);
}

/** Rows of a family that the phone has left, deleted ones included. */
function findStrangers(phone: Phone, { db }: Service): string[] {
  const family = phone.familyId()!;
  return Object.keys(TABLES).flatMap((table) =>
    phone.read(`SELECT * FROM ${table}`).flatMap((row) => {
      const owners = db.all<{ family_id: string }>(
        'SELECT family_id FROM rows WHERE tab = ? AND id = ?',
        table,
        row.id as string,
      );
      const isOurs =
        owners.length === 0 || owners.some((one) => ['', family].includes(one.family_id));
      return isOurs ? [] : `${phone.name} keeps ${table} ${row.id} of another family`;
    }),
  );
}

const countOwn = (phone: Phone): number =>
  phone.read('SELECT id FROM children UNION ALL SELECT id FROM family_books').length;

/**
 * After the service has lost everything, the phones have the last copy of the family's data. Here,
 * users refuse to lose it. So no phone may have forgotten anything after the next sign-in.
 */
export async function judgeLastCopies(home: Home): Promise<void> {
  await home.loseService();
  for (const phone of home.phones.filter((one) => one !== home.mia)) {
    const { confirmLossSlot, countUnsent, syncFresh } = phone.app;
    confirmLossSlot.fill(async () => ((await countUnsent()) === 0 ? 'none' : 'refused'));
    const before = countOwn(phone);
    await syncFresh();
    await home.signIn(phone);
    const left = countOwn(phone);
    if (left < before) home.losses.push(`${phone.name} keeps ${left} of ${before} last copies`);
  }
}

/**
 * Looks for what the family has lost. For this, new phones download everything from the service.
 */
export async function judge(home: Home): Promise<void> {
  const { losses, memory, mia, mum } = home;
  for (const phone of home.phones) {
    const { error, pendingCount } = await phone.app.syncFresh();
    if (error || pendingCount > 0) {
      losses.push(`${phone.name} keeps ${pendingCount} changes to itself: ${error}`);
    }
    losses.push(...findStrangers(phone, home.running.service));
  }
  losses.push(...home.diary.findLosses());
  const judged = new Set<string>();
  for (const phone of home.phones.filter((one) => one !== mia)) {
    const fresh = home.newPhone(phone.name, phone.user);
    await home.signIn(fresh);
    const family = phone.familyId()!;
    if (fresh.familyId() !== family) await fresh.app.session.switchFamily(family);
    await fresh.app.syncFresh();
    losses.push(...findDifferences(phone, fresh));
    if (phone === mum) {
      const child = { id: home.miasId, userId: mia.userId() };
      losses.push(...findDifferences(mia, fresh, child));
    }
    if (!judged.has(family)) losses.push(...memory.findLosses(fresh));
    judged.add(family);
    fresh.throwAway();
  }
}
