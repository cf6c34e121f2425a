/*
 * Shows a single contribution in full, found by the `id` in the route. The screen loads it and
 * switches between content, failure and loading below a header that stays in place. `Details` then
 * splits the answer into cards and skips those with nothing to say. The wording comes from
 * `./detail-texts` and `./rows`, so the components here deal with layout and with the way to the
 * book.
 */
import { type Href, router, useLocalSearchParams } from 'expo-router';
import { type ReactNode } from 'react';
import { Pressable, ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { contributionDetail } from '@/api/contributions';
import { type ContributionDetail } from '@/api/wire/contributions';
import { useLoad } from '@/lib/use-load';
import { SubPageHeader } from '@/ui/rows/sub-page-header';
import { leavePageOr } from '@/ui/leave-page';
import { CoverThumb } from '@/ui/cover-thumb';
import { IconChevronRight } from '@/ui/icons';
import { PageLoading } from '@/ui/page-loading';
import { Text } from '@/ui/text';
import { Column, Font, Radius, Space, themedStyles, useCapsuleInset, useColors } from '@/ui/theme';
import { usePageAction } from '@/ui/use-page-action';
import { useReloadOnReturn } from '@/ui/use-reload-on-return';
import { useStrings } from '@/ui/use-strings';

import { type ChipTone, StatusChip } from '../status-chip';
import { datesLine, proposalRow, reportRow, volumeRow } from './detail-texts';
import { kindTitle, toneOf } from './rows';

/**
 * Used by both the header and the page action, so the two ways back can't drift apart.
 */
const leave = () => leavePageOr('/contributions');

/** What the user has sent about a book, and what became of each part. */
export function ContributionDetailScreen() {
  const s = useStyles();
  const t = useStrings();
  const insets = useSafeAreaInsets();
  // Goes to the scrolled content and not to the page, so it adds room after the last card instead
  // of shortening the scroll area.
  const inset = useCapsuleInset();
  // A route without an id gives an empty string, for which the loader below returns undefined
  // without asking the service.
  const { id = '' } = useLocalSearchParams<{ id?: string }>();
  const load = useLoad(async () => (id ? contributionDetail(id) : undefined), id);
  // The user can go on to the book from here, so the contribution is loaded again on the way back
  // and its status doesn't stay outdated.
  useReloadOnReturn(load.reload);
  usePageAction({
    key: 'contribution',
    label: t.common.back,
    icon: 'back',
    onPress: leave,
  });
  // `data` is tested before `error` below: if both are set, the contribution stays on the screen.
  // Until there is data, the header has an empty title and no chip.
  const { data, error } = load;
  return (
    <View style={[s.page, { paddingTop: insets.top + 10 }]}>
      <View style={s.head}>
        <SubPageHeader
          title={data ? kindTitle(t, data.kind) : ''}
          onBack={leave}
          right={
            data && (
              <StatusChip
                tone={toneOf(data.status)}
                label={t.contrib.status[data.status] ?? data.status}
              />
            )
          }
        />
      </View>
      {data ? (
        <ScrollView contentContainerStyle={[s.content, { paddingBottom: inset }]}>
          <Details of={data} />
        </ScrollView>
      ) : error ? (
        <Text style={s.failed}>{t.contrib.detail.loadFailed}</Text>
      ) : (
        <PageLoading />
      )}
    </View>
  );
}

function Details({ of }: { of: ContributionDetail }) {
  const s = useStyles();
  const t = useStrings();
  const { detail: words } = t.contrib;
  // The default stands in for a missing list only, not for null. With an empty list the whole card
  // is left out, which is also what makes reading `proposals[0]` below valid.
  const { book, proposals = [], report, volume_report: volumes, reach } = of;
  // If there is no report, the missing value itself is passed on, and the card below is skipped.
  // The volume report works the same way.
  const reported = report && reportRow(t, report);
  const aboutVolumes = volumes && volumeRow(t, volumes);
  // The note of the first proposal is shown once, below all the fields, and not repeated for each.
  // Notes are tested with `!!`, so an empty one leaves no blank line.
  return (
    <>
      {book && <BookCard book={book} />}
      {proposals.length > 0 && (
        <DetailCard title={words.fieldsTitle}>
          {proposals.map((item, at) => (
            <Proposal key={item.id} row={proposalRow(t, item)} isFirst={at === 0} />
          ))}
          {!!proposals[0].note && <Text style={s.note}>{t.common.quoted(proposals[0].note)}</Text>}
        </DetailCard>
      )}
      {reported && (
        <DetailCard title={words.reportTitle} chip={reported.chip}>
          <Text style={s.text}>{reported.text}</Text>
          {!!reported.note && <Text style={s.note}>{reported.note}</Text>}
          {!!reported.reevaluated && <Text style={s.note}>{reported.reevaluated}</Text>}
        </DetailCard>
      )}
      {aboutVolumes && (
        <DetailCard title={words.volumeTitle} chip={aboutVolumes.chip}>
          <Text style={s.text}>{aboutVolumes.text}</Text>
          {!!aboutVolumes.note && <Text style={s.note}>{aboutVolumes.note}</Text>}
        </DetailCard>
      )}
      <Text style={s.dates}>{datesLine(t, of)}</Text>
      {reach > 0 && (
        <View style={[s.card, s.reach]}>
          <Text style={s.reachText}>{words.reach(reach)}</Text>
        </View>
      )}
    </>
  );
}

/**
 * `NonNullable` fits because `Details` draws this card only if the contribution has a book.
 */
function BookCard({ book }: { book: NonNullable<ContributionDetail['book']> }) {
  const s = useStyles();
  const { chevron } = useColors();
  const { contrib } = useStrings();
  // The label names the action and the book together, since a screen reader reads it in place of
  // the texts inside. Encoding keeps the id in one part of the path: `a/b` becomes `a%2Fb`. The
  // cast is needed because the route is put together at run time.
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={`${contrib.detail.openBook}, ${book.title}`}
      onPress={() => router.push(`/book/${encodeURIComponent(book.id)}` as Href)}
      style={({ pressed }) => [s.card, s.book, pressed && s.pressed]}
    >
      <CoverThumb uri={book.cover_url} title={book.title} width={44} radius={6} />
      <View style={s.fill}>
        <Text numberOfLines={2} style={s.title}>
          {book.title}
        </Text>
        {!!book.author && (
          <Text numberOfLines={1} style={s.note}>
            {book.author}
          </Text>
        )}
      </View>
      <IconChevronRight size={16} color={chevron} />
    </Pressable>
  );
}

