export { ChildReadyScreen as default } from '@/family/kid/child-ready-screen';
