import { scopeGuard } from '@/lib/scope';
import { slot } from '@/lib/slot';
import { getDb } from '@/store/db';
import { untilChange } from '@/store/until-change';
import { currentStrings } from '@/strings';

import { ApiError } from './errors';

/** Syncs, and says why it has failed if it did. The sync engine fills this slot. */
export const bringChanges = slot(async (_withinMs: number): Promise<{ error: string | null }> => ({
  error: null,
}));

const LONGEST_ID = 64;

/** Books that only this phone knows. Kept in memory, since most requests are checked for them. */
const listOwnBooks = untilChange(async () => {
  const db = await getDb();
  return db.getAll<{ id: string }>('SELECT id FROM books WHERE pending = 1');
});

/** Whether a book that only this phone knows stands in a request's path or among its fields. */
async function namesOwnBook(to: string, body: object): Promise<boolean> {
  const fields = Object.values(body).filter(
    (value) => typeof value === 'string' && value.length <= LONGEST_ID,
  );
  const said = [to, ...fields].join(' ');
  return (await listOwnBooks()).some(({ id }) => said.includes(id));
}

/**
 * If a request names a book that was made offline, the phone syncs first, since the service would
 * refuse a request about a book that it doesn't know. After the sync, the service knows the book
 * under the phone's id, too, so the request can go out as it is.
 */
export async function introduceBooks(to: string, body: object, withinMs: number): Promise<void> {
  if (!(await namesOwnBook(to, body))) return;
  const { error } = await scopeGuard()(bringChanges.call(withinMs));
  if (await namesOwnBook(to, body)) {
    throw new ApiError(0, error ?? currentStrings().errors.timedOut);
  }
}
