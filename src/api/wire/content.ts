export interface FaqItem {
  id: string;
  q: string;
  a: string;
  /** The category's name. It has no other id. */
  category: string;
  link?: { target: string; label?: string } | null;
}

export interface Article {
  hero?: string | null;
  title: string;
  kicker?: string | null;
  signature?: string | null;
  date?: string | null;
  body: string;
  /** The address of the same article on another site. */
  mp_url?: string | null;
}
