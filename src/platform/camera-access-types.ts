/**
 * `unknown`: the phone or browser hasn't answered yet; `askable`: the user can still be asked;
 * `blocked`: only the settings can change it; `none`: there is no camera that the app could use;
 * `broken`: there is one, but it can't be opened.
 */
export type CameraAccess = 'unknown' | 'granted' | 'askable' | 'blocked' | 'none' | 'broken';

export interface CameraAsk {
  access: CameraAccess;
  ask: () => void;
  /** Opens the phone's settings for this app. Null in browsers, where a page can't do so. */
  openSettings: (() => void) | null;
}
