/*
 * Shows the user's own reports with their answers and lets them write a new one. `loadReports`
 * fetches the data, `reportEntries` turns it into entries, and each entry becomes a `ReportCard`.
 * The page action opens the feedback sheet; sending closes the sheet and afterwards reloads the
 * list. A user who is still pending sees only a note, and the page action leads back instead.
 */
import { type Href, router } from 'expo-router';
import { useState } from 'react';
import { ActivityIndicator, Pressable, ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useMyAccess } from '@/api/access';
import { errorText } from '@/api/errors';
import { submitReport } from '@/jobs/report-outbox';
import { useLoad } from '@/lib/use-load';
import { IconChevronRight } from '@/ui/icons';
import { leavePageOr } from '@/ui/leave-page';
import { SubPageHeader } from '@/ui/rows/sub-page-header';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Column, Font, Radius, themedStyles, useCapsuleInset, useColors } from '@/ui/theme';
import { usePageAction } from '@/ui/use-page-action';
import { useReloadOnReturn } from '@/ui/use-reload-on-return';
import { useStrings } from '@/ui/use-strings';

import { reportEntries } from './entries';
import { FeedbackSheet } from './feedback-sheet';
import { loadReports } from './load-reports';
import { ReportCard } from './report-card';

/**
 * Shared by the header's back button and the page action of a pending user, so that both leave in
 * the same way.
 */
const leave = () => leavePageOr('/(tabs)/settings');

/**
 * Both the empty page and the row below the cards lead here.
 */
const openContributions = () => router.push('/contributions' as Href);

/** What the user has told the makers of the app, and what they have answered. */
export function ReportsScreen() {
  const s = useStyles();
  const t = useStrings();
  const { accent } = useColors();
  const insets = useSafeAreaInsets();
  const inset = useCapsuleInset();
  const access = useMyAccess();
  // While `access.pending` is true, `loadReports` returns its barred result without a request. The
  // flag is passed a second time as text, beside the closure that reads it.
  const load = useLoad(() => loadReports(access.pending), String(access.pending));
  useReloadOnReturn(load.reload);
  const [writes, setWrites] = useState(false);

  const sent = load.data;
  // Either source is enough. `access.pending` may still be false when the server already answers
  // 403 with `pending_member`; `loadReports` turns that answer into data with `pending: true`
  // instead of an error.
  const pending = access.pending || !!sent?.pending;
  // Empty until data is there, so an empty list alone doesn't mean that the user has written
  // nothing; `content` therefore checks `sent` first.
  const entries = sent ? reportEntries(t, sent.feedback, sent.complaints, sent.fresh) : [];
  usePageAction({
    key: 'reports',
    ...(pending
      ? { label: t.common.back, icon: 'back', onPress: leave }
      : {
          label: writes ? null : t.feedbackSheet.action,
          icon: 'plus',
          // An open question would otherwise take this button's place in the capsule, and there is
          // no other way to write.
          urgent: true,
          // Only opens the sheet; nothing is sent until the sheet calls `send`.
          onPress: () => setWrites(true),
        }),
  });
  // The sheet closes at once, without waiting for the report to go out. `finally` reloads the list
  // whether the sending succeeds or fails.
  const send = (body: string, photos: string[]) => {
    setWrites(false);
    void submitReport('', '', { kind: 'feedback', body, photos }).finally(load.reload);
  };

  // The order of the checks matters. A pending user's data has empty lists and would otherwise
  // show `NothingSaid`. An error comes before the missing data, because a failed load without data
  // would otherwise keep the spinner turning.
  const content = () => {
    if (pending) return <Text style={s.note}>{t.reportsPage.pendingBody}</Text>;
    if (load.error)
      return <Text style={s.note}>{t.reportsPage.offline(errorText(load.error))}</Text>;
    if (!sent) return <ActivityIndicator color={accent} style={s.spinner} />;
    if (entries.length === 0) return <NothingSaid />;
    return entries.map((entry) => <ReportCard key={entry.id} entry={entry} />);
  };
  // `BooksElsewhere` stands only below cards, since `NothingSaid` has its own link to the same
  // page. The sheet also checks `pending`: if the user turns out to be pending while it is open,
  // it hides although `writes` is still true.
  return (
    <View style={[s.page, { paddingTop: insets.top + 10 }]}>
      <View style={s.head}>
        <SubPageHeader title={t.reportsPage.title} onBack={leave} />
      </View>
      <ScrollView contentContainerStyle={[s.content, { paddingBottom: 40 + inset }]}>
        {content()}
        {entries.length > 0 && !pending && <BooksElsewhere />}
      </ScrollView>
      <FeedbackSheet
        visible={writes && !pending}
        onSubmit={send}
        onCancel={() => setWrites(false)}
      />
    </View>
  );
}

