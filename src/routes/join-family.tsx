export { JoinFamilyScreen as default } from '@/family/joined/join-family-screen';
