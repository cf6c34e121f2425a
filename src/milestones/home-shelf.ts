import { listShelfAbilityScores } from '@/store/analytics-logs';
import { listShelfBooks } from '@/store/shelf-books';
import { untilChange } from '@/store/until-change';

/** The books at home are the same for every child, so they are loaded once for all children. */
export const homeShelf = untilChange(listShelfBooks);
export const homeShelfScores = untilChange(listShelfAbilityScores);
