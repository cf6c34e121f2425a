export { UnbuiltScreen as default } from '@/ui/unbuilt-screen';
