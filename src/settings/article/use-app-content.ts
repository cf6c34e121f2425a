import { useEffect, useState } from 'react';

import { useLatest } from '@/lib/use-latest';
import { useUiLang } from '@/ui/use-strings';

interface AppContent<T> {
  /** `undefined` until there is any to show. */
  data?: T;
  failed?: boolean;
}

/**
 * Articles or help texts from the service, in the app's language; `load` may hand over an older
 * copy first.
 */
export function useAppContent<T>(
  load: (lang: 'zh' | 'en', receive: (data: T) => void) => Promise<void>,
  key = '',
): AppContent<T> {
  const lang = useUiLang();
  const of = `${key} ${lang}`;
  const [shown, setShown] = useState<AppContent<T> & { of: string }>({ of });
  const latest = useLatest(load);
  useEffect(() => {
    let current = true;
    latest
      .current(lang, (data) => current && setShown({ of, data }))
      .catch(() => current && setShown({ of, failed: true }));
    return () => {
      current = false;
    };
  }, [of, lang, latest]);
  return shown.of === of ? shown : {};
}