/**
 * The link is a row that may wrap. `linkEnd` holds the name, the tail and the chevron together, so
 * that a narrow screen breaks the row after the lead and never leaves the chevron alone. The name
 * is a `Text` inside a `Text`, so it flows with the tail and differs only in font and colour.
 */
function NothingSaid() {
  const s = useStyles();
  const { accentText } = useColors();
  const { reportsPage: t } = useStrings();
  return (
    <View style={s.empty}>
      <View style={s.bubble}>
        <MIcon name="chatBubble" size={30} color={accentText} />
      </View>
      <Text style={s.title}>{t.emptyTitle}</Text>
      <Text style={s.text}>{t.emptyApp}</Text>
      <Pressable accessibilityRole="link" hitSlop={10} onPress={openContributions} style={s.link}>
        <Text style={s.sub}>{t.movedLinkLead}</Text>
        <View style={s.linkEnd}>
          <Text style={s.sub}>
            <Text style={s.name}>{t.movedLinkName}</Text>
            {t.movedLinkTail}
          </Text>
          <IconChevronRight size={14} color={accentText} />
        </View>
      </Pressable>
    </View>
  );
}

/** Leads to another page, which shows what the user has reported about books. */
function BooksElsewhere() {
  const s = useStyles();
  const { chevron } = useColors();
  const { reportsPage: t } = useStrings();
  return (
    <Pressable
      accessibilityRole="button"
      onPress={openContributions}
      style={({ pressed }) => [s.elsewhere, pressed && s.pressed]}
    >
      <View style={s.fill}>
        <Text style={s.elsewhereTitle}>{t.movedTitle}</Text>
        <Text style={s.sub}>{t.movedSub}</Text>
      </View>
      <IconChevronRight size={16} color={chevron} />
    </Pressable>
  );
}

/**
 * The bubble's radius of 34 is half its side of 68, which makes it a circle; change both together.
 * `fill` takes the free width, so the chevron sits at the right edge.
 */
const useStyles = themedStyles((c) => ({
  page: { flex: 1, backgroundColor: c.ground },
  head: { ...Column, paddingBottom: 12 },
  content: { ...Column, gap: 12, paddingTop: 4 },
  note: {
    padding: 40,
    fontFamily: Font.medium,
    fontSize: 14,
    lineHeight: 21,
    color: c.ink2,
    textAlign: 'center',
  },
  spinner: { padding: 48 },
  empty: { alignItems: 'center', gap: 10, paddingTop: 70, paddingHorizontal: 16 },
  bubble: {
    width: 68,
    height: 68,
    alignItems: 'center',
    justifyContent: 'center',
    marginBottom: 8,
    borderRadius: 34,
    backgroundColor: c.tint,
  },
  title: { fontFamily: Font.bold, fontSize: 18, lineHeight: 25, color: c.ink },
  text: {
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 22,
    color: c.ink2,
    textAlign: 'center',
  },
  link: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', marginTop: 18 },
  linkEnd: { flexDirection: 'row', alignItems: 'center', gap: 3 },
  sub: { fontFamily: Font.regular, fontSize: 12, lineHeight: 18, color: c.ink3 },
  name: { fontFamily: Font.semibold, color: c.accentText },
  elsewhere: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    marginTop: 6,
    padding: 15,
    borderWidth: 1,
    borderStyle: 'dashed',
    borderColor: c.hairline,
    borderRadius: Radius.card,
  },
  pressed: { opacity: 0.6 },
  fill: { flex: 1, gap: 2 },
  elsewhereTitle: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.ink },
}));
