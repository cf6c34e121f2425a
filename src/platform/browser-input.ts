/** Does nothing: only browsers have to be taught how an app takes touches and keys. */
export function mendBrowserInput(): void {}
