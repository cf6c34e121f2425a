export { ShelfBatchScreen as default } from '@/shelf/batches/shelf-batch-screen';
