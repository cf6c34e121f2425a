export { BookSearchScreen as default } from '@/shelf/search/book-search-screen';
