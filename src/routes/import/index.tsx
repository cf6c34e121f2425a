export { ImportScreen as default } from '@/settings/import/import-screen';
