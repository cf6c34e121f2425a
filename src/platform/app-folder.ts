import { Paths } from 'expo-file-system';

/** The name of the folder that holds all the app's own data: its package, or a random one. */
export const appFolder: string = Paths.document.parentDirectory.name;
