/** Does nothing: `public/index.html` shows a splash from the start. */
export const keepSplash = (): void => {};

export const hideSplash = (): void => document.getElementById('splash')?.remove();

export const SPLASH_LINGERS_MS = 0;
