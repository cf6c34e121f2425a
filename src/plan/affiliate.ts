import { type BuyLinks } from '@/store/books';

/** Tells the bookstore that this app has sent the customer. */
export const DANGDANG_UNION_ID = process.env.EXPO_PUBLIC_BOOKSTORE_UNION_ID ?? '';
const PRODUCT_PAGES = process.env.EXPO_PUBLIC_BOOKSTORE_URL ?? 'https://bookstore.example';

export const dangdangBuyUrl = (productId: string): string =>
  `${PRODUCT_PAGES}/${productId}.html?unionid=${DANGDANG_UNION_ID}`;

/** Where the book can be bought; null where no product of the bookstore is known. */
export function primaryBuyUrl(links: BuyLinks | null | undefined): string | null {
  const product = links?.dd;
  return typeof product === 'string' && product ? dangdangBuyUrl(product) : null;
}

/** Whether the product is another edition of the same work. */
export const buysOtherEdition = (links: BuyLinks | null | undefined): boolean => !!links?.via;
