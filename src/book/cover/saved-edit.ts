import { parseJson } from '@/lib/json';
import { onLocalWorkWiped, ScopeLeft, scopeGuard } from '@/lib/scope';
import { documents } from '@/platform/files';
import { readFile } from '@/platform/read-file';
import { kvGet, kvSet } from '@/store/kv';
import { allIdsOf } from '@/sync/former-ids';

import { type CornerQuad } from './crop-quad';

const FOLDER = 'cover_edits';
const fileOf = (bookId: string) => `${FOLDER}/${bookId}.jpg`;
const keyOf = (bookId: string) => `cover_edit:${bookId}`;

/** The whole photo behind a book's own cover, so that the cover can be cut again. */
export interface SavedCoverEdit {
  uri: string;
  width: number;
  height: number;
  sourceQuad?: CornerQuad;
  /** Null until the service has taken the cover. */
  coverUrl: string | null;
}

type Facts = Omit<SavedCoverEdit, 'uri'>;

/** Saves the photo, unless it is the saved one already, and the facts about it. */
export async function saveCoverEdit(
  bookId: string,
  photoUri: string,
  { width, height, sourceQuad, coverUrl }: Facts,
): Promise<void> {
  if (!width || !height) return;
  const guard = scopeGuard();
  try {
    const saved = await guard(documents.uri(fileOf(bookId)));
    if (photoUri !== saved) {
      const photo = await guard(readFile(photoUri));
      await guard(documents.write(fileOf(bookId), photo));
    }
    await guard(kvSet(keyOf(bookId), JSON.stringify({ width, height, sourceQuad, coverUrl })));
  } catch (error) {
    // If the photo can't be saved, the cover can still be cut again from the picture that is shown.
    // But after a change of the family, nothing of the photo may stay on the phone.
    if (error instanceof ScopeLeft) await clearSavedCoverEdit(bookId);
  }
}

/** Looks under all ids of the book: a sync may have changed its id since the photo was saved. */
async function readFacts(bookId: string) {
  for (const id of allIdsOf(bookId)) {
    const text = await kvGet(keyOf(id));
    if (text) return { id, facts: parseJson(text) as Facts | null };
  }
  return null;
}

/** Null when the family's cover is no longer the one that was cut from the photo. */
export async function getSavedCoverEdit(
  bookId: string,
  currentUrl?: string | null,
): Promise<SavedCoverEdit | null> {
  try {
    const { id, facts } = (await readFacts(bookId)) ?? {};
    if (!id || typeof facts?.width !== 'number' || typeof facts.height !== 'number') return null;
    if (currentUrl && facts.coverUrl && facts.coverUrl !== currentUrl) return null;
    const uri = await documents.uri(fileOf(id));
    return uri ? { ...facts, uri, coverUrl: facts.coverUrl ?? null } : null;
  } catch {
    return null;
  }
}

export async function clearSavedCoverEdit(bookId: string): Promise<void> {
  for (const id of allIdsOf(bookId)) {
    await documents.remove(fileOf(id)).catch(() => undefined);
    await kvSet(keyOf(id), '').catch(() => undefined);
  }
}

onLocalWorkWiped(() => void documents.remove(FOLDER).catch(() => undefined));
