export { ContributionsScreen as default } from '@/milestones/contributions/contributions-screen';
