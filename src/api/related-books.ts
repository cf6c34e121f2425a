import { beginning } from '@/lib/beginning';
import { parseJson } from '@/lib/json';
import { currentScopeEpoch, onLocalScopeWiped } from '@/lib/scope';
import { countPickableBooks } from '@/store/book-picker';
import { kvGet, kvSet } from '@/store/kv';

import { isGuestNow } from './guest';
import { post } from './request';

const LIVES_MS = 86_400_000;
const keyOf = (text: string) => `related_books:${text}`;

interface Memo {
  at: number;
  /**
   * How many books there were to pick from. Once this number changes, the stored answer is out of
   * date: a new book may be related, too.
   */
  n: number;
  ids: string[];
}

const asking = new Map<string, Promise<string[]>>();
onLocalScopeWiped(() => asking.clear());

/** What is asked about a list: its title and the beginning of its description. */
export const relatedQuery = (title: string, description?: string | null): string =>
  [title.trim(), beginning((description ?? '').trim(), 200)].filter(Boolean).join('\n');

/** The stored answer for this text if it still holds; null if the service has to be asked. */
export async function cachedRelatedBookIds(query: string): Promise<string[] | null> {
  const text = query.trim();
  if (!text || isGuestNow()) return [];
  try {
    const memo = parseJson(await kvGet(keyOf(text))) as Partial<Memo> | null;
    const holds =
      memo && Date.now() - memo.at! <= LIVES_MS && memo.n === (await countPickableBooks());
    return holds && Array.isArray(memo.ids) ? memo.ids : null;
  } catch {
    return null;
  }
}

/**
 * The books that are about the same things as a text, the best match first; none on any failure.
 */
export function fetchRelatedBookIds(query: string): Promise<string[]> {
  const text = query.trim();
  if (!text || isGuestNow()) return Promise.resolve([]);
  const running = asking.get(text);
  if (running) return running;
  const asked = ask(text)
    .catch(() => [])
    .finally(() => {
      if (asking.get(text) === asked) asking.delete(text);
    });
  asking.set(text, asked);
  return asked;
}

async function ask(text: string): Promise<string[]> {
  const epoch = currentScopeEpoch();
  const n = await countPickableBooks();
  const answer = await post<{ books?: { id: string }[] } | null>('/books/related', { text });
  const ids = (answer?.books ?? []).map(({ id }) => id);
  if (epoch === currentScopeEpoch()) {
    const memo: Memo = { at: Date.now(), n, ids };
    await kvSet(keyOf(text), JSON.stringify(memo)).catch(() => undefined);
  }
  return ids;
}
