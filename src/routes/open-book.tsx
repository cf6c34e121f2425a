export { OpenBookScreen as default } from '@/book/share/open-book-screen';
