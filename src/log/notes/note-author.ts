import { isChildAccount } from '@/api/family-members';
import { type Child } from '@/store/children';
import { type FamilyNote } from '@/store/family-notes';

/** The author of a note. A child's own device signs no name, so the child's name stands in. */
export function noteAuthor(
  { user_name: name, user_id: userId, child_id: childId }: FamilyNote,
  kids: readonly Child[],
  onChildDevice: boolean,
): string | null {
  if (name || !(onChildDevice || isChildAccount(userId))) return name;
  return kids.find(({ id }) => id === childId)?.name ?? null;
}
