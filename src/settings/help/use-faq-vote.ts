/*
 * Holds the user's vote for one wording of one answer in one language, and reads the stored vote
 * when any of these changes. A tap shows the new vote at once and then sends it; if that fails,
 * the former vote returns and a toast says why. The kept vote carries the key it belongs to, so
 * after a change it reads as null instead of showing under the wrong text.
 */
import { useEffect, useRef, useState } from 'react';

import { ApiError } from '@/api/errors';
import { type FaqItem } from '@/api/wire/content';
import { useLatest } from '@/lib/use-latest';
import { useToast } from '@/ui/toast';
import { useStrings, useUiLang } from '@/ui/use-strings';

import { type FaqVote, myFaqVote, setFaqVote } from './faq-votes';

/** The user's vote on whether an answer has helped. A second tap on the same vote takes it back. */
export function useFaqVote(item: FaqItem, enabled: boolean) {
  const { faqPage: t } = useStrings();
  const lang = useUiLang();
  const toast = useToast();
  // Empty when voting is disabled, which makes the effect below skip the lookup.
  const of = enabled ? `${lang} ${item.id} ${item.a}` : '';
  const [kept, setKept] = useState<{ of: string; vote: FaqVote }>({ of, vote: null });
  const vote = kept.of === of ? kept.vote : null;
  const latest = useLatest({ of, lang, answer: item.a });
  // A ref changes at once, so a second tap is stopped even before the next render.
  const sending = useRef(false);

  useEffect(() => {
    const { lang: asked } = latest.current;
    if (!of) return;
    let current = true;
    void myFaqVote(asked, item).then((mine) => current && setKept({ of, vote: mine }));
    return () => {
      current = false;
    };
    // The question, its wording and the language are all in `of`.
    // eslint-disable-next-line react-hooks/exhaustive-deps
  }, [of]);

  const say = async (word: 1 | -1) => {
    if (sending.current) return;
    // With 1 chosen, tapping 1 gives null and takes the vote back, while tapping -1 switches it
    // directly.
    const next = word === vote ? null : word;
    sending.current = true;
    setKept({ of, vote: next });
    try {
      await setFaqVote(lang, item, next, () => latest.current.answer);
      const now = latest.current;
      if (now.lang === lang) setKept({ of: now.of, vote: next });
    } catch (error) {
      setKept({ of, vote });
      const isGone = error instanceof ApiError && error.status === 404;
      toast.show(isGone ? t.gone : t.voteFail, 'error');
    } finally {
      sending.current = false;
    }
  };
  return { vote, say };
}
