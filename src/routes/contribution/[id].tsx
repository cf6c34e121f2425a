export { ContributionDetailScreen as default } from '@/milestones/contributions/contribution-detail-screen';
