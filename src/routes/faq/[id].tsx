export { FaqAnswerScreen as default } from '@/settings/help/faq-answer-screen';
