/**
 * `rev` is the revision under which the service knows the row, and `dirty` is above 0 while the row
 * waits to be sent. A deleted row stays, with `deleted`, so that the other phones hear of it.
 */
const SYNC = {
  rev: 'INTEGER NOT NULL DEFAULT 0',
  dirty: 'INTEGER NOT NULL DEFAULT 0',
  deleted: 'INTEGER NOT NULL DEFAULT 0',
};

const ID = 'TEXT PRIMARY KEY';
const NOW = `TEXT NOT NULL DEFAULT (datetime('now','localtime'))`;

/**
 * Every table with its columns. A column that an older file lacks is added to it at the next
 * opening, so a new column needs a constant default or none.
 */
export const TABLES = {
  /** The shared catalogue as far as this family has met it; `pending` books are not in it yet. */
  books: {
    id: ID,
    isbn: 'TEXT',
    title: 'TEXT NOT NULL',
    author: 'TEXT',
    publisher: 'TEXT',
    cover_url: 'TEXT',
    meta_source: 'TEXT',
    insight: 'TEXT',
    ai_status: `TEXT NOT NULL DEFAULT 'none'`,
    ai_error: 'TEXT',
    kind: `TEXT NOT NULL DEFAULT 'single'`,
    parent_id: 'TEXT',
    volume_no: 'INTEGER',
    buy_links: 'TEXT',
    text_form: 'TEXT',
    audience: 'TEXT',
    series: 'TEXT',
    pages: 'INTEGER',
    price: 'TEXT',
    pubdate: 'TEXT',
    producer: 'TEXT',
    translator: 'TEXT',
    /** The number printed on this book, when the catalogue files that number under another book. */
    printed_isbn: 'TEXT',
    isbn_shared: 'INTEGER NOT NULL DEFAULT 0',
    rev: 'INTEGER NOT NULL DEFAULT 0',
    pending: 'INTEGER NOT NULL DEFAULT 0',
  },
  /** What is known of the family's own copy of a book, such as its language or printed ISBN. */
  family_book_facts: {
    id: ID,
    book_id: 'TEXT NOT NULL',
    field: 'TEXT NOT NULL',
    value: 'TEXT NOT NULL',
    ...SYNC,
  },
  content_prefs: {
    id: ID,
    child_id: 'TEXT',
    tag: 'TEXT NOT NULL',
    level: `TEXT NOT NULL DEFAULT 'notify'`,
    ...SYNC,
  },
  /**
   * The shelf. A deleted row with an `away_reason` is a book that was returned, given away or lost;
   * without one it was only taken off, as after a wrong scan.
   */
  family_books: {
    id: ID,
    book_id: 'TEXT NOT NULL',
    note: 'TEXT',
    cover_url: 'TEXT',
    location_id: 'TEXT',
    set_id: 'TEXT',
    away_reason: 'TEXT',
    away_at: 'TEXT',
    /** No default: SQLite can't add a column to an older file with the current time as default. */
    created_at: 'TEXT',
    ...SYNC,
  },
  family_sets: {
    id: ID,
    title: `TEXT NOT NULL DEFAULT ''`,
    created_by: 'TEXT',
    cover_book_id: 'TEXT',
    cover_url: 'TEXT',
    merged_into: 'TEXT',
    created_at: 'TEXT',
    ...SYNC,
  },
  reading_logs: {
    id: ID,
    book_id: 'TEXT NOT NULL',
    child_id: 'TEXT',
    user_id: 'TEXT',
    user_name: 'TEXT',
    read_at: 'TEXT NOT NULL',
    logged_at: 'TEXT',
    untimed: 'INTEGER',
    duration_min: 'INTEGER',
    page_no: 'INTEGER',
    mode: 'TEXT',
    finished: 'INTEGER',
    note: 'TEXT',
    reaction: 'TEXT',
    rating: 'INTEGER',
    reason_tags: 'TEXT',
    reason_text: 'TEXT',
    age_months: 'INTEGER',
    ...SYNC,
  },
  family_notes: {
    id: ID,
    book_id: 'TEXT NOT NULL',
    child_id: 'TEXT',
    user_id: 'TEXT',
    user_name: 'TEXT',
    body: 'TEXT NOT NULL',
    show_in_coread: 'INTEGER NOT NULL DEFAULT 0',
    private: 'INTEGER',
    created_at: NOW,
    ...SYNC,
  },
  family_vocab: {
    id: ID,
    book_id: 'TEXT NOT NULL',
    word: 'TEXT NOT NULL',
    ipa: 'TEXT',
    meaning_zh: 'TEXT',
    sentence: 'TEXT',
    meaning_source: 'TEXT',
    lang: 'TEXT',
    senses: 'TEXT',
    page_no: 'INTEGER',
    photo_url: 'TEXT',
    sentence_trans: 'TEXT',
    user_id: 'TEXT',
    user_name: 'TEXT',
    created_at: NOW,
    ...SYNC,
  },
  children: {
    id: ID,
    name: 'TEXT NOT NULL',
    birthday: 'TEXT',
    gender: 'TEXT',
    avatar_url: 'TEXT',
    sort_order: 'INTEGER',
    created_at: 'TEXT',
    ...SYNC,
  },
  goals: {
    id: ID,
    child_id: 'TEXT NOT NULL',
    focuses: 'TEXT',
    times_per_week: 'INTEGER NOT NULL DEFAULT 7',
    minutes_per_session: 'INTEGER NOT NULL DEFAULT 20',
    en_share: 'INTEGER',
    lang_mix: 'TEXT',
    plan_style: 'TEXT',
    list_id: 'TEXT',
    list_per_week: 'INTEGER',
    ...SYNC,
  },
  plans: { id: ID, child_id: 'TEXT', content: 'TEXT NOT NULL', created_at: NOW, ...SYNC },
  plan_picks: { id: ID, child_id: 'TEXT', book_id: 'TEXT NOT NULL', ...SYNC },
  wishlist: {
    id: ID,
    book_id: 'TEXT NOT NULL',
    child_id: 'TEXT',
    source: 'TEXT',
    note: 'TEXT',
    review_status: 'TEXT',
    review_reason: 'TEXT',
    review_note: 'TEXT',
    nudged_at: 'TEXT',
    reviewed_by: 'TEXT',
    created_at: NOW,
    ...SYNC,
  },
  book_lists: {
    id: ID,
    kind: `TEXT NOT NULL DEFAULT 'family'`,
    title: `TEXT NOT NULL DEFAULT ''`,
    description: 'TEXT',
    age_min_months: 'INTEGER',
    age_max_months: 'INTEGER',
    source_list_id: 'TEXT',
    created_by: 'TEXT',
    sort_key: 'INTEGER NOT NULL DEFAULT 0',
    origin: 'TEXT',
    tags: 'TEXT',
    created_at: NOW,
    ...SYNC,
  },
  book_list_items: {
    id: ID,
    list_id: 'TEXT NOT NULL',
    book_id: 'TEXT NOT NULL',
    position: 'INTEGER NOT NULL DEFAULT 0',
    note: 'TEXT',
    created_at: NOW,
    ...SYNC,
  },
  list_stars: { id: ID, list_id: 'TEXT NOT NULL', created_by: 'TEXT', created_at: NOW, ...SYNC },
  list_follows: {
    id: ID,
    child_id: 'TEXT NOT NULL',
    list_id: 'TEXT NOT NULL',
    position: 'INTEGER NOT NULL DEFAULT 0',
    created_by: 'TEXT',
    created_at: NOW,
    ...SYNC,
  },
  /** The picture of a scan, kept here because the system may clear the camera's own files. */
  scan_shots: { book_id: ID, image: 'TEXT NOT NULL', created_at: NOW },
  /** Books that the catalogue counts among a set although they aren't the set's own volumes. */
  set_members: {
    set_id: 'TEXT NOT NULL',
    book_id: 'TEXT NOT NULL',
    /** Has to stay the last column, because the table's primary key is declared behind it. */
    no: 'INTEGER, PRIMARY KEY (set_id, book_id)',
  },
  /** Photographed pages that the service has yet to accept, byte for byte as they are sent. */
  page_evidence_drafts: {
    book_id: ID,
    title: `TEXT NOT NULL DEFAULT ''`,
    images: 'TEXT NOT NULL',
    created_at: NOW,
  },
  /** Places at home with their pictures and spots, and lenders. */
  book_locations: {
    id: ID,
    name: `TEXT NOT NULL DEFAULT ''`,
    photo_url: 'TEXT',
    kind: `TEXT NOT NULL DEFAULT 'home'`,
    parent_id: 'TEXT',
    role: 'TEXT',
    region: 'TEXT',
    sort_order: 'INTEGER',
    created_at: NOW,
    ...SYNC,
  },
  location_photos: {
    location_id: ID,
    image: 'TEXT NOT NULL',
    uploaded: 'INTEGER NOT NULL DEFAULT 0',
  },
  kv: { key: ID, value: 'TEXT NOT NULL' },
} satisfies Record<string, Record<string, string>>;

