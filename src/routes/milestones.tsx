export { MilestonesScreen as default } from '@/milestones/wall/milestones-screen';
