export { FamilySetScreen as default } from '@/editing/set/family-set-screen';
