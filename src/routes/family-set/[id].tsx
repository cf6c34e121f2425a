export { FamilySetScreen as default } from '@/sets/family-set-screen';