interface DetailCardProps {
  title: string;
  /**
   * Left out for the card of proposals, where each row has a chip of its own.
   */
  chip?: { tone: ChipTone; label: string };
  children: ReactNode;
}

/**
 * The heading takes all the free width, which pushes the chip to the right edge. The children
 * follow below that row, spaced by the card's gap.
 */
function DetailCard({ title, chip, children }: DetailCardProps) {
  const s = useStyles();
  return (
    <View style={s.card}>
      <View style={s.row}>
        <Text accessibilityRole="header" style={[s.heading, s.fill]}>
          {title}
        </Text>
        {chip && <StatusChip {...chip} />}
      </View>
      {children}
    </View>
  );
}

/**
 * Taking the type from `proposalRow` keeps this component in step with what that function returns.
 */
function Proposal({ row, isFirst }: { row: ReturnType<typeof proposalRow>; isFirst: boolean }) {
  const s = useStyles();
  // An empty string counts as no value: the style test and `||` agree on that, so the replacement
  // words get the paler style. With `??` an empty value would leave a blank line. The first row
  // has no line above it, as it follows the heading.
  return (
    <View style={[s.row, s.proposal, !isFirst && s.separated]}>
      <View style={s.fill}>
        <Text style={s.label}>{row.label}</Text>
        <Text style={row.value ? s.text : s.noValue}>{row.value || row.noValue}</Text>
        {!!row.corrected && <Text style={s.label}>{row.corrected}</Text>}
      </View>
      <StatusChip {...row.chip} />
    </View>
  );
}

/**
 * Some styles only work on top of another and must come later in the array. `book` turns a `card`
 * into a row and widens its gap from 6 to 12, while `reach` changes nothing but the background.
 * `head` and `content` both spread `Column`, which keeps the header and the cards in line.
 */
const useStyles = themedStyles((c, shadows) => ({
  page: { flex: 1, backgroundColor: c.ground },
  head: { ...Column, paddingBottom: 12 },
  content: { ...Column, gap: Space.cardGap, paddingTop: 4 },
  failed: {
    padding: 40,
    fontFamily: Font.medium,
    fontSize: 14,
    lineHeight: 21,
    color: c.ink3,
    textAlign: 'center',
  },
  card: {
    gap: 6,
    padding: 16,
    borderRadius: Radius.card,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  book: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  pressed: { opacity: 0.7 },
  fill: { flex: 1 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  proposal: { paddingVertical: 6 },
  separated: { borderTopWidth: 1, borderTopColor: c.line },
  heading: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.ink3 },
  title: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  label: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  text: { fontFamily: Font.medium, fontSize: 15, lineHeight: 22, color: c.ink },
  noValue: { fontFamily: Font.regular, fontSize: 14, lineHeight: 21, color: c.ink3 },
  note: { fontFamily: Font.regular, fontSize: 13, lineHeight: 20, color: c.ink2 },
  dates: { paddingHorizontal: 4, fontFamily: Font.regular, fontSize: 12, color: c.ink3 },
  reach: { backgroundColor: c.tintSoft },
  reachText: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.ink },
}));
