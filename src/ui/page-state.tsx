/*
 * Stands in for content using four fields of a load result. It ends either in the loading view or
 * in a centred column with a picture, a line of text and up to two buttons. The order of the
 * checks matters: a failure is settled first, then waiting, and what is left over counts as gone.
 */
import { Pressable, View } from 'react-native';

import { errorText } from '@/api/errors';
import { type Load } from '@/lib/use-load';

import { EmptyStateArt } from './empty-state-art';
import { leavePage } from './leave-page';
import { PageLoading } from './page-loading';
import { Text } from './text';
import { Column, Font, Radius, themedStyles } from './theme';
import { useStrings } from './use-strings';

interface PageStateProps {
  of: Pick<Load<unknown>, 'data' | 'error' | 'loading' | 'reload'>;
  /** The text for when there is nothing to show any more. */
  gone?: string;
  /** Shown while the content loads. */
  message?: string;
  /** A part of a page, without a way back of its own. */
  embedded?: boolean;
}

/** Stands where loaded content will be: still loading, failed with a way to try again, or gone. */
export function PageState({ of, gone = '', message, embedded = false }: PageStateProps) {
  const s = useStyles();
  const t = useStrings();
  // An error counts only while there is no data. With data at hand, a failed reload leads to the
  // `gone` text instead, without a retry button.
  const failed = of.data === undefined && !!of.error;
  // Undefined data without an error means waiting, even when `loading` is false. A retry that
  // still carries its old error stays on the failure view, because `failed` is tested first.
  if (!failed && (of.data === undefined || of.loading)) return <PageLoading message={message} />;
  return (
    <View style={[s.page, embedded && s.embedded]}>
      <EmptyStateArt kind="readingPlan" />
      <Text accessibilityRole="alert" style={s.title}>
        {failed ? errorText(of.error) : gone}
      </Text>
      {failed && (
        <Pressable accessibilityRole="button" onPress={of.reload} style={s.action}>
          <Text style={s.label}>{t.errors.crashRetry}</Text>
        </Pressable>
      )}
      {!embedded && (
        <Pressable accessibilityRole="button" onPress={leavePage} hitSlop={8}>
          <Text style={s.back}>{t.common.back}</Text>
        </Pressable>
      )}
    </View>
  );
}

/**
 * `embedded` repeats `paddingBottom` because the 60 from `page` would otherwise win over
 * `paddingVertical`.
 */
const useStyles = themedStyles((c) => ({
  page: {
    flexGrow: 1,
    flexShrink: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 16,
    paddingHorizontal: 32,
    paddingBottom: 60,
    backgroundColor: c.ground,
  },
  embedded: { backgroundColor: 'transparent', paddingVertical: 32, paddingBottom: 32 },
  title: {
    maxWidth: Column.maxWidth,
    fontFamily: Font.medium,
    fontSize: 15,
    lineHeight: 22,
    color: c.ink2,
    textAlign: 'center',
  },
  action: {
    paddingHorizontal: 24,
    paddingVertical: 12,
    borderRadius: Radius.pill,
    backgroundColor: c.tint,
  },
  label: { fontFamily: Font.semibold, fontSize: 15, color: c.tintInk },
  back: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.ink3 },
}));
