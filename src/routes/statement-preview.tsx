export { StatementPreviewScreen as default } from '@/insights/statement/preview-screen';
