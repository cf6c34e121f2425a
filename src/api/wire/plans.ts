/** A book that a child who reads alone might take next. */
export interface SchoolCandidate {
  book_id: string;
  why: { code: string; goal?: string | null; genre?: string | null; prev?: string | null };
  notes: unknown[];
}
