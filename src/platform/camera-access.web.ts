import { useEffect, useState } from 'react';

import { onAppActive } from './app-state';
import { type CameraAccess, type CameraAsk } from './camera-access-types';

export type * from './camera-access-types';

const ACCESS: Record<PermissionState, CameraAccess> = {
  granted: 'granted',
  prompt: 'askable',
  denied: 'blocked',
};

/**
 * The name under which the browser keeps that the user has allowed the camera. Safari itself
 * forgets it with the page, and Firefox when the camera goes off. The app would then ask first each
 * time, and the browser once more.
 */
const ALLOWED = 'camera-allowed';

/** The browser's setting for this page. Some browsers don't tell it; then the user is asked. */
const askSetting = async () =>
  navigator.permissions?.query({ name: 'camera' as PermissionName }).catch(() => null);

/**
 * Browsers give the camera only to pages over https or from this machine. On others, `mediaDevices`
 * is missing.
 */
async function look(): Promise<CameraAccess> {
  const devices = await navigator.mediaDevices?.enumerateDevices().catch(() => []);
  if (!devices?.some(({ kind }) => kind === 'videoinput')) return 'none';
  const state = (await askSetting())?.state ?? 'prompt';
  return state === 'prompt' && localStorage.getItem(ALLOWED) ? 'granted' : ACCESS[state];
}

async function request(): Promise<CameraAccess> {
  try {
    const stream = await navigator.mediaDevices.getUserMedia({ video: true });
    for (const track of stream.getTracks()) track.stop();
    localStorage.setItem(ALLOWED, 'true');
    return 'granted';
  } catch (error) {
    const access = await look();
    if (access !== 'askable') return access;
    // Any other error says that the camera was allowed, but another program uses it, for example.
    return (error as Error).name === 'NotAllowedError' ? 'blocked' : 'broken';
  }
}

/**
 * Call it when the camera can't be opened: the user may have refused it since. The next page with the
 * camera then asks again, and says so if it is turned off.
 */
export const forgetAllowed = (): void => localStorage.removeItem(ALLOWED);

export function useCameraAccess(): CameraAsk {
  const [access, setAccess] = useState<CameraAccess>('unknown');
  const isMissing = access !== 'granted';
  const update = () => void look().then(setAccess);
  // A user who blocks the camera while it runs would only see its last picture. So the page listens for
  // as long as it is open.
  useEffect(() => {
    const left = new AbortController();
    void askSetting().then((setting) => {
      setting?.addEventListener('change', update, { signal: left.signal });
      update();
    });
    return () => left.abort();
  }, []);
  useEffect(() => onAppActive((active) => active && isMissing && update()), [isMissing]);
  return { access, ask: () => void request().then(setAccess), openSettings: null };
}
