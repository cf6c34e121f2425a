import { type FamilyMember } from '@/api/wire/family';

type Named = Pick<FamilyMember, 'relation' | 'display_name' | 'email' | 'phone'>;

export const memberName = ({ display_name, email, phone }: Omit<Named, 'relation'>): string =>
  display_name || email || phone || '—';

/** The letter in a member's circle, if possible from what the family calls them. */
export const memberInitial = ({ relation, display_name, email, phone }: Named): string =>
  [...(relation || display_name || email || phone || '?')][0]!.toUpperCase();
