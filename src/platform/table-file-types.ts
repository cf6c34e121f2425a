/** A spreadsheet that the user has chosen. */
export interface TableFile {
  uri: string;
  name: string | null;
  size: number | null;
}

export const TABLE_TYPES = [
  'application/vnd.ms-excel',
  'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  'text/csv',
  'text/comma-separated-values',
  'text/plain',
  'application/octet-stream',
];
