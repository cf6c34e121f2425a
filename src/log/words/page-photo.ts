import { pickPhotos } from '@/platform/picker';
import { editPicture } from '@/platform/picture';
import { currentStrings } from '@/strings';

/** Wide enough to read the small print by. */
const WIDTH = 1280;

export interface TakenPage {
  uri: string;
  base64: string;
}

/** A photo of a page; none when the user thought better of it. */
export async function takePage(tell: (hint: string) => void): Promise<TakenPage | null> {
  const { coread: t } = currentStrings();
  let picked = await pickPhotos('camera');
  if (picked.kind === 'denied') {
    tell(t.photoCameraDenied);
    picked = await pickPhotos('library');
  }
  if (picked.kind === 'denied') tell(t.photoNoPerm);
  if (picked.kind !== 'ok') return null;
  const edit = () => ({ width: WIDTH, quality: 0.8 });
  const { uri, base64 } = await editPicture(picked.photos[0]!.uri, edit);
  if (!base64) throw new Error(t.photoCompressFailed);
  return { uri, base64 };
}
