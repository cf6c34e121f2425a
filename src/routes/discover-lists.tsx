export { DiscoverListsScreen as default } from '@/plan/lists/discover/discover-lists-screen';
