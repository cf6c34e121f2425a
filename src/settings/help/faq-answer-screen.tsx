/*
 * Shows one question with its answer, found by the id in the route among the loaded FAQ items. The
 * screen itself deals with waiting, failure and an unknown id, then hands the item to `Answer`
 * along with the whole list, from which the related questions are picked. `Answer` adds a link
 * button, the vote and a way to give feedback, depending on who the user is and how they voted.
 * The vote lives in `useFaqVote`; the pills only show it and report taps.
 */
import { type Href, router, useLocalSearchParams } from 'expo-router';
import { Pressable, ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useMyAccess } from '@/api/access';
import { useIsGuest } from '@/api/guest';
import { type FaqItem } from '@/api/wire/content';
import { asChosen } from '@/platform/as-chosen';
import { IconChevronRight } from '@/ui/icons';
import { leavePageOr } from '@/ui/leave-page';
import { RowGroup } from '@/ui/rows/group-card';
import { SettingRow } from '@/ui/rows/setting-row';
import { PageHint, PageSection } from '@/ui/rows/sheet-page';
import { SubPageHeader } from '@/ui/rows/sub-page-header';
import { type GlyphName, MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Column, Font, Radius, themedStyles, useCapsuleInset, useColors } from '@/ui/theme';
import { usePageAction } from '@/ui/use-page-action';
import { useStrings } from '@/ui/use-strings';

import { loadFaq } from '../article/app-content';
import { RichText } from '../article/rich-text';
import { useAppContent } from '../article/use-app-content';
import { faqLink, relatedFaq } from './faq';
import { FaqWaiting } from './faq-waiting';
import { useFaqVote } from './use-faq-vote';

/**
 * Shared by the header and the page action, so that both ways back end at the same place.
 */
const leave = () => leavePageOr('/faq');

export function FaqAnswerScreen() {
  const { id } = useLocalSearchParams<{ id: string }>();
  const { faqPage: t, common } = useStrings();
  const s = useStyles();
  const { top } = useSafeAreaInsets();
  const below = useCapsuleInset();
  const { data: items, failed } = useAppContent(loadFaq);
  // Undefined while the list is loading and also when no item has this id. The render below tells
  // the two apart by looking at `items` first.
  const item = items?.find((one) => one.id === id);
  usePageAction({ key: 'faq-answer', label: common.back, icon: 'back', onPress: leave });
  return (
    <View style={[s.page, { paddingTop: top + 8 }]}>
      <View style={s.side}>
        <SubPageHeader title="" onBack={leave} />
      </View>
      {!items && <FaqWaiting failed={failed} />}
      {items && !item && <PageHint>{t.gone}</PageHint>}
      {items && item && (
        <ScrollView contentContainerStyle={[s.content, { paddingBottom: below + 48 }]}>
          <Answer item={item} items={items} />
        </ScrollView>
      )}
    </View>
  );
}

/**
 * Mounted only once the item is found. Its hooks, `useFaqVote` above all, need a real item and
 * could not be called behind a condition in the screen itself.
 */
