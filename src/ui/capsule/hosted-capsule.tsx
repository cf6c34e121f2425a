import { usePathname } from 'expo-router';
import { useEffect } from 'react';
import { View } from 'react-native';
import { useAnimatedStyle } from 'react-native-reanimated';

import {
  type CapsuleState,
  getCapsuleState,
  noticePresenting,
  noticeSettled,
  setCapsuleBadge,
  setCapsuleGlyph,
  setCapsuleLabel,
  setCapsuleSeg,
} from '@/capsule';

import { useColumn } from '../use-column';
import { useStrings } from '../use-strings';
import { SegBadge } from './badges';
import { FloatingCapsule } from './floating-capsule';
import { MainPill } from './main-pill';
import { PILL_RADIUS } from './motion';
import { useSeenNotice } from './hooks';
import { Presence } from './presence';
import { sceneOf } from './scene';
import { Segment, type Split, useSplit } from './segment';
import { drawnOf, settle } from './stay';
import { useCapsuleStyles } from './styles';
import { tapAside, tapMain, type Ways } from './taps';
import { TaskPill, type TaskPillShape, useTaskPillShape } from './task-pill';
import { useStay } from './use-stay';

interface HostedCapsuleProps extends Ways {
  state: CapsuleState;
  lift: number;
  /** The capsule goes: it deletes its texts, and then fades. */
  leaving: boolean;
  fading: boolean;
  /** The capsule comes back after a sheet has covered it. */
  returns: boolean;
  /** Called when the leaving capsule has deleted its texts. */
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
  const { width } = useColumn();
  const path = usePathname();

  const around = { t, width, leaving };
  const scene = sceneOf(state, around);
  const { stay, setStay, handed } = useStay(scene, returns);
  const drawn = drawnOf(stay, scene);
  const { target, rests, seg, isEmpty } = drawn;
  const [seen, setSeen] = useSeenNotice(state.notice);
  const button = { ...state, notice: seen };
  const { name, text } = sceneOf(button, around).main ?? stay.look;

  useNoticeTyping(target && state.notice ? state.notice.id : null, target, rests);
  useEffect(() => {
    if (isEmpty) onEmpty();
  }, [isEmpty, onEmpty]);
  useEffect(() => {
    if (!leaving) setCapsuleSeg(seg);
  }, [seg, leaving]);

  const aside = useSplit(drawn.asideOpen, !!stay.handedSeg && !!scene.aside);
  const unread = useSplit(drawn.unreadOpen);
  const shape = useTaskPillShape(drawn.taskState);
  const corners = useJoinedCorners(aside, unread, shape);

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
          visible={drawn.mainOpen}
          instant={!!stay.start}
          maxWidth={width - 40}
        >
          <MainPill
            name={name ?? text}
            look={stay.look}
            start={stay.start}
            target={target}
            rests={rests}
            corners={corners}
            onSettled={(text) => {
              setStay((now) => settle(now, text));
              setCapsuleLabel(text);
              setCapsuleGlyph(stay.look.glyph);
              setCapsuleBadge(stay.look.unseen);
            }}
            onPress={(tap) => tapMain(button, path, { openInbox, openRoute }, tap)}
          />
        </Presence>
        <Segment
          split={aside}
          label={stay.aside.label}
          icon={stay.aside.icon}
          from={handed?.seg}
          onPress={(tap) => {
            tapAside(state, tap);
            // The user has closed the notice, and may press the page's action at once.
            setSeen(getCapsuleState().notice);
          }}
          over={drawn.taskState === 'collapsed'}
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
          state={drawn.taskState}
          task={scene.task}
          shape={shape}
          leaving={leaving}
          from={drawn.taskFrom}
          onPress={openInbox}
          onEmptyChange={(taskSaysNothing) => setStay((now) => ({ ...now, taskSaysNothing }))}
        />
      </View>
    </FloatingCapsule>
  );
}

/**
 * Reports when the notice's line begins to be typed, and when it is fully there. Only then does the
 * time begin for which the notice stays.
 */
function useNoticeTyping(id: number | null, line: string, rests: boolean) {
  useEffect(() => {
    if (id === null) return;
    noticePresenting(id);
    if (rests) noticeSettled(id);
  }, [id, line, rests]);
  // When a sheet covers the capsule, nobody types the line to its end, and what the sheet has to
  // say would wait for that.
  useEffect(() => (id === null ? undefined : () => noticeSettled(id)), [id]);
}

/** The pill is square on the side where something joins it. */
const useJoinedCorners = (
  { value: aside }: Split,
  { value: unread }: Split,
  { size, form }: TaskPillShape,
) =>
  useAnimatedStyle(() => {
    const task = (1 - form.get()) * Math.min(1, size.get() / PILL_RADIUS);
    const joined = Math.min(1, aside.get() + unread.get() + task);
    const radius = PILL_RADIUS * (1 - joined);
    return { borderTopRightRadius: radius, borderBottomRightRadius: radius };
  });
