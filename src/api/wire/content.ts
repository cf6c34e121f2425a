export interface FaqItem {
  id: string;
  q: string;
  a: string;
  /** The category's name, which is its identity too. */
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
  /** The same piece elsewhere. */
  mp_url?: string | null;
}
