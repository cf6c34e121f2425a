export { ListTidyScreen as default } from '@/plan/lists/tidy/list-tidy-screen';
