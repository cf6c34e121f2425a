export { WordScreen as default } from '@/log/words/word-screen';
