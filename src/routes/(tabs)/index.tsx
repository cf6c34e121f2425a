export { ShelfScreen as default } from '@/shelf/tab/shelf-screen';
