import { useEffect, useState } from 'react';

import { type FaqItem } from '@/api/wire/content';
import { useUiLang } from '@/ui/use-strings';

import { loadFaq } from './app-content';

interface Faq {
  /** None until there are any to show. */
  items: FaqItem[] | null;
  failed: boolean;
}

/** The questions in the app's language: those that the phone has, then the newest. */
export function useFaq(): Faq {
  const lang = useUiLang();
  const [shown, setShown] = useState<Faq & { lang: string }>({ lang, items: null, failed: false });
  useEffect(() => {
    let current = true;
    loadFaq(lang, (items) => current && setShown({ lang, items, failed: false })).catch(
      () => current && setShown({ lang, items: null, failed: true }),
    );
    return () => {
      current = false;
    };
  }, [lang]);
  return shown.lang === lang ? shown : { items: null, failed: false };
}
