import { reloadAppAsync } from 'expo';

/** A phone runs the app once; only a browser can open it in a second tab. */
export const holdTab = async (): Promise<void> => {};

/** Starts the app again. In a browser, this tab then takes the library from the tab that has it. */
export const openHere = (): void => void reloadAppAsync();
