export { BookScreen as default } from '@/book/page/book-screen';
