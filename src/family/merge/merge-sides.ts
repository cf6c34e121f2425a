import { type FamilyMerge } from '@/api/wire/family';

const keepsMine = ({ primary_family_id, mine }: FamilyMerge) =>
  primary_family_id === mine.family_id;

export const keptName = (merge: FamilyMerge): string =>
  keepsMine(merge) ? merge.mine.name : merge.theirs.name;

/** Whose members have to sign in again. */
export const absorbedSide = (merge: FamilyMerge) => (keepsMine(merge) ? merge.theirs : merge.mine);
