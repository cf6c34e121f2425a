export { LanguageScreen as default } from '@/settings/preferences/language-screen';
