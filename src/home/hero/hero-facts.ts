/*
 * Turns access, sync flags and the week's progress into the texts, ring values and buttons of the
 * home tab's first page. `heroFacts` builds the whole set and leaves the line under the greeting
 * and the left pill to two helpers that read the same input. The time comes in as `now`, so the
 * texts depend on the input alone; routes are opened only when a button is pressed.
 */
import { type AccessRecord, isGrownUp } from '@/api/access';
import { todayMinutesHint, type WeekProgress } from '@/milestones/week-progress';
import { type Child } from '@/store/children';
import { type UiStrings } from '@/strings';
import { openRoute } from '@/ui/open-route';

import { type ShelfFlags } from '../facts/facts';
import { type ShelfHeroProps } from './shelf-hero';

interface HeroInput {
  t: UiStrings;
  now: Date;
  access: AccessRecord;
  flags: ShelfFlags;
  noChild: boolean;
  childUnknown: boolean;
  logsKnown: boolean;
  currentChild: Child | null;
  week: WeekProgress;
}

type HeroFacts = Pick<
  ShelfHeroProps,
  | 'dateLine'
  | 'greeting'
  | 'subline'
  | 'main'
  | 'weekLine'
  | 'weekDone'
  | 'weekTarget'
  | 'left'
  | 'extra'
  | 'settled'
  | 'preparing'
>;

function sublineOf({ t, now, access, flags, currentChild, ...input }: HeroInput): string {
  const { home } = t;
  const { unit, done, target, today } = input.week;
  // The order of these checks matters: stocking the shelf goes before anything about a child, and
  // a name is used only once `currentChild` is known to be there.
  if (flags.stockFirst) return home.stockFirstHint;
  // While the first sync may still prove the line wrong, its place stays empty.
  if (input.childUnknown || (access.hasChild && !input.logsKnown)) return ' ';
  if (!access.hasChild) return input.noChild || access.pending ? home.noChild : ' ';
  if (!currentChild) return ' ';
  const { name } = currentChild;
  // Reading beyond the target leaves 0, not a negative rest. With a target of 60 minutes and 45
  // done, 15 remain, and they go into the hint only if nothing has been read today.
  const remaining = Math.max(0, target - done);
  if (remaining === 0) return home.weekDone(name);
  if (unit === 'minutes') {
    return today > 0
      ? home.weekSoFarMinutes(name, done)
      : home.todayMinutes(name, todayMinutesHint(remaining, now));
  }
  return today > 0 ? home.weekSoFar(name, done) : home.tonightOne(name);
}

function leftPillOf({ t, access, flags }: HeroInput): HeroFacts['left'] {
  // This comes before `canLog`, so a child gets no pill here even with the right to log.
  if (access.isChild) return null;
  if (access.canLog) {
    // An empty shelf ends the choice: the pill for adding a child doesn't take this place.
    if (flags.shelfEmpty) return null;
    const onPress = () => openRoute('/scan?mode=checkin');
    return { icon: 'check', label: t.home.batchCheckin, onPress };
  }
  if (!flags.addsChild) return null;
  const onPress = () => openRoute('/(tabs)/settings?addChild=1');
  return { icon: 'plus', label: t.capsule.actionAddChild, onPress };
}

/** What the first page says and offers. */
export function heroFacts(input: HeroInput): HeroFacts {
  const { t, now, access, flags, week } = input;
  // Without a child there are no logs to wait for, so `settled` must not depend on them then.
  const waitsForLogs = access.hasChild && !input.logsKnown;
  const ring = week.unit === 'minutes' ? t.readPage.ringMinutes : t.readPage.ringCount;
  const title = access.canLog ? t.capsule.actionScanRead : t.capsule.actionScanIdentify;
  // `weekDone` stays 0 until the logs are known, so no blade is lit from a count that may still
  // change.
  return {
    dateLine: t.home.dateLine(now),
    greeting: t.home.greeting(now.getHours()),
    subline: sublineOf(input),
    main: {
      title: flags.stockFirst ? t.capsule.actionInventory : title,
      hint: t.home.scanHint,
      onPress: () => openRoute(flags.stockFirst ? '/scan?mode=inventory' : '/scan?mode=read'),
    },
    weekLine: access.hasChild ? ring(week.done, week.target) : null,
    weekDone: access.hasChild && input.logsKnown ? week.done : 0,
    weekTarget: week.target,
    left: leftPillOf(input),
    extra:
      flags.stockFirst && isGrownUp(access) && !flags.addsChild
        ? { label: t.home.importPill, onPress: () => openRoute('/import') }
        : null,
    settled: flags.countKnown && !input.childUnknown && !waitsForLogs,
    preparing: t.home.preparing,
  };
}
