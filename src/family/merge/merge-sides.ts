import { type FamilyMerge } from '@/api/wire/family';

const keepsMine = ({ primary_family_id, mine }: FamilyMerge) =>
  primary_family_id === mine.family_id;

export const keptName = (merge: FamilyMerge): string =>
  keepsMine(merge) ? merge.mine.name : merge.theirs.name;

/** The family that ends with the merge, and becomes part of the other one. */
export const absorbedSide = (merge: FamilyMerge) => (keepsMine(merge) ? merge.theirs : merge.mine);
