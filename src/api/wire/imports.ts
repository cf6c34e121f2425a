/** How many rows of a file are in each state. `lookup`: the service doesn't know the book yet. */
export interface ImportCounts {
  match: number;
  lookup: number;
  check: number;
  have: number;
  failed: number;
}

/** A file that the service has read, but not imported yet. */
export interface ImportPreview {
  id: string;
  filename: string | null;
  total: number;
  counts: ImportCounts;
  /** Rows that name a whole series, and the books that these stand for. */
  series_rows?: number;
  series_books?: number;
  rows: {
    id: string;
    state: string;
    reason: string | null;
    title: string | null;
    isbn: string | null;
  }[];
  read_before: number;
}

interface ImportBook {
  title: string;
  cover_url: string | null;
}

export interface ImportRow {
  id: string;
  row_no: number;
  /**
   * `check` waits for the user, `failed` was not imported. `expanded` named a set or a series, whose
   * new books have rows of their own.
   */
  state: string;
  reason: string | null;
  title: string | null;
  isbn: string | null;
  book: ImportBook | null;
  found: ImportBook | null;
  candidates?: (ImportBook & { id: string })[];
  series?: {
    series_id: string;
    title: string;
    members: (ImportBook & {
      pos: number | null;
      isbn: string | null;
      home: 'shelf' | 'away' | 'removed' | null;
      in_library: boolean;
    })[];
  }[];
  away_reason?: 'returned' | 'given' | 'lost' | null;
  lender?: string | null;
  children?: Partial<ImportCounts> & { shelved?: number };
  on_shelf_now?: boolean;
}

export interface ImportRecord {
  id: string;
  /** `running`, or done. */
  status: string;
  source?: string;
  created_at?: string;
  counts: ImportCounts & { shelved: number };
  rows: ImportRow[];
}

/** One of the family's imports, in a list of all. */
export interface ImportSummary {
  id: string;
  status: string;
  created_at?: string;
  /** Books that came onto the shelf. */
  shelved: number;
  /** Rows that wait for the user. */
  check: number;
}

export interface ExportQuota {
  remaining: number;
  window_days: number;
  next_at: string | null;
  email: string | null;
}

export interface ShelfExport extends ExportQuota {
  /** How many books were sent. */
  shelf: number;
  away: number;
  /** The address that the list was sent to. */
  email: string;
}
