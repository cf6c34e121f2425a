export { ChildSetupScreen as default } from '@/family/kid/child-setup-screen';