function Answer({ item, items }: { item: FaqItem; items: FaqItem[] }) {
  const strings = useStrings();
  const { faqPage: t } = strings;
  const s = useStyles();
  const { tintInk } = useColors();
  const isGuest = useIsGuest();
  // Null if the item has no link, its target is unknown to the app or this user can't open the
  // page; the button is then left out. `useMyAccess` is a hook, so this call must stay
  // unconditional.
  const link = faqLink(item.link, strings, isGuest, useMyAccess());
  // At most two other questions of the same category, in the order of the list. With none, the
  // whole section is left out, heading included.
  const related = relatedFaq(items, item);
  // For a guest the hook is disabled and looks up no stored vote. The pills are hidden as well, so
  // `say` is never called for one.
  const { vote, say } = useFaqVote(item, !isGuest);
  // Built once for two places of which one is shown at a time: after a vote of -1 it follows the
  // apology, otherwise it stands in the line at the foot. Guests see neither.
  const feedback = (
    <Text accessibilityRole="link" onPress={() => router.push('/reports')} style={s.link}>
      {t.feedback}
    </Text>
  );
  // Related questions replace the current route instead of being pushed, so that reading from one
  // to the next doesn't pile up answer pages for the user to step back through.
  return (
    <>
      <Text style={s.category}>{item.category}</Text>
      <Text accessibilityRole="header" style={s.question}>
        {item.q}
      </Text>
      <RichText source={item.a} variant="answer" />
      {link && (
        <Pressable
          accessibilityRole="link"
          onPress={() => router.push(link.href as Href)}
          style={s.button}
        >
          <Text style={s.buttonLabel}>{link.label}</Text>
          <IconChevronRight size={14} color={tintInk} strokeWidth={2.2} />
        </Pressable>
      )}
      {!isGuest && (
        <View style={s.vote}>
          <Text style={s.ask}>{t.voteAsk}</Text>
          <View style={s.pills}>
            <VotePill
              label={t.voteYes}
              icon="thumbUp"
              chosen={vote === 1}
              onPress={() => void say(1)}
            />
            <VotePill
              label={t.voteNo}
              icon="thumbDown"
              chosen={vote === -1}
              onPress={() => void say(-1)}
            />
          </View>
          {vote === 1 && <Text style={s.note}>{t.voteThanks}</Text>}
          {vote === -1 && (
            <Text style={s.note}>
              {`${t.voteSorry} `}
              {feedback}
            </Text>
          )}
        </View>
      )}
      {related.length > 0 && (
        <>
          <PageSection>{t.related}</PageSection>
          <RowGroup>
            {related.map(({ id, q }) => (
              <SettingRow
                key={id}
                title={q}
                onPress={() => router.replace({ pathname: '/faq/[id]', params: { id } })}
              />
            ))}
          </RowGroup>
        </>
      )}
      {!isGuest && vote !== -1 && (
        <Text style={[s.note, s.foot]}>
          {`${t.stillStuck} `}
          {feedback}
        </Text>
      )}
    </>
  );
}

interface VotePillProps {
  label: string;
  icon: GlyphName;
  chosen: boolean;
  onPress: () => void;
}

/**
 * Holds no state: `chosen` alone decides the background, the filled icon and the colours. A tap on
 * the chosen pill is still reported, because that is how a vote is taken back.
 */
function VotePill({ label, icon, chosen, onPress }: VotePillProps) {
  const s = useStyles();
  const c = useColors();
  return (
    <Pressable
      accessibilityRole="button"
      {...asChosen(chosen)}
      onPress={onPress}
      style={[s.pill, chosen && s.chosen]}
    >
      <MIcon name={icon} size={18} filled={chosen} color={chosen ? c.onInk : c.ink2} />
      <Text style={[s.pillLabel, chosen && s.chosenLabel]}>{label}</Text>
    </Pressable>
  );
}

/**
 * The paddings that depend on the device, above the header and below the text, are added at render
 * time. Both `button` and `pill` set a minimum height of 44, so they remain easy to hit although
 * their text lines are only 20 high.
 */
const useStyles = themedStyles((c) => ({
  page: { flex: 1, backgroundColor: c.ground },
  side: { ...Column, paddingBottom: 12 },
  content: Column,
  category: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.accentText },
  question: {
    marginTop: 6,
    marginBottom: 18,
    fontFamily: Font.bold,
    fontSize: 24,
    lineHeight: 32,
    color: c.ink,
  },
  button: {
    alignSelf: 'flex-start',
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    marginTop: 20,
    paddingHorizontal: 18,
    borderRadius: Radius.pill,
    backgroundColor: c.tint,
  },
  buttonLabel: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.tintInk },
  vote: { gap: 12, marginTop: 32 },
  ask: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  pills: { flexDirection: 'row', gap: 10 },
  pill: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 18,
    borderRadius: Radius.pill,
    backgroundColor: c.surface,
  },
  chosen: { backgroundColor: c.ink },
  pillLabel: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.ink2 },
  chosenLabel: { color: c.onInk },
  note: { fontFamily: Font.regular, fontSize: 13, lineHeight: 20, color: c.ink3 },
  link: { fontFamily: Font.medium, textDecorationLine: 'underline', color: c.accentText },
  foot: { marginTop: 26, textAlign: 'center' },
}));
