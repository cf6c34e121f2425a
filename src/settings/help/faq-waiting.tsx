/*
 * Fills the place of the FAQ content while there is none: a hint once loading has failed, a
 * spinner until then.
 */
import { ActivityIndicator } from 'react-native';

import { useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { PageHint } from '@/ui/rows/sheet-page';

export function FaqWaiting({ failed }: { failed?: boolean }) {
  const { faqPage: t } = useStrings();
  const { accent } = useColors();
  if (failed) return <PageHint>{t.loadFailed}</PageHint>;
  return <ActivityIndicator color={accent} style={{ marginTop: 48 }} />;
}
