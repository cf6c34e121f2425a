export { KidEntryScreen as default } from '@/family/kid/kid-entry-screen';
