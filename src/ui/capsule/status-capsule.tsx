import { usePathname, useSegments } from 'expo-router';
import { useEffect, useState } from 'react';
import { useWindowDimensions, View } from 'react-native';
import { useAnimatedStyle } from 'react-native-reanimated';

import {
  type CapsuleState,
  forgetCapsuleLook,
  getCapsuleGlyph,
  getCapsuleHandoffLift,
  getCapsuleLabel,
  getCapsuleSeg,
  noticePresenting,
  noticeSettled,
  onInboxRequest,
  resolve,
  setCapsuleBadge,
  setCapsuleGlyph,
  setCapsuleHostHidden,
  setCapsuleLabel,
  setCapsuleSeg,
  setGuideArrowBlocked,
  takeCapsuleHandoffLift,
  useCapsule,
  yieldNotices,
} from '@/capsule';

import { useOverlayCount } from '../overlay';
import { useKeyboardHeight } from '../use-keyboard-height';
import { useStrings } from '../use-strings';
import { SegBadge } from './badges';
import { FloatingCapsule } from './floating-capsule';
import { useDeferred, useFrozen } from './hooks';
import { endFading, nextHosting, NOT_HOSTED, startFading } from './hosting';
import { MainPill, type PillStart } from './main-pill';
import { PILL_RADIUS, SETTLE_MS } from './motion';
import { useCapsuleTabLift } from './placement';
import { Presence } from './presence';
import {
  hasTaskPill,
  noticeLine,
  type PillLook,
  pillLook,
  plainRoute,
  wantsMainPill,
} from './scene';
import { Segment, useSplit } from './segment';
import { useCapsuleStyles } from './styles';
import { TaskPill, type TaskPillState, useTaskPillShape } from './task-pill';

/** Pages that have a capsule of their own, or none. */
const CAPSULE_FREE = new Set([
  'scan',
  'scan-away',
  'scan-box',
  'login',
  'kid-entry',
  'child-ready',
]);

/** A capsule that leaves deletes its text first, but never for longer than this. */
const LONGEST_LEAVING_MS = 700;

interface Ways {
  openInbox: () => void;
  openRoute: (route: string) => void;
}

/** The one capsule at the bottom of every ordinary screen; mounted once, over the pages. */
export function StatusCapsule({ inboxOpen, ...ways }: Ways & { inboxOpen: boolean }) {
  const area: string = useSegments()[0] ?? '';
  const isFree = CAPSULE_FREE.has(area);
  const wasFree = useDeferred(isFree, SETTLE_MS);
  const overlays = useOverlayCount();
  const wanted = !isFree && !wasFree && overlays === 0;

  const [before, setHosting] = useState(NOT_HOSTED);
  const hosting = nextHosting(before, { wanted, overlays });
  if (hosting !== before) setHosting(hosting);
  const { phase, turn, covered } = hosting;
  const stays = phase === 'shown';

  const live = useCapsule();
  const state = useFrozen(live, !stays);
  const tabLift = useCapsuleTabLift();
  const { mode, action } = resolve(state);
  const ownLift = (mode === 'action' && action?.lift) || 0;
  const lift = useFrozen(area === '(tabs)' && !inboxOpen ? tabLift : ownLift, !stays);

  const { openInbox } = ways;
  useEffect(() => onInboxRequest(openInbox), [openInbox]);
  useEffect(() => setCapsuleHostHidden(isFree), [isFree]);
  useEffect(() => {
    // Only the capsule of what covers this one may hand a lift back.
    if (phase === 'gone' && covered) takeCapsuleHandoffLift();
    if (phase !== 'leaving') return;
    setCapsuleSeg(null);
    const timer = setTimeout(() => setHosting(startFading), LONGEST_LEAVING_MS);
    return () => clearTimeout(timer);
  }, [phase, covered]);
  useGuideArrow(live, overlays);

  if (phase === 'gone') return null;
  return (
    <Hosted
      key={turn}
      state={state}
      lift={lift}
      leaving={!stays}
      fading={phase === 'fading'}
      returns={covered}
      onEmpty={() => setHosting(startFading)}
      onHidden={() => {
        setHosting(endFading);
        forgetCapsuleLook();
      }}
      {...ways}
    />
  );
}

