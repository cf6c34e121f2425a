export { ReportsScreen as default } from '@/milestones/reports/reports-screen';
