export { MonthReportScreen as default } from '@/insights/month/month-report-screen';
