export { AnalyticsScreen as default } from '@/insights/analytics/analytics-screen';
