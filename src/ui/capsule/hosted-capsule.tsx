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
  setCapsuleBadge,
  setCapsuleGlyph,
  setCapsuleLabel,
  setCapsuleSeg,
  takeCapsuleHandoffLift,
  yieldNotices,
} from '@/capsule';
import { useLatest } from '@/lib/use-latest';

import { useStrings } from '../use-strings';
import { SegBadge } from './badges';
import { lineRoom } from './fit-one-line';
import { FloatingCapsule } from './floating-capsule';
import { MainPill } from './main-pill';
import { PILL_RADIUS, SETTLE_MS } from './motion';
import { Presence } from './presence';
import { hasTaskPill, noticeLine, pillLook, plainRoute, wantsMainPill } from './scene';
import { Segment, type Split, useSplit } from './segment';
import { beginStay, drawnOf, followMain, nextStay, settle, type Stay, type Wanted } from './stay';
import { useCapsuleStyles } from './styles';
import { TaskPill, type TaskPillShape, useTaskPillShape } from './task-pill';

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
  const hasTask = hasTaskPill(scene);
  const line = notice && noticeLine(notice, window.width, hasTask || !!action);
  const task = scene.task ?? state.tasks.find((one) => one.kind === 'busy' && !one.quiet) ?? null;
  const aside =
    action && (notice ? { label: t.dismissNotice, onPress: yieldNotices } : action.dismiss);
  const wanted: Wanted = {
    main: wantsMainPill(scene) ? pillLook(scene, line?.text ?? '', t.inboxTitle) : null,
    about: notice ? 'notice' : action ? 'action' : 'inbox',
    task: hasTask ? task : null,
    aside: aside ? { label: aside.label, icon: ('icon' in aside && aside.icon) || 'close' } : null,
    unseen: state.unseen,
    leaving,
  };

  // The capsule of a sheet hands its look on.
  const [handed] = useState(() => (returns ? handedLook() : null));
  useEffect(() => {
    takeCapsuleHandoffLift();
    if (!handed) forgetCapsuleLook();
  }, [handed]);
  const { stay, setStay } = useStay(wanted, handed);
  const { start, said } = stay;
  const drawn = drawnOf(stay, wanted);
  const { target, rests, taskState, seg, isEmpty } = drawn;

  const typed = (text: string, glyph: CapsuleGlyphName) => {
    setStay((now) => settle(now, text));
    setCapsuleLabel(text);
    setCapsuleGlyph(glyph);
    setCapsuleBadge(mode === 'inbox' ? state.unseen : 0);
  };
  useNoticeTyping(notice && !leaving && target === line?.text ? notice.id : null, target, rests);
  useEffect(() => {
    if (isEmpty) onEmpty();
  }, [isEmpty, onEmpty]);
  useEffect(() => {
    if (!leaving) setCapsuleSeg(seg);
  }, [seg, leaving]);

  const dismiss = useSplit(drawn.asideOpen, !!stay.handedSeg && !!aside);
  const unread = useSplit(drawn.unreadOpen);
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
          key={`main${stay.turn}`}
          visible={stay.main || said !== ''}
          instant={!!start}
          maxWidth={window.width - 40}
        >
          <MainPill
            look={stay.look}
            name={notice?.title}
            target={target}
            start={start}
            spins={(!!action?.busy && !notice) || !!start?.spins}
            dim={!notice && !!action?.dim}
            labelWidth={line?.width ?? window.width - 120}
            room={line ? undefined : lineRoom(window.width, hasTask || !!aside)}
            counter={
              notice && notice.total > 1 && !leaving ? `${notice.index}/${notice.total}` : ''
            }
            chevron={!!line?.chevron && rests}
            unseen={mode === 'inbox' && rests ? state.unseen : 0}
            corners={corners}
            onSettled={typed}
            onPress={press}
          />
        </Presence>
        <Segment
          split={dismiss}
          label={stay.aside.label}
          icon={stay.aside.icon}
          from={handed?.seg}
          onPress={() => aside?.onPress()}
          over={taskState === 'collapsed'}
          style={s.pillAccent}
        />
        <Segment
          split={unread}
          label={t.unreadSeg(stay.unseen)}
          icon="inbox"
          onPress={openInbox}
          style={s.pillAccent}
          badge={<SegBadge text={stay.unseen > 9 ? '9+' : String(stay.unseen)} />}
        />
        <TaskPill
          key={`task${stay.turn}`}
          state={taskState}
          task={task}
          shape={shape}
          leaving={leaving}
          from={stay.handedSeg !== drawn.taskSeg ? stay.handedSeg : null}
          onPress={openInbox}
          onEmpty={(taskSaysNothing) => setStay((now) => ({ ...now, taskSaysNothing }))}
        />
      </View>
    </FloatingCapsule>
  );
}

type Handed = ReturnType<typeof handedLook>;

/** What the capsule of the sheet looked like; none when the sheet had no capsule. */
const handedLook = () =>
  getCapsuleHandoffLift() === null
    ? null
    : { label: getCapsuleLabel(), glyph: getCapsuleGlyph(), seg: getCapsuleSeg() };

function useStay(wanted: Wanted, handed: Handed) {
  const [last, setStay] = useState<Stay>(() => {
    const tone = wanted.main?.tone ?? 'dark';
    const { label: text, glyph, seg = null } = handed ?? {};
    return beginStay(wanted, {
      start: text && glyph ? { text, glyph, tone, spins: false } : null,
      seg,
    });
  });
  const stay = nextStay(last, wanted);
  if (stay !== last) setStay(stay);

  const latest = useLatest(wanted);
  const wantsMain = !!wanted.main;
  useEffect(() => {
    const follow = () => setStay((now) => followMain(now, latest.current));
    const timer = setTimeout(follow, SETTLE_MS);
    return () => clearTimeout(timer);
  }, [wantsMain, latest]);
  return { stay, setStay };
}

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
