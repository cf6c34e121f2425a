import { notify, type NoticeOptions } from '@/capsule';
import { splitNotice } from '@/lib/split-notice';

import { type BookPage } from './book-page';

interface ReceiptOptions extends Pick<NoticeOptions, 'tone' | 'route'> {
  /** The title to show when the notice is about another book than this page's. */
  title?: string;
  extra?: string | null;
}

/** Confirms what was done to the book. */
export function bookReceipt(page: BookPage, text: string, options: ReceiptOptions = {}): void {
  const { title = page.book.title, extra, tone = 'success', route = `/book/${page.id}` } = options;
  const said = splitNotice(text);
  const detail = [page.t.common.bookTitle(title), said.detail, extra].filter(Boolean).join(' · ');
  notify(said.title, { detail, tone, route });
}
