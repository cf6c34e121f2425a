/** A phone runs the app once; only a browser can open it in a second tab. */
export const holdTab = async (): Promise<void> => {};

export class OpenInAnotherTab extends Error {}

export const openHere = (): void => {};

export const languageElsewhere = (): string => 'zh';
