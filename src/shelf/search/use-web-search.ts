import { useEffect, useRef, useState } from 'react';

import { aiSearchBooks, type FoundBook, type KnownBook, searchBooks } from '@/api/books';
import { errorText } from '@/api/errors';
import { scopeGuard } from '@/lib/scope';
import { useHandler } from '@/lib/use-handler';
import { useLatest } from '@/lib/use-latest';
import { useLive } from '@/lib/use-live';
import { announce } from '@/platform/announce';
import { type ServiceOffers } from '@/sync/service-offers';
import { useToast } from '@/ui/toast';
import { useStrings } from '@/ui/use-strings';

import { loadAiSearchMemo, saveAiSearchMemo } from './ai-search-memo';
import { aiKey, listedAbove } from './found-cards';

const TYPING_MS = 500;
const PAGE = 8;

/** What a search has found, or how far it is. `idle`: it hasn't begun. */
export type Found<T> = 'idle' | 'loading' | 'failed' | T[];

export const booksOf = <T>(found: Found<T>): T[] => (Array.isArray(found) ? found : []);

/** What the search outside the catalogue finds where the service can't search there. */
const NONE: FoundBook[] = [];

/** Screen readers say how many books each step of the search has added to the list. */
function useSaidCount(count: number, steps: (Found<unknown> | string)[]): void {
  const { found } = useStrings().webSearch;
  const said = useRef(0);
  const isOver = !steps.includes('loading');
  // The page itself says why a search has failed.
  const tell = useHandler(() => {
    if (count === said.current && steps.includes('failed')) return;
    announce(found(count - said.current));
    said.current = count;
  });
  useEffect(() => {
    if (isOver) tell();
  }, [isOver, tell]);
}

const titles = (...lists: { title: string }[][]) => lists.flat().map(({ title }) => title);

/**
 * Searches for a book ever more widely. The catalogue is searched at once, other sources when the
 * user asks for them, and the AI when the user asks or the other sources bring nothing. The query
 * must stay the same: another one needs a component of its own.
 */
export function useWebSearch(
  query: string,
  excludeIds: ReadonlySet<string>,
  { evaluates: hasAi, searchesOutside }: ServiceOffers,
) {
  const begin = useLive();
  const toast = useToast();
  const [known, setKnown] = useState<Found<KnownBook>>('loading');
  const [foundOutside, setOutside] = useState<Found<FoundBook>>('idle');
  const outside = searchesOutside ? foundOutside : NONE;
  const [ai, setAi] = useState<Found<FoundBook>>('idle');
  const [failure, setFailure] = useState({ outside: '', ai: '' });
  const [paging, setPaging] = useState<'idle' | 'loading' | 'exhausted'>('idle');
  const isListed = listedAbove(excludeIds, booksOf(known), booksOf(outside));
  const now = useLatest({ ai, isListed });
  const added = [
    ...booksOf(known).filter(({ id }) => !excludeIds.has(id)),
    ...booksOf(outside),
    ...booksOf(ai).filter((book) => !isListed(book)),
  ];
  useSaidCount(added.length, [known, outside, ai, paging]);

  useEffect(() => {
    let current = true;
    const timer = setTimeout(() => {
      searchBooks(query, 'db').then(
        ({ db = [] }) => current && setKnown(db),
        () => current && setKnown('failed'),
      );
      void loadAiSearchMemo(query).then((memo) => {
        if (current && memo) setAi((found) => (found === 'idle' ? memo : found));
      });
    }, TYPING_MS);
    return () => {
      current = false;
      clearTimeout(timer);
    };
  }, [query]);

  const searchAi = async (shown = booksOf(outside)) => {
    const live = begin();
    setAi('loading');
    setPaging('idle');
    try {
      const exclude = titles(booksOf(known), shown);
      const { candidates = [], partial } = await scopeGuard()(aiSearchBooks(query, { exclude }));
      setAi(candidates);
      if (!partial) void saveAiSearchMemo(query, candidates);
    } catch (error) {
      if (!live()) return;
      setAi('failed');
      setFailure((was) => ({ ...was, ai: errorText(error) }));
    }
  };

  const searchOutside = async () => {
    const live = begin();
    setOutside('loading');
    const found = await searchBooks(query, 'external').catch((error) => {
      if (live()) setFailure((was) => ({ ...was, outside: errorText(error) }));
      return null;
    });
    if (!live()) return;
    setOutside(found ? (found.external ?? []) : 'failed');
    if (!found?.external?.length && hasAi) await searchAi([]);
  };

  const searchMore = async () => {
    const live = begin();
    const before = booksOf(ai);
    // The user may have begun a new AI search in the meantime.
    const isCurrent = () => now.current.ai === ai;
    setPaging('loading');
    try {
      const exclude = titles(booksOf(known), booksOf(outside), before);
      const options = { limit: PAGE, exclude, more: true };
      const { candidates = [], partial } = await scopeGuard()(aiSearchBooks(query, options));
      if (!isCurrent()) return;
      const keys = new Set(before.map(aiKey));
      const fresh = candidates.filter((book) => !keys.has(aiKey(book)));
      if (fresh.length > 0) {
        setAi([...before, ...fresh]);
        if (!partial) void saveAiSearchMemo(query, [...before, ...fresh]);
      }
      const hasNew = fresh.some((book) => !now.current.isListed(book));
      setPaging(hasNew ? 'idle' : 'exhausted');
    } catch (error) {
      if (!live() || !isCurrent()) return;
      setPaging('idle');
      toast.show(errorText(error), 'error');
    }
  };

  return {
    known,
    outside,
    ai,
    /** Why these searches have failed. */
    failure,
    paging,
    isListed,
    searchAi: () => void searchAi(),
    searchOutside: () => void searchOutside(),
    searchMore: () => void searchMore(),
  };
}

export type WebSearch = ReturnType<typeof useWebSearch>;
