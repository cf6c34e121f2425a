export { WelcomeScreen as default } from '@/family/welcome/welcome-screen';
