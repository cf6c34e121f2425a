export { AboutQuarloScreen as default } from '@/settings/article/about-quarlo-screen';
