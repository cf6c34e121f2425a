import { type CatalogueBook } from './books';
import {
  type ChildDevicePerms,
  type FamilyInvite,
  type FamilySnapshot,
  type MemberPerms,
} from './family';

/** A changed row: every column but `dirty` and `rev`, with JSON columns decoded. */
type PushedRow = Record<string, unknown> & {
  id: string;
  /** The revision that the phone has seen. */
  client_rev: number;
  /** The row hasn't changed since, and is only sent because the service has lost that revision. */
  again?: true;
};

/** A book that was made on the phone, or that the service may have lost. */
export interface PendingBook {
  id: string;
  isbn: string | null;
  title: string;
  author: string | null;
  publisher: string | null;
  cover_url: string | null;
  meta_source: string | null;
  /** The revision that the phone has seen; 0 for a book that was made on the phone. */
  rev?: number;
}

/** Books that a child put on the shelf together. */
export interface ShelfBatch {
  id: string;
  book_ids: string[];
}

export interface ChildShelfBatch extends ShelfBatch {
  child_id: string;
  created_at: string;
  /** The child has taken these books off the shelf. */
  left?: boolean;
}

/** A cursor beyond all changes: a phone that only wants to send something gets nothing new. */
export const NOTHING_NEW = Number.MAX_SAFE_INTEGER;

/** `POST /sync` */
export interface SyncRequest {
  since: number;
  /** The phone's real cursor, if `since` is `NOTHING_NEW`. */
  heard?: number;
  tomb_since: number;
  decor_ver?: string;
  /** By table. */
  changes: Record<string, PushedRow[]>;
  pending_books: PendingBook[];
  shelf_batches?: ShelfBatch[];
  /** Names a push, so that one that arrives twice counts once. */
  push_id?: string;
  /** Earlier pushes whose answers may never have arrived. Only the last ones are named. */
  unacked?: string[];
  /**
   * The first push since the last answer. All later ones name it as well, so the service recognizes
   * those that `unacked` has no room for.
   */
  first_unacked?: string;
}

/** A row as the service holds it. Columns that it leaves out keep what the phone has. */
export type PulledRow = Record<string, unknown> & {
  id: string;
  rev?: number;
  deleted?: boolean | number | null;
};

export interface SyncChanges {
  books?: CatalogueBook[];
  /**
   * Books that have left the catalogue. If one was merged into another book, `into` is that book.
   */
  book_tombstones?: { id: string; into?: string }[];
  [table: string]: { id: string }[] | undefined;
}

export interface AmbiguousBook {
  client_id: string;
  /**
   * The first of the books with this barcode. It takes the place of the phone's book until the user
   * says which book it is.
   */
  book_id: string;
  isbn: string | null;
  /** Whether that book was on the shelf before the scan. An older service doesn't say. */
  at_home?: boolean;
}

export interface SyncResponse {
  cursor: number;
  more?: boolean;
  tomb_cursor?: number;
  family_id?: string;
  family?: FamilySnapshot;
  /** Absent: as before. Null: no child's device. */
  child_id?: string | null;
  child_perms?: ChildDevicePerms;
  perms?: Partial<MemberPerms>;
  /** Absent: as before. Null: covers come from the service itself. */
  cover_cdn?: CoverCdn | null;
  changes?: SyncChanges;
  /**
   * From ids that the phone has sent to the ones that it must use from now on; also for rows of
   * earlier pushes whose answers it may have missed.
   */
  id_map: {
    books?: Record<string, string>;
    /** The same for shelf rows, if the family already had a row for the book. */
    rows?: Record<string, string>;
    goals?: Record<string, string>;
  };
  /** By `table:id`: the revision that the phone notes for each sent row that was accepted. */
  push_revs?: Record<string, number>;
  /**
   * The same for earlier pushes whose answers the phone may have missed. Absent: an older service,
   * which doesn't say.
   */
  earlier_revs?: Record<string, number>;
  /** Books whose barcode stands for several. */
  ambiguous_books?: AmbiguousBook[];
  invites?: FamilyInvite[];
  name_resets?: NameReset[];
  complaint_updates?: ComplaintUpdate[];
  cover_updates?: CoverUpdate[];
  credential_changes?: CredentialChange[];
  broadcasts?: Broadcast[];
  broadcasts_withdrawn?: string[];
  bulletins?: Bulletin[];
  builtin_copy?: BuiltinCopy;
  /** Absent: as before. Null: none. */
  home_decor?: HomeDecor | null;
  child_shelf_batches?: ChildShelfBatch[];
  child_notices?: ChildNotice[];
}

/** Another server for cover images. */
export interface CoverCdn {
  /** Begins with `https://`. */
  base: string;
  /** Comes after the name of a small image. */
  thumb: string;
}

export interface NameReset {
  id: string;
  kind: 'name_rejected' | 'avatar_removed' | (string & {});
  old?: string | null;
}

export interface ComplaintUpdate {
  id: string;
  /** What was complained about. */
  kind: 'user' | 'book' | (string & {});
  action?: string | null;
  outcome?: string | null;
}

export interface CoverUpdate {
  id: string;
  outcome: 'adopted_mine' | 'adopted' | 'kept' | (string & {});
  /** The user had sent a photo. */
  photo?: boolean;
  title: string;
  book_id: string;
}

export interface CredentialChange {
  id: string;
  kind: 'email' | 'phone' | (string & {});
  masked: string;
  device?: string | null;
}

/** A text in both languages; either may be missing. */
interface Bilingual {
  zh?: string;
  en?: string;
}

interface Message {
  id: string;
  title?: Bilingual;
  body?: Bilingual;
  /** `https://…` or `app:` and a place in the app. */
  link?: string;
  button?: Bilingual;
}

/** Comes into the inbox once. */
export interface Broadcast extends Message {
  at?: string;
}

/** Stays on top of the inbox for as long as the service sends it. */
export interface Bulletin extends Message {
  /** Seconds since 1970. */
  ends_ts?: number;
}

/**
 * Texts of the app that the service replaces or switches off, by block and field. A block without
 * texts, such as `photo_reading`, is switched off to say that the service can't do this.
 */
export type BuiltinCopy = Record<
  string,
  { enabled?: boolean; zh?: Record<string, string>; en?: Record<string, string> }
>;

export interface HomeDecor {
  ver: string;
  themes?: unknown[];
}

/** Something that a child changed on its own device. */
export interface ChildNotice {
  id: string;
  kind: 'manual_log' | 'plan' | (string & {});
  child_id: string;
  /** How many readings were written down by hand. */
  n?: number;
  detail?: {
    minutes?: number;
    focuses?: string[];
    en_share?: number | null;
    lists?: boolean;
  } | null;
}
