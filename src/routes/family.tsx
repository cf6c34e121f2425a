export { FamilyScreen as default } from '@/family/sheet/family-screen';
