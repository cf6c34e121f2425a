import { type MemberPerm } from '@/api/wire/family';
import { type SyncedTable } from '@/store/schema';

import { type Member, may } from '../core/callers';

/** A shared family table: which columns the app may write, and who may write them. */
export type Table = {
  columns: string[];
  /** Columns that only the service writes. */
  own?: string[];
  /** Columns that a phone fills when it makes the row; afterwards only the service changes them. */
  fixed?: string[];
  /** Columns that only make sense together: a change of one counts as a change of all. */
  together?: string[][];
  grownUp: (who: Member) => boolean;
  /** Whether a child's device may write here, or which right it needs for that. */
  child: 'never' | 'inventory' | 'plan' | 'always';
  /** Rows of one child: another child's device neither sees nor changes them. */
  perChild?: true;
};

const anyone = () => true;
const withPerm =
  (perm: MemberPerm): Table['grownUp'] =>
  (who) =>
    may(who, perm);

/** In the order in which phones get them: rows that others refer to mostly come first. */
export const TABLES: Record<string, Table> = {
  children: {
    columns: ['name', 'birthday', 'gender', 'sort_order'],
    own: ['avatar_url'],
    grownUp: anyone,
    child: 'never',
    perChild: true,
  },
  family_sets: {
    columns: ['title', 'created_by', 'cover_book_id'],
    own: ['cover_url', 'merged_into'],
    grownUp: withPerm('inventory'),
    child: 'inventory',
  },
  book_locations: {
    columns: ['name', 'kind', 'parent_id', 'role', 'region', 'sort_order'],
    own: ['photo_url'],
    together: [['role', 'parent_id']],
    grownUp: withPerm('inventory'),
    child: 'inventory',
  },
  family_books: {
    columns: ['book_id', 'note', 'location_id', 'set_id', 'away_reason', 'away_at'],
    own: ['cover_url'],
    together: [['away_reason', 'away_at']],
    grownUp: withPerm('inventory'),
    child: 'inventory',
  },
  reading_logs: {
    columns: [
      'book_id',
      'child_id',
      'user_id',
      'user_name',
      'read_at',
      'logged_at',
      'duration_min',
      'page_no',
      'mode',
      'finished',
      'untimed',
      'note',
      'reaction',
      'rating',
      'reason_tags',
      'reason_text',
      'age_months',
    ],
    together: [
      ['read_at', 'logged_at'],
      ['duration_min', 'untimed'],
      ['page_no', 'finished'],
      ['child_id', 'age_months'],
      ['user_id', 'user_name'],
      ['reaction', 'rating', 'reason_tags', 'reason_text'],
    ],
    grownUp: withPerm('log'),
    child: 'always',
    perChild: true,
  },
  goals: {
    columns: [
      'child_id',
      'focuses',
      'times_per_week',
      'minutes_per_session',
      'en_share',
      'lang_mix',
      'plan_style',
      'list_id',
      'list_per_week',
    ],
    together: [
      ['en_share', 'lang_mix'],
      ['plan_style', 'list_id', 'list_per_week'],
    ],
    grownUp: withPerm('plan'),
    child: 'plan',
    perChild: true,
  },
  plans: {
    columns: ['child_id', 'content'],
    fixed: ['content'],
    grownUp: withPerm('plan'),
    child: 'never',
    perChild: true,
  },
  plan_picks: {
    columns: ['child_id', 'book_id'],
    grownUp: withPerm('plan'),
    child: 'never',
    perChild: true,
  },
  wishlist: {
    columns: [
      'book_id',
      'child_id',
      'source',
      'note',
      'review_status',
      'review_reason',
      'review_note',
      'nudged_at',
    ],
    own: ['reviewed_by'],
    together: [['review_status', 'review_reason', 'review_note']],
    grownUp: anyone,
    child: 'always',
    perChild: true,
  },
  family_notes: {
    columns: ['book_id', 'child_id', 'user_id', 'user_name', 'body', 'show_in_coread', 'private'],
    grownUp: withPerm('log'),
    child: 'always',
    perChild: true,
  },
  family_vocab: {
    columns: [
      'book_id',
      'word',
      'ipa',
      'meaning_zh',
      'sentence',
      'meaning_source',
      'lang',
      'senses',
      'page_no',
      'photo_url',
      'sentence_trans',
      'user_id',
      'user_name',
    ],
    together: [['word', 'lang', 'ipa', 'meaning_zh', 'senses', 'meaning_source']],
    grownUp: withPerm('log'),
    child: 'always',
  },
  family_book_facts: {
    columns: ['book_id', 'field', 'value'],
    grownUp: anyone,
    child: 'always',
  },
  content_prefs: {
    columns: ['child_id', 'tag', 'level'],
    grownUp: withPerm('plan'),
    child: 'never',
    perChild: true,
  },
  book_lists: {
    columns: [
      'title',
      'description',
      'age_min_months',
      'age_max_months',
      'source_list_id',
      'created_by',
    ],
    own: ['kind', 'sort_key', 'origin', 'tags'],
    grownUp: anyone,
    child: 'never',
  },
  book_list_items: {
    columns: ['list_id', 'book_id', 'position', 'note'],
    grownUp: anyone,
    child: 'never',
  },
  list_stars: { columns: ['list_id', 'created_by'], grownUp: anyone, child: 'never' },
  list_follows: {
    columns: ['child_id', 'list_id', 'position', 'created_by'],
    grownUp: withPerm('plan'),
    child: 'plan',
    perChild: true,
  },
} satisfies Record<SyncedTable, Table>;
