export { ImportRecordScreen as default } from '@/settings/import/record/import-record-screen';
