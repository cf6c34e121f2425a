export { ReadingScreen as default } from '@/log/coread/coread-screen';
