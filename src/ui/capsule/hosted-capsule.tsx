import { usePathname } from 'expo-router';
import { useEffect, useState } from 'react';
import { useWindowDimensions, View } from 'react-native';
import { useAnimatedStyle } from 'react-native-reanimated';

import {
  type CapsuleGlyphName,
  type CapsuleState,
  forgetCapsuleLook,
  getCapsuleGlyph,
  getCapsuleHandoffLift,
  getCapsuleLabel,
  getCapsuleSeg,
  noticePresenting,
  noticeSettled,
  resolve,
  type SegIconName,
  setCapsuleBadge,
  setCapsuleGlyph,
  setCapsuleLabel,
  setCapsuleSeg,
  takeCapsuleHandoffLift,
  yieldNotices,
} from '@/capsule';

import { useStrings } from '../use-strings';
import { SegBadge } from './badges';
import { FloatingCapsule } from './floating-capsule';
import { useDeferred, useFrozen } from './hooks';
import { MainPill, type PillStart } from './main-pill';
import { PILL_RADIUS, SETTLE_MS } from './motion';
import { Presence } from './presence';
import {
  hasTaskPill,
  noticeLine,
  type PillLook,
  pillLook,
  plainRoute,
  wantsMainPill,
} from './scene';
import { Segment, type Split, useSplit } from './segment';
import { useCapsuleStyles } from './styles';
import { TaskPill, type TaskPillShape, type TaskPillState, useTaskPillShape } from './task-pill';

/** Where a tap may lead, which only the shell knows. */
export interface Ways {
  openInbox: () => void;
  openRoute: (route: string) => void;
}

interface HostedCapsuleProps extends Ways {
  state: CapsuleState;
  lift: number;
  leaving: boolean;
  fading: boolean;
  /** Comes back from under a sheet. */
  returns: boolean;
  onEmpty: () => void;
  onHidden: () => void;
}

