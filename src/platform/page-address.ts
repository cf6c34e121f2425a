/** Only a browser names its page by an address. */
export const pageAddress = (): string => '/';
export const isLoadedAnew = (): boolean => false;
