import { type ContribBadge } from '@/api/wire/contributions';

import { type ContribOnceKey, type ContribSeries, type TitleKey } from './rules';

/** What was tapped on the family's wall. */
export type ContribBadgePick =
  | { kind: 'badge'; badge: ContribBadge }
  | { kind: 'series'; key: ContribSeries }
  | { kind: 'allround' }
  | { kind: 'locked'; key: Exclude<ContribOnceKey, 'c_allround'> }
  | { kind: 'title'; key: TitleKey }
  /** The book that earns the next `c_guide` once enough other families have used it. */
  | { kind: 'guideNear' };
