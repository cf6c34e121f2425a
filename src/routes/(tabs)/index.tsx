export { ShelfScreen as default } from '@/home/shelf-screen';