/** One stay of the capsule on the screen, from coming to going. */
export function HostedCapsule({
  state,
  lift,
  leaving,
  fading,
  returns,
  openInbox,
  openRoute,
  onEmpty,
  onHidden,
}: HostedCapsuleProps) {
  const s = useCapsuleStyles();
  const t = useStrings().capsule;
  const window = useWindowDimensions();
  const path = usePathname();

  const scene = resolve(state);
  const { mode, notice } = scene;
  const action = mode === 'action' ? scene.action : null;
  const wantsMain = wantsMainPill(scene);
  const hasTask = hasTaskPill(scene);
  const line = notice && noticeLine(notice, window.width, hasTask || !!action);
  const look = useKeptLook(pillLook(scene, line?.text ?? '', t.inboxTitle), !wantsMain);

  // The pill begins with the look of the sheet's capsule, when there was one…
  const [handed] = useState(() => (returns ? handedLook() : null));
  const [handedSeg, setHandedSeg] = useState(handed?.seg ?? null);
  const [start, setStart] = useState<PillStart | null>(
    handed?.label && handed.glyph
      ? { text: handed.label, glyph: handed.glyph, tone: look.tone, spins: false }
      : null,
  );
  useEffect(() => {
    takeCapsuleHandoffLift();
    if (!handed) forgetCapsuleLook();
  }, [handed]);

  // …or with that of work that has just ended, whose place it takes.
  const takesOver = start?.spins ?? false;
  const mainThere = useDeferred(wantsMain, SETTLE_MS, takesOver);
  const task = scene.task ?? state.tasks.find((one) => one.kind === 'busy' && !one.quiet) ?? null;
  const taskState: TaskPillState = !hasTask ? 'hidden' : mainThere ? 'collapsed' : 'expanded';
  const runs = taskState === 'expanded' && task?.kind === 'busy' ? task.title : '';
  const [ran, setRan] = useState(runs);
  const [pills, setPills] = useState(0);
  if (ran !== runs) {
    setRan(runs);
    if (ran && !hasTask && wantsMain && !leaving) {
      setPills(pills + 1);
      setStart({ text: ran, glyph: 'refresh', tone: 'dark', spins: true });
    }
  }

  const [said, setSaid] = useState('');
  const target = leaving || !mainThere ? '' : look.text;
  const rests = target !== '' && said === target;
  const settle = (text: string, glyph: CapsuleGlyphName) => {
    setSaid(text);
    setStart(null);
    setHandedSeg(null);
    setCapsuleLabel(text);
    setCapsuleGlyph(glyph);
    setCapsuleBadge(mode === 'inbox' ? state.unseen : 0);
  };
  useNoticeTyping(notice && !leaving && target === line?.text ? notice.id : null, target, rests);

  const [taskEmpty, setTaskEmpty] = useState(true);
  const isEmpty = leaving && said === '' && taskEmpty;
  useEffect(() => {
    if (isEmpty) onEmpty();
  }, [isEmpty, onEmpty]);

  const aside =
    action && (notice ? { label: t.dismissNotice, onPress: yieldNotices } : action.dismiss);
  const asideIcon: SegIconName | null = aside ? ('icon' in aside && aside.icon) || 'close' : null;
  const asideStands = rests || (!notice && (!!handedSeg || (leaving && said !== '')));
  const dismiss = useSplit(!!aside && mainThere && asideStands, !!handedSeg && !!aside);
  const dismissLabel = useKept(aside?.label);
  const dismissIcon = useKept(asideIcon);

  const mayShowUnread = !!action && !notice && rests && !dismiss.open && taskState === 'hidden';
  const unread = useSplit(mayShowUnread && state.unseen > 0);
  const unseen = useKept(state.unseen);

  const taskSeg = task?.kind === 'confirm' ? 'confirm' : 'busy';
  const seg = dismiss.open ? asideIcon : taskState === 'collapsed' ? taskSeg : null;
  useEffect(() => {
    if (!leaving) setCapsuleSeg(seg);
  }, [seg, leaving]);

  const shape = useTaskPillShape(taskState);
  const corners = useJoinedCorners(dismiss, unread, shape);

  const press = () => {
    const route = notice?.route;
    if (route && plainRoute(route) !== plainRoute(path)) openRoute(route);
    else if (notice || !action) openInbox();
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
      <View pointerEvents="box-none" style={s.splitRow}>
        <Presence
          key={`main${pills}`}
          visible={mainThere || said !== ''}
          instant={!!start}
          maxWidth={window.width - 40}
        >
          <MainPill
            look={look}
            target={target}
            start={start}
            spins={(!!action?.busy && !notice) || takesOver}
            dim={!notice && !!action?.dim}
            labelWidth={line?.width ?? window.width - 120}
            counter={
              notice && notice.total > 1 && !leaving ? `${notice.index}/${notice.total}` : ''
            }
            chevron={!!line?.chevron && rests}
            unseen={mode === 'inbox' && rests ? state.unseen : 0}
            corners={corners}
            onSettled={settle}
            onPress={press}
          />
        </Presence>
        <Segment
          split={dismiss}
          label={dismissLabel ?? ''}
          icon={dismissIcon ?? 'close'}
          from={handed?.seg}
          onPress={() => aside?.onPress()}
          over={taskState === 'collapsed'}
          style={s.pillAccent}
        />
        <Segment
          split={unread}
          label={t.unreadSeg(unseen)}
          icon="inbox"
          onPress={openInbox}
          style={s.pillAccent}
          badge={<SegBadge text={unseen > 9 ? '9+' : String(unseen)} />}
        />
        <TaskPill
          key={`task${pills}`}
          state={taskState}
          task={task}
          shape={shape}
          leaving={leaving}
          from={handedSeg !== taskSeg ? handedSeg : null}
          onPress={openInbox}
          onEmpty={setTaskEmpty}
        />
      </View>
    </FloatingCapsule>
  );
}

/** What the capsule of the sheet looked like; none when the sheet had no capsule. */
const handedLook = () =>
  getCapsuleHandoffLift() === null
    ? null
    : { label: getCapsuleLabel(), glyph: getCapsuleGlyph(), seg: getCapsuleSeg() };

/** The last value there was, for what is still seen while it goes. */
const useKept = <T,>(value: T): T => useFrozen(value, !value);

const useKeptLook = ({ text, glyph, tone }: PillLook, frozen: boolean): PillLook => ({
  text: useFrozen(text, frozen),
  glyph: useFrozen(glyph, frozen),
  tone: useFrozen(tone, frozen),
});

/** Tells the store how far the notice's line is typed: its time runs from there. */
function useNoticeTyping(id: number | null, line: string, rests: boolean) {
  useEffect(() => {
    if (id === null) return;
    noticePresenting(id);
    if (rests) noticeSettled(id);
  }, [id, line, rests]);
}

/** The pill is square on the side where something joins it. */
const useJoinedCorners = (
  { value: dismiss }: Split,
  { value: unread }: Split,
  { size, form }: TaskPillShape,
) =>
  useAnimatedStyle(() => {
    const task = (1 - form.get()) * Math.min(1, size.get() / PILL_RADIUS);
    const joined = Math.min(1, dismiss.get() + unread.get() + task);
    const radius = PILL_RADIUS * (1 - joined);
    return { borderTopRightRadius: radius, borderBottomRightRadius: radius };
  });
