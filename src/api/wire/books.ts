import { type CatalogueBook } from '@/store/catalogue';

export type { CatalogueBook };

/** Where the evaluation of a book stands. */
export type BookStatus = 'ready' | 'analyzing' | 'identifying' | 'unknown' | (string & {});

export interface BookPreview {
  book: CatalogueBook;
  status: BookStatus;
}

/** A book that a barcode or a picture may mean. */
export interface BookCandidate extends CatalogueBook {
  on_shelf?: boolean;
  /** The family's own cover, such as a photo. */
  home_cover?: string | null;
  /** How many other families have found the barcode in question on this book. */
  families?: number;
}

/** A book in a set: one of its volumes or, as a `member`, a book that is also sold by itself. */
export interface SetVolume extends CatalogueBook {
  member?: boolean;
  set_no?: number | null;
}

export interface SetOfBook {
  id: string;
  title: string;
  cover_url: string | null;
  total: number;
  /** Volumes on the family's shelf. */
  held: number;
  home: boolean;
}

export interface BookEdition {
  id: string;
  title: string;
  author: string | null;
  publisher: string | null;
  isbn: string | null;
  cover_url: string | null;
  on_shelf: boolean;
  text_form: string | null;
  language_of_text: string | null;
  variants: { field: string; value: string }[];
}

export interface SeriesBook {
  id: string;
  title: string;
  author: string | null;
  cover_url: string | null;
  pos: number | null;
  on_shelf: boolean;
  read: boolean;
}

export interface ReadingLevel {
  origin?: string;
  [field: string]: unknown;
}

/** If the book belongs to no series, only `levels` is set. */
export interface BookSeries {
  series?: string;
  books?: SeriesBook[];
  total?: number;
  position?: number | null;
  missing?: { pos: number; title: string }[];
  count?: number;
  shelf_count?: number;
  read_count?: number;
  truncated?: boolean;
  levels?: ReadingLevel[];
}

/** What a search tells of a book besides the catalogue's own data. */
interface Weighed {
  douban?: number | string | null;
  set_title?: string | null;
  listen_age?: { min: number; max: number } | null;
}

export interface SearchAnswer {
  /** From the shared catalogue. */
  db?: KnownBook[];
  /** From outside the catalogue. */
  external?: FoundBook[];
}

export interface AiSearchAnswer {
  candidates: FoundBook[];
  /** The AI hasn't answered, so these are only books that the service knows already. */
  partial: boolean;
}

/** A book of the shared catalogue that a search found. */
export interface KnownBook extends BookCandidate, Weighed {
  title: string;
}

/** A book that a search found outside the catalogue; `adoptBook` takes it in. */
export interface FoundBook extends Partial<BookCandidate>, Weighed {
  title: string;
  /** The catalogue has it after all, under its `id`. */
  known?: boolean;
  cover_sig?: string | null;
  dd_pid?: string | null;
}

export interface ReactionCounts {
  loved: number;
  neutral: number;
  not_interested: number;
}

export interface ReaderAges {
  /** How many children there are of each age, in years from 0 on. */
  age_histogram: number[];
  median_age_months: number;
  age_samples: number;
}

/** How other families like a book. If too few have read it, only the counts of children are set. */
export interface CommunityStats extends Partial<ReaderAges> {
  enough: boolean;
  families?: number;
  avg_reads?: number;
  avg_minutes?: number;
  children: number;
  min_children: number;
  reaction_split?: ReactionCounts;
  /** By year of age, from "0" to "10". */
  reaction_by_year?: Record<string, ReactionCounts>;
  gender_split?: { girl: number; boy: number; unknown: number };
  by_gender?: { girl: ReaderAges; boy: ReaderAges };
}

/** Somebody who helped the catalogue, named as far as they agreed to it. */
export interface Contributor {
  who: 'me' | 'family' | 'other';
  name?: string;
  anon?: string | null;
  avatar?: string | null;
  child_id?: string | null;
  user_id?: string | null;
  no_face?: boolean;
}

export interface BookContributors {
  first_analysis: (Contributor & { at: string; reach?: number; reportable?: boolean }) | null;
  helpers: number;
  helper_faces: string[];
  copied: boolean;
  mine: (Contributor & { kind: string })[];
  people_reportable: boolean;
}

/** The signed part of a book's link. */
export interface ShareSignature {
  isbn: string;
  v: number | null;
  s: string;
}
