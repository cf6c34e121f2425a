/*
 * Shows the badges of one person at a time, with a strip and swipes to change the person. The
 * route's params give the first choice; after that `goTo` is the one way by which chips and swipes
 * change it. A child's data comes from `useChildWall`, which keeps the former wall during a
 * switch, and the family's from `useFamilyBadges`. Both are reduced to a single `view`, which
 * decides the content, the fade and the scroll position.
 */
import {
  type Href,
  router,
  useFocusEffect,
  useIsFocused,
  useLocalSearchParams,
  useNavigation,
} from 'expo-router';
import { useCallback, useEffect, useState } from 'react';
import { ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { isGrownUp, useMyAccess } from '@/api/access';
import { scopeEpoch } from '@/lib/scope';
import { useSignal } from '@/lib/signal';
import { SubPageHeader } from '@/ui/rows/sub-page-header';
import { leavePageOr } from '@/ui/leave-page';
import { FocusFadeIn } from '@/ui/focus-fade-in';
import { backToTabs } from '@/ui/navigation';
import { PageLoading } from '@/ui/page-loading';
import { PageState } from '@/ui/page-state';
import { useSwipeTabs } from '@/ui/swipes';
import { Column, Space, themedStyles, useCapsuleInset } from '@/ui/theme';
import { usePageAction } from '@/ui/use-page-action';
import { useStrings } from '@/ui/use-strings';

import { useFamilyBadges } from '../contribution-badges/use-family-badges';
import { ChildPart } from './child-part';
import { FamilyPart } from './family-part';
import { FAMILY, type Person, PersonStrip } from './person-strip';
import { useChildWall } from './use-child-wall';

const leave = () => leavePageOr('/(tabs)/logs');

/** The wall of badges: each child's, and the family's own. */
export const MilestonesScreen = () => <WallOfFamily key={useSignal(scopeEpoch)} />;

/**
 * Keyed by `scopeEpoch`, so a new epoch mounts it afresh and the choices held in state start again
 * from the params.
 */
function WallOfFamily() {
  const s = useStyles();
  const { milestones: t } = useStrings();
  const insets = useSafeAreaInsets();
  const capsule = useCapsuleInset();
  const params = useLocalSearchParams<{ child?: string; who?: string; badge?: string }>();
  const access = useMyAccess();
  const canSeeFamily = isGrownUp(access) && !access.isGuest;
  // A parent may forbid badges on the child's own device. If this page is open there, it closes.
  const isBarred = access.isChild && !access.childPerms?.badges;
  // `useCallback` keeps the effect from running again at each render. It runs on focus, and again
  // if `isBarred` changes while the page is open.
  useFocusEffect(useCallback(() => (isBarred ? leave() : undefined), [isBarred]));

  // Held in state because it must be possible to forget it, while the route's param stays as it
  // is.
  const [linked, setLinked] = useState(params.badge);
  const [wantsFamily, setWantsFamily] = useState(params.who === FAMILY);
  const { load, wall, isSwitching, isLate, childId, pin, counts } = useChildWall(
    params.child ?? null,
  );
  const family = useFamilyBadges(canSeeFamily);
  const children = wall?.children ?? [];
  // `children` is also empty before the first load, hence the test of `wall`: without it a
  // grown-up would see the family's wall flash up first.
  const isFamily = wantsFamily || (canSeeFamily && !!wall && children.length === 0);

  const people: Person[] = children.map(({ id }) => id);
  if (canSeeFamily) people.push(FAMILY);
  const selected = isFamily ? FAMILY : childId;
  // While another child's wall is loading, the page goes on showing what it showed before.
  const [before, setBefore] = useState<'family' | 'child' | 'loading'>('child');
  // From child A to child B: `before` is 'child', so A's wall stays; after 300 ms `isLate` turns
  // this to 'loading'; once B is loaded it is 'child' again. The very first load is no switch, so
  // it gives 'child' with no wall yet.
  const view = isFamily ? 'family' : !isSwitching ? 'child' : isLate ? 'loading' : before;
  // Remembers the view as it is before the change. Choosing the family pins nothing, so the
  // child's choice is kept meanwhile.
  const goTo = (person: Person) => {
    setBefore(view);
    setWantsFamily(person === FAMILY);
    if (person !== FAMILY) pin(person);
  };
  const swipes = usePersonSwipes(people, selected, goTo);
  // A link can ask for the family's wall even for a user who may not see it. That user gets the
  // back action, as does one whose access is still pending.
  useWallAction(isFamily, access.pending || (isFamily && !canSeeFamily));

  // A copy, since `counts` is shared by all walls and must not receive the family's entry.
  const known = new Map(counts);
  if (family.data) known.set(FAMILY, family.data.badges.length);
  // The linked badge goes to one kind of wall only. With `who` set to the family, the child's wall
  // gets undefined, and the other way round.
  const linkFor = (whose: 'family' | 'child') => ({
    id: (params.who === FAMILY) === (whose === 'family') ? linked : undefined,
    forget: () => setLinked(undefined),
  });
  // The family's part is drawn once there is data or a failure. Without any wall to show, the
  // child's side leaves loading and errors to `PageState`.
  const content = () => {
    if (view === 'loading' || (view === 'family' && !family.data && !family.failed))
      return <PageLoading />;
    if (view === 'family') return <FamilyPart {...family} link={linkFor('family')} />;
    return wall ? (
      <ChildPart wall={wall} link={linkFor('child')} />
    ) : (
      <PageState of={load} embedded />
    );
  };
  // The fade and the scroll view are keyed by the child that is shown, not the one asked for. The
  // former wall thus keeps its scroll position until the new one replaces it and starts at the
  // top.
  return (
    <View style={[s.page, { paddingTop: insets.top + 10 }]}>
      <View style={s.head}>
        <SubPageHeader title={t.title} onBack={leave} />
      </View>
      <View style={s.fill} {...swipes}>
        {people.length > 1 && (
          <View style={s.strip}>
            <PersonStrip
              people={people}
              selected={selected}
              names={children}
              counts={known}
              onSelect={goTo}
            />
          </View>
        )}
        <FocusFadeIn fadeKey={view === 'child' ? wall?.childId : view}>
          <ScrollView
            key={view === 'child' ? wall?.childId : view}
            contentContainerStyle={[s.content, { paddingBottom: capsule }]}
          >
            {content()}
          </ScrollView>
        </FocusFadeIn>
      </View>
    </View>
  );
}

/**
 * A swipe leads to the next or the previous person, and from the first one back to the page that
 * the user came from.
 */
function usePersonSwipes(people: Person[], selected: Person | null, goTo: (to: Person) => void) {
  const isFocused = useIsFocused();
  const navigation = useNavigation();
  // Is -1 while nobody is selected, or when the selected person isn't in the strip; `isFirst`
  // covers that too.
  const at = selected === null ? -1 : people.indexOf(selected);
  const isFirst = at <= 0;
  // The navigator's own back gesture works on the first person only. Elsewhere it would compete
  // with the swipe to the previous person.
  useEffect(() => navigation.setOptions({ gestureEnabled: isFirst }), [navigation, isFirst]);
  return useSwipeTabs({
    onNext: () => {
      if (at >= 0 && at < people.length - 1) goTo(people[at + 1]);
    },
    // The focus test keeps a swipe from leaving again when the page has already lost the focus.
    onPrev: () => {
      if (!isFirst) goTo(people[at - 1]);
      else if (isFocused) leave();
    },
  });
}

/**
 * Being barred comes before the kind of wall, so a barred user is never offered the family's
 * action.
 */
function useWallAction(isFamily: boolean, isBarred: boolean): void {
  const { common, milestones, analytics } = useStrings();
  const back = { label: common.back, icon: 'back', onPress: leave } as const;
  const contributions = {
    label: milestones.actionContrib,
    icon: 'next',
    onPress: () => router.push('/contributions' as Href),
  } as const;
  const unread = {
    label: analytics.actionUnread,
    icon: 'book',
    onPress: () => backToTabs(router, '/(tabs)?filter=unread'),
  } as const;
  usePageAction({
    key: 'milestones',
    ...(isBarred ? back : isFamily ? contributions : unread),
  });
}

const useStyles = themedStyles((c) => ({
  page: { flex: 1, backgroundColor: c.ground },
  head: { ...Column, paddingBottom: 12 },
  fill: { flex: 1 },
  strip: { ...Column, paddingBottom: 8 },
  content: { ...Column, flexGrow: 1, gap: Space.sectionGap, paddingTop: 6 },
}));
