import { SITE_URL } from '@/constants/site';

/** Cards are designed this wide; a narrower one scales what it draws. */
export const CARD_DESIGN_WIDTH = 375;

export const POSTER_WIDTH = 340;

/** Where a card leads that is about no book in particular. */
export const SHARE_URL = SITE_URL;
