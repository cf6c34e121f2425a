import { useRef, useState } from 'react';

import { errorText } from '@/api/errors';
import { type SetChange } from '@/api/wire/sets';
import { ScopeLeft, scopeGuard } from '@/lib/scope';
import { useLatest } from '@/lib/use-latest';
import { useOnOpen } from '@/lib/use-on-open';

import { filledRows, titleRow, useTitleList } from '../titles/title-list';
import { type Ownership } from './prefill';

interface IsbnFormOptions<Check> {
  /** Null while the sheet is closed. */
  bookId: string | null;
  startsWith: Ownership;
  check: (bookId: string) => Promise<Check>;
  /** Fills in the service's answer, and leaves alone what the user has typed meanwhile. */
  onAnswer: (answer: Check) => void;
  onReset?: () => void;
}

export type IsbnForm = ReturnType<typeof useIsbnForm>;

/** What both ISBN sheets do: ask the service first, let the user type, send once. */
export function useIsbnForm<Check>(options: IsbnFormOptions<Check>) {
  const { bookId, startsWith, check } = options;
  const latest = useLatest(options);
  const opening = useRef(0);
  const list = useTitleList();
  const [answer, setAnswer] = useState<Check | null>(null);
  const [checking, setChecking] = useState(false);
  const [name, setName] = useState('');
  const [have, setHave] = useState<Ownership | null>(null);
  const [sending, setSending] = useState(false);
  const [error, setError] = useState<string | null>(null);

  const ask = async (then: (answer: Check) => void) => {
    if (!bookId) return;
    const mine = opening.current;
    const isCurrent = () => mine === opening.current && latest.current.bookId === bookId;
    const found = await check(bookId).catch(() => null);
    if (!isCurrent()) return;
    setChecking(false);
    if (!found) return;
    setAnswer(found);
    then(found);
  };

  useOnOpen(bookId ?? false, () => {
    opening.current += 1;
    setAnswer(null);
    setError(null);
    setName('');
    setHave(null);
    list.begin([titleRow()]);
    options.onReset?.();
    setChecking(true);
    void ask((found) => latest.current.onAnswer(found));
  });

  return {
    answer,
    checking,
    list,
    /** The titles of the other volumes, as far as they are filled in. */
    others: filledRows(list.rows).map(({ title }) => title),
    name,
    setName,
    /** Fills in a name, unless the user has typed one. */
    suggestName: (suggested: string) => setName((typed) => typed || suggested),
    have: have ?? startsWith,
    setHave,
    /** Sets the choice, unless the user has made one. */
    suggestHave: (suggested: Ownership | null) => setHave((chosen) => chosen ?? suggested),
    sending,
    error,
    ask,
    /** Sends the form, then calls `then`. If either fails, the sheet shows why. */
    async send(confirm: () => Promise<SetChange>, then: (change: SetChange) => unknown) {
      if (sending) return;
      setSending(true);
      setError(null);
      try {
        await then(await scopeGuard()(confirm()));
      } catch (failure) {
        if (!(failure instanceof ScopeLeft)) setError(errorText(failure));
      } finally {
        setSending(false);
      }
    },
  };
}
