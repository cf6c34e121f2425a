import { type EarnedBadge, type NextTarget } from '../badge';
import { type OnceMilestone } from '../special-badges';

/** What was tapped on a child's wall. */
export type MilestonePick =
  | { kind: 'earned'; badge: EarnedBadge }
  | { kind: 'next'; next: NextTarget }
  | { kind: 'once'; once: OnceMilestone };