export type TableName = keyof typeof TABLES;

export const TABLE_NAMES = Object.keys(TABLES) as TableName[];

/** What a family shares between its phones, in the order in which it is pushed. */
export const SYNCED_TABLES = [
  'children',
  'family_sets',
  'family_books',
  'reading_logs',
  'goals',
  'plans',
  'plan_picks',
  'wishlist',
  'book_locations',
  'family_notes',
  'family_vocab',
  'family_book_facts',
  'content_prefs',
  'book_lists',
  'book_list_items',
  'list_stars',
  'list_follows',
] as const satisfies TableName[];
export type SyncedTable = (typeof SYNCED_TABLES)[number];

/**
 * The columns of a table that hold a book's id. Their names end in `book_id`: by this, the phone and
 * the service find them when a book gets another id.
 */
export const bookColumns = (table: TableName): string[] =>
  Object.keys(TABLES[table]).filter((name) => name.endsWith('book_id'));

/**
 * Of the `SYNCED_TABLES`, only two have a unique index: the shelf has one row for each book, and
 * the goals have one for each child. In the others, two phones may write the same thing while they
 * are offline. A unique index would make the whole sync fail then, so duplicates are allowed, and
 * merged when they are read.
 */
const INDEXES = `
CREATE UNIQUE INDEX IF NOT EXISTS idx_books_isbn ON books (isbn) WHERE isbn IS NOT NULL;
CREATE INDEX IF NOT EXISTS idx_books_printed_isbn ON books (printed_isbn) WHERE printed_isbn IS NOT NULL;
CREATE INDEX IF NOT EXISTS idx_books_pending ON books (pending) WHERE pending = 1;
CREATE INDEX IF NOT EXISTS idx_books_sets ON books (id) WHERE kind = 'set';
CREATE INDEX IF NOT EXISTS idx_books_parent ON books (parent_id) WHERE parent_id IS NOT NULL;
CREATE INDEX IF NOT EXISTS idx_facts_book ON family_book_facts (book_id);
CREATE UNIQUE INDEX IF NOT EXISTS idx_fb_book ON family_books (book_id);
CREATE INDEX IF NOT EXISTS idx_fb_set ON family_books (set_id);
CREATE INDEX IF NOT EXISTS idx_fb_location ON family_books (location_id) WHERE location_id IS NOT NULL;
CREATE INDEX IF NOT EXISTS idx_logs_read ON reading_logs (read_at);
CREATE INDEX IF NOT EXISTS idx_logs_child_read ON reading_logs (child_id, read_at);
CREATE INDEX IF NOT EXISTS idx_logs_book ON reading_logs (book_id);
CREATE INDEX IF NOT EXISTS idx_notes_book ON family_notes (book_id);
CREATE INDEX IF NOT EXISTS idx_vocab_book ON family_vocab (book_id);
CREATE UNIQUE INDEX IF NOT EXISTS idx_goals_child ON goals (child_id);
CREATE INDEX IF NOT EXISTS idx_picks_book ON plan_picks (book_id);
CREATE INDEX IF NOT EXISTS idx_wishlist_book ON wishlist (book_id);
CREATE INDEX IF NOT EXISTS idx_bli_list ON book_list_items (list_id);
CREATE INDEX IF NOT EXISTS idx_bli_book ON book_list_items (book_id);
CREATE INDEX IF NOT EXISTS idx_list_stars_list ON list_stars (list_id);
CREATE INDEX IF NOT EXISTS idx_list_follows_child ON list_follows (child_id);
CREATE INDEX IF NOT EXISTS idx_set_members_book ON set_members (book_id);
`;

