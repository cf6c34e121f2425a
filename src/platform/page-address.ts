/** Only in a browser do pages have an address, and can be reloaded. */
export const pageAddress = (): string => '/';
export const isLoadedAnew = (): boolean => false;
