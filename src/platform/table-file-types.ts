/** A spreadsheet that the user has chosen. */
export interface TableFile {
  uri: string;
  name: string | null;
  size: number | null;
}

export const TABLE_TYPES = [
  'application/vnd.ms-excel',
  'text/csv',
  'text/comma-separated-values',
  'application/octet-stream',
];
