export { ReportsScreen as default } from '@/settings/reports/reports-screen';
