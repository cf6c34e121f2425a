export { OpenBookScreen as default } from '@/insights/share/open-book-screen';
