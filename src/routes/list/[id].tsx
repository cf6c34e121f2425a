export { BookListScreen as default } from '@/plan/lists/page/book-list-screen';
