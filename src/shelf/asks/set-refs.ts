import { bookSets, bookVolumes, type SetOfBook, type SetVolume } from '@/api/books';
import { isRecent } from '@/lib/is-recent';
import { onLocalScopeWiped, scopeGuard } from '@/lib/scope';
import { noteSetMembers } from '@/store/set-members';

const REFS_LAST_MS = 600_000;

/**
 * The sets that list each book. They are only kept for ten minutes, since they come with the number
 * of volumes that the family has, which changes.
 */
const refs = new Map<string, { at: number; sets: Promise<SetOfBook[]> }>();
/** The books that each set consists of. These hardly ever change, so they are kept. */
const catalogs = new Map<string, Promise<SetVolume[]>>();

export const forgetSetRefs = (): void => refs.clear();

onLocalScopeWiped(() => {
  refs.clear();
  catalogs.clear();
});

/** The catalogue's sets that hold a book. Callers at the same time share one request. */
export function bookSetRefs(bookId: string): Promise<SetOfBook[]> {
  const known = refs.get(bookId);
  if (known && isRecent(known.at, REFS_LAST_MS)) return known.sets;
  const guard = scopeGuard();
  const sets = guard(bookSets(bookId)).then((answer) => answer.sets ?? []);
  const entry = { at: Date.now(), sets };
  refs.set(bookId, entry);
  sets.catch(() => refs.get(bookId) === entry && refs.delete(bookId));
  return sets;
}

async function fetchCatalog(setId: string): Promise<SetVolume[]> {
  const guard = scopeGuard();
  const { volumes = [] } = await guard(bookVolumes(setId));
  await noteSetMembers(setId, volumes).catch(() => {});
  return volumes;
}

/** All books that the catalogue counts among a set. */
export function setCatalog(setId: string): Promise<SetVolume[]> {
  const known = catalogs.get(setId);
  if (known) return known;
  const catalog = fetchCatalog(setId);
  catalogs.set(setId, catalog);
  catalog.catch(() => catalogs.get(setId) === catalog && catalogs.delete(setId));
  return catalog;
}
