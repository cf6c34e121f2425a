/*
 * Asks for the export quota when the screen gains focus, and keeps the last answer and the text of
 * a failure for the screen to show. An answer goes through one handler that stores it, clears the
 * failure and informs the caller. A failure leaves an earlier quota in place.
 */
import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';

import { errorText } from '@/api/errors';
import { type ExportQuota, getExportQuota } from '@/api/imports';
import { useHandler } from '@/lib/use-handler';
import { backOnline } from '@/platform/network';

/**
 * How often the family may still export. If the service can't be asked, this tries again once the
 * network is back.
 */
export function useQuota(onAnswer: (answer: ExportQuota) => void) {
  const [quota, setQuota] = useState<ExportQuota | null>(null);
  const [failure, setFailure] = useState<string | null>(null);
  const take = useHandler((answer: ExportQuota) => {
    setQuota(answer);
    setFailure(null);
    onAnswer(answer);
  });
  useFocusEffect(
    useCallback(() => {
      // Belongs to one period of focus. The cleanup turns it off, so late answers and waiting
      // retries from that period do nothing.
      let focused = true;
      const ask = () =>
        getExportQuota().then(
          (answer) => focused && take(answer),
          (error) => {
            if (!focused) return;
            setFailure(errorText(error));
            void backOnline().then(() => focused && ask());
          },
        );
      void ask();
      return () => {
        focused = false;
      };
    }, [take]),
  );
  return { quota, setQuota, failure };
}
