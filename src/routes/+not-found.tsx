export { UnknownPage as default } from '@/shell/unknown-page';
