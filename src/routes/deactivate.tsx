export { DeactivateScreen as default } from '@/settings/account/deactivate-screen';
