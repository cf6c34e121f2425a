/**
 * `unknown` until the platform has told; `askable`: the user has not decided; `blocked`: only the
 * settings can change it; `none`: there is no camera to be had.
 */
export type CameraAccess = 'unknown' | 'granted' | 'askable' | 'blocked' | 'none';

export interface CameraAsk {
  access: CameraAccess;
  ask: () => void;
  /** Where the app's settings can be opened. */
  openSettings: (() => void) | null;
}
