import { beginning } from '@/lib/beginning';
import { type FamilyNote } from '@/store/family-notes';

const GIST = 24;

/**
 * The notes to show; one about another child only if it is from this sitting. Notes from this
 * sitting come first, then those with `show_in_coread`, then the others.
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

/** The beginning of a note, for the notice that it was saved or deleted. */
export function noteGist(body: string): string {
  const text = body.replace(/\s+/g, ' ').trim();
  return text.length > GIST ? `${beginning(text, GIST)}…` : text;
}
