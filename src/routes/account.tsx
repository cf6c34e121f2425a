export { AccountScreen as default } from '@/settings/account/account-screen';