/** Indexes of the rows that wait to be sent: a sync finds them quickly even in a large library. */
const WAITING = Object.entries(TABLES)
  .filter(([, columns]) => 'dirty' in columns)
  .map(
    ([table]) =>
      `DROP INDEX IF EXISTS idx_${table}_dirty;
       CREATE INDEX IF NOT EXISTS idx_${table}_unsent ON ${table} (dirty) WHERE dirty > 0;`,
  )
  .join('\n');

const CREATE_TABLES = Object.entries(TABLES)
  .map(([table, columns]) => {
    const declared = Object.entries(columns).map(([name, type]) => `${name} ${type}`);
    return `CREATE TABLE IF NOT EXISTS ${table} (${declared.join(', ')});`;
  })
  .join('\n');

/** Brings the tables to the current layout; `found` names the columns of those that exist. */
export const schemaScript = (found = new Map<string, Set<string>>()): string => {
  const added = Object.entries(TABLES).flatMap(([table, columns]) => {
    const known = found.get(table);
    return Object.entries(columns)
      .filter(([name]) => known && !known.has(name))
      .map(([name, type]) => `ALTER TABLE ${table} ADD COLUMN ${name} ${type};`);
  });
  return [CREATE_TABLES, ...added, INDEXES, WAITING].join('\n');
};
