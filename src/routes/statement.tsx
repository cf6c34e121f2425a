export { StatementScreen as default } from '@/insights/statement/statement-screen';
