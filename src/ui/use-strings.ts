import { useSyncExternalStore } from 'react';

import { currentUiLang, strings, subscribeUiLang } from '@/strings';

/** The language of the app's own texts; the caller redraws when it changes. */
export const useUiLang = (): 'zh' | 'en' =>
  useSyncExternalStore(subscribeUiLang, currentUiLang, currentUiLang) === 'en' ? 'en' : 'zh';

/** The app's own texts in its present language. */
export const useStrings = () => strings(useUiLang());
