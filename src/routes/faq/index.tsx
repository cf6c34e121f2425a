export { FaqScreen as default } from '@/settings/help/faq-screen';