function useGuideArrow(state: CapsuleState, overlays: number) {
  const { mode, notice, action } = resolve(state);
  const keyboard = useKeyboardHeight();
  const blocked = overlays > 0 || !!notice || !!action?.busy || mode === 'confirm' || keyboard > 0;
  useEffect(() => setGuideArrowBlocked(blocked), [blocked]);
}

interface HostedProps extends Ways {
  state: CapsuleState;
  lift: number;
  leaving: boolean;
  fading: boolean;
  /** Comes back from under a sheet. */
  returns: boolean;
  onEmpty: () => void;
  onHidden: () => void;
}

/** One stay on the screen, from coming to going. */
function Hosted({
  state,
  lift,
  leaving,
  fading,
  returns,
  openInbox,
  openRoute,
  onEmpty,
  onHidden,
}: HostedProps) {
  const s = useCapsuleStyles();
  const t = useStrings().capsule;
  const window = useWindowDimensions();
  const path = usePathname();

  const scene = resolve(state);
  const { mode, action, notice } = scene;
  const overAction = mode === 'action' && !!action;
  const wantsMain = wantsMainPill(scene);
  const hasTask = hasTaskPill(scene);
  const line = notice && noticeLine(notice, window.width, hasTask || overAction);

  const wantedLook = pillLook(scene, line?.text ?? '', t.inboxTitle);
  const look = useKeptLook(wantedLook, !wantsMain);

  const [handed] = useState(() =>
    returns && getCapsuleHandoffLift() !== null ? handedLook() : null,
  );
  const [segHeld, setSegHeld] = useState(handed?.seg ?? null);
  const [start, setStart] = useState<PillStart | null>(
    handed?.label && handed.glyph
      ? { text: handed.label, glyph: handed.glyph, tone: look.tone, spins: false }
      : null,
  );
  useEffect(() => {
    takeCapsuleHandoffLift();
    if (!handed) forgetCapsuleLook();
  }, [handed]);

  // Work that is done turns into the main pill in its place.
  const task = scene.task ?? state.tasks.find((one) => one.kind === 'busy' && !one.quiet) ?? null;
  const [vanished, setVanished] = useState(0);
  const takesOver = start?.spins ?? false;
  const mainThere = useDeferred(wantsMain, SETTLE_MS, takesOver);
  const pillState: TaskPillState = !hasTask ? 'hidden' : mainThere ? 'collapsed' : 'expanded';
  const runs = pillState === 'expanded' && task?.kind === 'busy' ? task.title : '';
  const [ran, setRan] = useState(runs);
  if (ran !== runs) {
    setRan(runs);
    if (ran && !hasTask && wantsMain && !leaving) {
      setVanished(vanished + 1);
      setStart({ text: ran, glyph: 'refresh', tone: 'dark', spins: true });
    }
  }

  const [said, setSaid] = useState('');
  const target = leaving || !mainThere ? '' : look.text;
  const rests = target !== '' && said === target;
  const settle = (text: string, glyph: typeof look.glyph) => {
    setSaid(text);
    setStart(null);
    setSegHeld(null);
    setCapsuleLabel(text);
    setCapsuleGlyph(glyph);
    setCapsuleBadge(mode === 'inbox' ? state.unseen : 0);
  };

  const noticeId = notice?.id;
  const presents = !!notice && !leaving && target === line?.text;
  useEffect(() => {
    if (noticeId === undefined || !presents) return;
    noticePresenting(noticeId);
    if (rests) noticeSettled(noticeId);
  }, [noticeId, presents, rests, target]);

  const [taskEmpty, setTaskEmpty] = useState(true);
  const isEmpty = said === '' && taskEmpty;
  useEffect(() => {
    if (leaving && isEmpty) onEmpty();
  });

  const aside = !overAction
    ? null
    : notice
      ? { label: t.dismissNotice, icon: 'close' as const, onPress: yieldNotices }
      : action.dismiss;
  const labelStands = rests || (leaving && said !== '' && !notice) || (!!segHeld && !notice);
  const dismissOpen = !!aside && mainThere && labelStands;
  const keptAside = useKept(aside);
  const dismiss = useSplit(dismissOpen, !!segHeld && !!aside);

  const unreadOpen =
    overAction && !notice && rests && state.unseen > 0 && !dismissOpen && pillState === 'hidden';
  const unread = useSplit(unreadOpen);
  const unseen = useFrozen(state.unseen, state.unseen === 0);

  const taskSeg = task?.kind === 'confirm' ? 'confirm' : 'busy';
  const seg = dismissOpen ? (aside.icon ?? 'close') : pillState === 'collapsed' ? taskSeg : null;
  useEffect(() => {
    if (!leaving) setCapsuleSeg(seg);
  }, [seg, leaving]);

  const shape = useTaskPillShape(pillState);
  const corners = useAnimatedStyle(() => {
    const beside = (1 - shape.form.get()) * Math.min(1, shape.size.get() / PILL_RADIUS);
    const joined = Math.min(1, dismiss.value.get() + unread.value.get() + beside);
    const radius = PILL_RADIUS * (1 - joined);
    return { borderTopRightRadius: radius, borderBottomRightRadius: radius };
  });

  const press = () => {
    if (notice) {
      const { route } = notice;
      if (route && plainRoute(route) !== plainRoute(path)) openRoute(route);
      else openInbox();
    } else if (!overAction) openInbox();
    else if (!action.busy && !action.dim) action.onPress();
  };

  return (
    <FloatingCapsule
      visible={!fading}
      enter={handed ? 'instant' : 'fade'}
      exit="fade"
      handoff={!!handed}
      lift={lift}
      pointerEvents={leaving ? 'none' : 'box-none'}
      onHidden={onHidden}
    >
      <View style={s.splitRow}>
        <Presence
          key={`main${vanished}`}
          visible={mainThere || said !== ''}
          instant={!!start}
          maxWidth={window.width - 40}
        >
          <MainPill
            look={look}
            target={target}
            start={start}
            spins={(!!action?.busy && !notice) || takesOver}
            dim={overAction && !notice && !!action.dim}
            labelWidth={line?.width ?? window.width - 120}
            counter={
              notice && notice.total > 1 && !leaving ? `${notice.index}/${notice.total}` : null
            }
            chevron={!!line?.chevron && rests}
            unseen={mode === 'inbox' && !notice && rests ? state.unseen : 0}
            corners={corners}
            onSettled={settle}
            onPress={press}
          />
        </Presence>
        <Segment
          split={dismiss}
          label={keptAside?.label ?? ''}
          icon={keptAside?.icon ?? 'close'}
          from={handed?.seg}
          onPress={() => aside?.onPress()}
          over={pillState === 'collapsed'}
          style={[s.pillAccent, s.segShadow]}
        />
        <Segment
          split={unread}
          label={t.unreadSeg(unseen)}
          icon="inbox"
          onPress={openInbox}
          style={[s.pillAccent, s.segShadow]}
          badge={<SegBadge text={unseen > 9 ? '9+' : String(unseen)} />}
        />
        <TaskPill
          key={`task${vanished}`}
          state={pillState}
          task={task}
          shape={shape}
          leaving={leaving}
          from={segHeld !== taskSeg ? segHeld : null}
          onPress={openInbox}
          onEmpty={setTaskEmpty}
        />
      </View>
    </FloatingCapsule>
  );
}

/** What the capsule of the sheet looked like. */
const handedLook = () => ({
  label: getCapsuleLabel(),
  glyph: getCapsuleGlyph(),
  seg: getCapsuleSeg(),
});

/** The last value there was. */
const useKept = <T,>(value: T): T => useFrozen(value, !value);

const useKeptLook = (look: PillLook, frozen: boolean): PillLook =>
  JSON.parse(useFrozen(JSON.stringify(look), frozen));
