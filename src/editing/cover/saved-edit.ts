import { type CornerQuad } from '@/book/cover/crop-quad';
import { parseJson } from '@/lib/json';
import { onLocalScopeWiped, ScopeLeft, scopeGuard } from '@/lib/scope';
import { documents } from '@/platform/files';
import { readFile } from '@/platform/read-file';
import { kvGet, kvSet } from '@/store/kv';

const FOLDER = 'cover_edits';
const fileOf = (bookId: string) => `${FOLDER}/${bookId}.jpg`;
const keyOf = (bookId: string) => `cover_edit:${bookId}`;

/** The whole photo behind a book's own cover, so that the cover can be cut anew. */
export interface SavedCoverEdit {
  uri: string;
  width: number;
  height: number;
  sourceQuad?: CornerQuad;
  /** None until the service has answered. */
  coverUrl: string | null;
}

type Facts = Omit<SavedCoverEdit, 'uri'>;

/** Saves the photo, or only what is known of it when the photo is there already. */
export async function saveCoverEdit(
  bookId: string,
  photoUri: string | null,
  { width, height, sourceQuad, coverUrl }: Facts,
): Promise<void> {
  if (!width || !height) return;
  const guard = scopeGuard();
  try {
    const saved = await guard(documents.uri(fileOf(bookId)));
    if (photoUri && photoUri !== saved) {
      const photo = await guard(readFile(photoUri));
      await guard(documents.write(fileOf(bookId), photo));
    }
    await guard(kvSet(keyOf(bookId), JSON.stringify({ width, height, sourceQuad, coverUrl })));
  } catch (error) {
    // Without it, the cover can still be cut from what everybody sees.
    if (error instanceof ScopeLeft) await clearSavedCoverEdit(bookId);
  }
}

/** Null when the family's cover is no longer the one that was cut from the photo. */
export async function getSavedCoverEdit(
  bookId: string,
  currentUrl?: string | null,
): Promise<SavedCoverEdit | null> {
  try {
    const facts = parseJson(await kvGet(keyOf(bookId))) as Facts | null;
    if (typeof facts?.width !== 'number' || typeof facts.height !== 'number') return null;
    if (currentUrl && facts.coverUrl && facts.coverUrl !== currentUrl) return null;
    const uri = await documents.uri(fileOf(bookId));
    return uri ? { ...facts, uri, coverUrl: facts.coverUrl ?? null } : null;
  } catch {
    return null;
  }
}

export async function clearSavedCoverEdit(bookId: string): Promise<void> {
  await documents.remove(fileOf(bookId)).catch(() => undefined);
  await kvSet(keyOf(bookId), '').catch(() => undefined);
}

onLocalScopeWiped(() => void documents.remove(FOLDER).catch(() => undefined));
