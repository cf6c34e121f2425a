/*
 * Logs the error of a failed page and offers a retry through `StoppedPage`.
 */
import { type ErrorBoundaryProps } from 'expo-router';
import { useEffect } from 'react';

import { retryPage } from '@/platform/page-code';
import { hideSplash } from '@/platform/splash';
import { useStrings } from '@/ui/use-strings';

import { StoppedPage } from './stopped-page';

/** Stands in for a page that cannot be drawn. */
export function CrashPage({ error, retry }: ErrorBoundaryProps) {
  const t = useStrings().errors;
  useEffect(() => {
    console.error(error);
    // The page can fail while the splash is still up, which would then hide this message and its
    // button.
    hideSplash();
  }, [error]);
  return (
    <StoppedPage
      title={t.crashTitle}
      body={t.crashBody}
      again={t.crashRetry}
      onAgain={() => retryPage(error, () => void retry())}
    />
  );
}
