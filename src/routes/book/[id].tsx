export { BookScreen as default } from '@/book/screen/book-screen';
