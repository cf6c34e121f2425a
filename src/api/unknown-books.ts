import { scopeGuard } from '@/lib/scope';
import { slot } from '@/lib/slot';
import { getDb } from '@/store/db';
import { untilChange } from '@/store/until-change';
import { currentStrings } from '@/strings';

import { ApiError } from './errors';

/** Brings this phone's changes to the service, and says why it could not; the sync fills it. */
export const bringChanges = slot(async (_withinMs: number): Promise<{ error: string | null }> => ({
  error: null,
}));

const LONGEST_ID = 64;

/** Asked before every request. */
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
 * The service would refuse for good what is said about a book that was made offline: it hears of the
 * book first. From then on it knows the book under its former id too.
 */
export async function introduceBooks(to: string, body: object, withinMs: number): Promise<void> {
  if (!(await namesOwnBook(to, body))) return;
  const { error } = await scopeGuard()(bringChanges.call(withinMs));
  if (await namesOwnBook(to, body)) {
    throw new ApiError(0, error ?? currentStrings().errors.timedOut);
  }
}
