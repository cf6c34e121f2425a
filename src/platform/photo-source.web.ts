import { useEffect, useState } from 'react';

import { backOnline } from './network';
import { type PhotoSource } from './photo-source';

export type { PhotoSource } from './photo-source';

interface Fetched {
  address: Promise<string>;
  users: number;
}

/**
 * Private pictures need a header that says who is signed in, and an image element can't send one.
 * So they are fetched here, once for all views that show them.
 */
const fetched = new Map<string, Fetched>();

async function fetchPhoto({ uri, headers }: PhotoSource): Promise<string> {
  // If the service redirects to another address, the user's token must not go there.
  const answer = await fetch(uri, { headers, redirect: 'error' });
  if (!answer.ok) throw new Error(`photo: ${answer.status}`);
  return URL.createObjectURL(await answer.blob());
}

function hold(key: string, source: PhotoSource): [Promise<string>, () => void] {
  const photo = fetched.get(key) ?? { address: fetchPhoto(source), users: 0 };
  fetched.set(key, photo);
  photo.users += 1;
  const release = () => {
    photo.users -= 1;
    if (photo.users > 0) return;
    fetched.delete(key);
    photo.address.then(URL.revokeObjectURL, () => undefined);
  };
  return [photo.address, release];
}

export function usePhoto(source: PhotoSource | null): PhotoSource | null | undefined {
  // A photo that didn't come is fetched anew once there is a network again.
  const [tries, setTries] = useState(0);
  const key = source?.headers ? JSON.stringify([source, tries]) : null;
  const [photo, setPhoto] = useState<{ key: string; address: string | null } | null>(null);
  useEffect(() => {
    if (!key) return;
    const [address, release] = hold(key, JSON.parse(key)[0]);
    let wanted = true;
    const show = (of: string | null) => wanted && setPhoto({ key, address: of });
    address.then(show, () => {
      show(null);
      void backOnline().then(() => wanted && setTries((count) => count + 1));
    });
    return () => {
      wanted = false;
      release();
    };
  }, [key]);
  if (!key) return source;
  if (photo?.key !== key) return undefined;
  return photo.address ? { uri: photo.address } : null;
}
