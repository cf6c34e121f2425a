export { WishlistScreen as default } from '@/plan/wishlist/wishlist-screen';
