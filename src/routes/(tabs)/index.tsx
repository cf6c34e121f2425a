export { ShelfScreen as default } from '@/home/tab/shelf-screen';
