import { listShelfAbilityScores } from '@/store/analytics-logs';
import { listShelfBooks } from '@/store/shelf-books';
import { untilChange } from '@/store/until-change';

/** The books at home are the same for every child: they are read once for all. */
export const homeShelf = untilChange(listShelfBooks);
export const homeShelfScores = untilChange(listShelfAbilityScores);
