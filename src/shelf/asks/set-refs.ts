import { bookSets, bookVolumes, type SetOfBook, type SetVolume } from '@/api/books';
import { isRecent } from '@/lib/is-recent';
import { onLocalScopeWiped, scopeGuard } from '@/lib/scope';
import { noteSetMembers } from '@/store/set-members';

const REFS_LAST_MS = 600_000;

/** With how many volumes the family has, so they are asked for anew before long. */
const refs = new Map<string, { at: number; sets: Promise<SetOfBook[]> }>();
/** What a set consists of hardly changes. */
const catalogs = new Map<string, Promise<SetVolume[]>>();

export const forgetSetRefs = (): void => refs.clear();

onLocalScopeWiped(() => {
  refs.clear();
  catalogs.clear();
});

/** The catalogue's sets that hold a book; whoever asks at the same time shares the request. */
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

/** All that the catalogue counts among a set. */
export function setCatalog(setId: string): Promise<SetVolume[]> {
  const known = catalogs.get(setId);
  if (known) return known;
  const catalog = fetchCatalog(setId);
  catalogs.set(setId, catalog);
  catalog.catch(() => catalogs.get(setId) === catalog && catalogs.delete(setId));
  return catalog;
}
