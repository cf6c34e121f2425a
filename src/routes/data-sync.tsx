export { DataSyncScreen as default } from '@/settings/sync/data-sync-screen';
