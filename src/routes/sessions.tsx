export { SessionsScreen as default } from '@/settings/account/sessions-screen';
