export { ExportScreen as default } from '@/settings/export/export-screen';
