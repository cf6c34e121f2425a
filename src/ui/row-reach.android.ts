import { Space } from '@/constants/metrics';

/**
 * On Android, rows end with their column. Beside it a finger couldn't scroll them: a view gets no
 * touches where it reaches out of the views around it.
 */
export const useRowReach = (): number => Space.page;
