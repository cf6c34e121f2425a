export { AboutQuarloScreen as default } from '@/settings/article/article-screen';
