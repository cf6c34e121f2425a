interface StatementOptions {
  minutes: boolean;
  signer: boolean;
  signature: boolean;
}

export interface StatementRequest {
  child_id: string;
  date_from: string;
  date_to: string;
  layout: 'a4' | 'phone';
  class_name: string | null;
  options: StatementOptions;
  /** How many minutes the phone is ahead of UTC. Older versions of the app don't tell. */
  zone?: number;
}

/** A reading statement as the service has signed it. */
export interface StatementSnapshot {
  token: string;
  serial: string;
  created_at: string;
  child_name: string;
  age_months: number | null;
  date_from: string;
  date_to: string;
  class_name: string | null;
  layout: string;
  options: StatementOptions;
  totals: { books: number; times: number; minutes: number; days: number };
  rows: {
    date: string;
    title: string;
    mode: string | null;
    minutes: number | null;
    signer: string | null;
  }[];
  books: { title: string; last: string; times: number }[];
  /** How many books the list leaves out. */
  books_more: number;
}
