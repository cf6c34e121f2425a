import { errorText } from '@/api/errors';
import { uploadVocabPagePhoto, type WordPhoto } from '@/api/words';
import { notify } from '@/capsule';
import { scopeGuard, ScopeLeft } from '@/lib/scope';
import { pickPhotos } from '@/platform/picker';
import { editPicture } from '@/platform/picture';
import { getFamilyVocab, updateFamilyVocab } from '@/store/vocabulary';
import { currentStrings } from '@/strings';
import { sync } from '@/sync';

import { matchLine } from './senses';

/** Wide enough for the service to read small print. */
const WIDTH = 1280;

/** A photo of a page, from the phone's album if the camera isn't allowed. Null if there is none. */
export async function shootPage(tell: (hint: string) => void): Promise<string | null> {
  const { coread: t } = currentStrings();
  let picked = await pickPhotos('camera');
  if (picked.kind === 'denied') {
    tell(t.photoCameraDenied);
    picked = await pickPhotos('library');
  }
  if (picked.kind === 'denied') tell(t.photoNoPerm);
  return picked.kind === 'ok' ? picked.photos[0]!.uri : null;
}

/** What the service reads on a page, and the picture as this phone shows it. */
export interface PageRead extends WordPhoto {
  uri: string;
}

export async function readPage(
  photo: string,
  { bookId, word, uiLang }: { bookId: string; word: string; uiLang: string },
): Promise<PageRead> {
  const guard = scopeGuard();
  const { uri, base64 } = await guard(editPicture(photo, () => ({ width: WIDTH, quality: 0.8 })));
  if (!base64) throw new Error(currentStrings().coread.photoCompressFailed);
  return { ...(await uploadVocabPagePhoto(bookId, base64, word.trim() || null, uiLang)), uri };
}

/**
 * Completes a word that was saved while the service was still reading its page. A line that the
 * user has written stays. Returns whether the word has got its line from the page. If the page is
 * lost, a notice says so, since no form waits for it any more.
 */
export async function addLatePage(id: string, reading: Promise<PageRead>): Promise<boolean> {
  try {
    return await addPage(id, reading);
  } catch (error) {
    if (error instanceof ScopeLeft) return false;
    const detail = errorText(error);
    notify(currentStrings().coread.latePageLost, { detail, tone: 'error', route: `/vocab/${id}` });
    return false;
  }
}

async function addPage(id: string, reading: Promise<PageRead>): Promise<boolean> {
  const guard = scopeGuard();
  const page = await guard(reading);
  const word = await guard(getFamilyVocab(id));
  if (!word) return false;
  const found = page.sentence
    ? { text: page.sentence, trans: page.sentence_trans }
    : matchLine(page.lines, word.word);
  const line = word.sentence ? null : found;
  await updateFamilyVocab(id, {
    photo_url: page.photo_url,
    ...(line && { sentence: line.text, sentence_trans: line.trans }),
  });
  void sync();
  return line !== null;
}
