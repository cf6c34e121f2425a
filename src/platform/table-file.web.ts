import { chooseFiles } from './file-dialog.web';
import { TABLE_TYPES, type TableFile } from './table-file-types';

export type * from './table-file-types';

/**
 * The browser's file dialog greys out each file whose type or ending isn't listed. Browsers may
 * know a table by another type than those in `TABLE_TYPES`, so the endings are listed, too.
 */
const ENDINGS = ['.xls', '.xlsx', '.csv', '.txt'];

/** Null if the user doesn't choose a file. */
export async function pickTable(): Promise<TableFile | null> {
  const [file] = await chooseFiles({ accept: [...TABLE_TYPES, ...ENDINGS].join() });
  return file ? { uri: URL.createObjectURL(file), name: file.name, size: file.size } : null;
}

/** No other app hands a file to a browser's page. */
export const isHandedOver = (): boolean => false;
