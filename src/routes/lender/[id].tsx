export { LenderScreen as default } from '@/places/lender/lender-screen';
