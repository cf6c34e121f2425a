/** Phones need none of it. */
export function mendBrowserInput(): void {}
