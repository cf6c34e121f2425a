import { Paths } from 'expo-file-system';

/**
 * The name of the folder that holds all the app's own data. It is the app's package name on
 * Android, and a random one on iPhones.
 */
export const appFolder: string = Paths.document.parentDirectory.name;
