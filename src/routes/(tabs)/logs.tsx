export { ReadScreen as default } from '@/log/tab/log-screen';
