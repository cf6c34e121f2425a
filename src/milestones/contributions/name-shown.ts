import { type ContributionsPage } from '@/api/wire/contributions';
import { answered } from '@/lib/answered';

/** Whether other families see who has helped with a book. */
export const nameShown = answered<Pick<ContributionsPage, 'name_public'>>();
