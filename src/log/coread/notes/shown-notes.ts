import { beginning } from '@/lib/beginning';
import { type FamilyNote } from '@/store/family-notes';

const GIST = 24;

/**
 * What the reader sees: notes for everybody and for this child, those of this sitting first, then
 * those that somebody wants to be read first.
 */
export function shownNotes(
  notes: FamilyNote[],
  childId: string | null,
  added: string[],
): FamilyNote[] {
  const rank = ({ id, show_in_coread: first }: FamilyNote) =>
    added.includes(id) ? 0 : first === 1 ? 1 : 2;
  return notes
    .filter(
      ({ id, child_id: about }) => !childId || !about || about === childId || added.includes(id),
    )
    .sort((a, b) => rank(a) - rank(b));
}

/** The beginning of a note, for the line that tells what became of it. */
export function noteGist(body: string): string {
  const text = body.replace(/\s+/g, ' ').trim();
  return text.length > GIST ? `${beginning(text, GIST)}…` : text;
}
