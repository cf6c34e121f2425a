/*
 * Turns sideways drags into a row that slides left off two buttons and settles either open or
 * shut. `useSwipe` owns the gesture and the offset that the row's style follows; it keeps its
 * progress in plain variables, and only `revealed`, which mounts the buttons, is React state. The
 * keeper, shared by the rows of a list, holds the `close` of the row that took it last and calls
 * it when another takes over. It compares these functions by identity, so a row has to keep the
 * same `close` for life.
 */
import { type ReactNode, useState } from 'react';
import { PanResponder, Pressable, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withSpring } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';

import { useLatest } from '@/lib/use-latest';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

const BUTTON = 64;
const ACTIONS = 2 * BUTTON;
/**
 * Two buttons of 64 make 128, so a drag has to cover about 51 to change the row's state.
 */
const FAR_ENOUGH = 0.4 * ACTIONS;
const CLAIM = 6;
/**
 * Without the clamping, the spring could carry an opening row past the buttons and show a gap
 * beside them.
 */
const SLIDE = { stiffness: 300, damping: 34.6, mass: 1, overshootClamping: true };

/** Makes sure that at most one row is open. */
export function openRowKeeper() {
  let closeOpen: (() => void) | null = null;
  let isOpen = false;
  return {
    hasOpen: () => isOpen,
    /** Call it when a row opens or is dragged: any other open row closes. */
    take(close: () => void) {
      // The other row's `close` calls `closed`, which clears both variables, so the new entry has
      // to be set after it.
      if (closeOpen && closeOpen !== close) closeOpen();
      closeOpen = close;
    },
    opened: () => void (isOpen = true),
    closed(close: () => void) {
      // A row that has been replaced must not clear its successor's entry.
      if (closeOpen !== close) return;
      closeOpen = null;
      isOpen = false;
    },
  };
}

export type OpenRowKeeper = ReturnType<typeof openRowKeeper>;

interface SwipeableRowProps {
  keeper: OpenRowKeeper;
  /** Called when a drag begins and ends. The list must not scroll in between. */
  onDrag: (dragging: boolean) => void;
  onPress: () => void;
  onEdit: () => void;
  onDelete: () => void;
  children: ReactNode;
}

/** A row that slides aside to show its buttons: edit and delete. */
export function SwipeableRow(props: SwipeableRowProps) {
  const s = useStyles();
  const { common, logsPage: t } = useStrings();
  const { row, panHandlers, offset, revealed } = useSwipe(props);
  const style = useAnimatedStyle(() => ({ transform: [{ translateX: offset.get() }] }));
  const closeAnd = (act: () => void) => () => {
    row.close();
    act();
  };
  return (
    <View style={s.frame}>
      {revealed && (
        <View style={s.actions}>
          <Pressable
            accessibilityRole="button"
            onPress={closeAnd(props.onEdit)}
            style={[s.button, s.edit]}
          >
            <Text style={s.editText}>{t.editShort}</Text>
          </Pressable>
          <Pressable
            accessibilityRole="button"
            onPress={closeAnd(props.onDelete)}
            style={[s.button, s.delete]}
          >
            <Text style={s.deleteText}>{common.del}</Text>
          </Pressable>
        </View>
      )}
      <Animated.View {...panHandlers} style={style}>
        <Pressable accessibilityRole="button" onPress={() => row.press(props.onPress)}>
          {props.children}
        </Pressable>
      </Animated.View>
    </View>
  );
}

function useSwipe(props: SwipeableRowProps) {
  const latest = useLatest(props);
  const offset = useSharedValue(0);
  /** Whether the buttons are drawn: only for as long as they can be seen. */
  const [revealed, setRevealed] = useState(false);

  // Created once per row, so the handlers read the props through `latest`; using `props` directly
  // would freeze those of the first render.
  const [swipe] = useState(() => {
    let isOpen = false;
    let start = 0;
    let held = false;
    let dragged = false;
    // Runs after the closing spring. By then the row may be open or held again, and its buttons
    // have to stay.
    const hide = () => setRevealed(isOpen || held);
    const close = () => {
      isOpen = false;
      // An interrupted spring reports `finished` as false and hides nothing. The callback runs on
      // the UI thread, so `scheduleOnRN` takes the state change back to React's.
      offset.set(withSpring(0, SLIDE, (finished) => finished && scheduleOnRN(hide)));
      latest.current.keeper.closed(close);
    };
    const open = () => {
      isOpen = true;
      offset.set(withSpring(-ACTIONS, SLIDE));
      // `take` has to come before `opened`: closing another row resets the keeper's `isOpen`.
      latest.current.keeper.take(close);
      latest.current.keeper.opened();
    };
    const { panHandlers } = PanResponder.create({
      // Claims moves of more than 6 that go more sideways than up or down, which leaves taps and
      // scrolling alone. A move to the right counts only while some row is open, be it this one or
      // another that the grant then closes.
      onMoveShouldSetPanResponder: (_, { dx, dy }) =>
        Math.abs(dx) > CLAIM &&
        Math.abs(dx) > Math.abs(dy) &&
        (dx < 0 || latest.current.keeper.hasOpen()),
      onPanResponderTerminationRequest: () => false,
      onPanResponderGrant() {
        held = true;
        start = isOpen ? -ACTIONS : 0;
        if (!isOpen) latest.current.keeper.take(close);
        setRevealed(true);
        latest.current.onDrag(true);
      },
      // Stays between -128 and 0: an open row dragged by 30 stands at -98, a closed one dragged by
      // -200 at -128.
      onPanResponderMove: (_, { dx }) => offset.set(Math.min(0, Math.max(-ACTIONS, start + dx))),
      onPanResponderRelease(_, { dx }) {
        held = false;
        latest.current.onDrag(false);
        // After a drag with the mouse, browsers report a click, which `press` has to ignore.
        dragged = true;
        setTimeout(() => void (dragged = false), 0);
        // A closed row opens after -60 but not after -40; an open one stays open after 40 and
        // closes after 60.
        if (dx < -FAR_ENOUGH || (isOpen && dx < FAR_ENOUGH)) open();
        else close();
      },
      onPanResponderTerminate() {
        // A gesture that is taken away gets no release, so the list's scrolling has to be turned
        // on again here as well.
        held = false;
        latest.current.onDrag(false);
        close();
      },
    });
    const press = (act: () => void) => {
      if (dragged) return;
      if (isOpen) close();
      else act();
    };
    return { panHandlers, row: { close, press } };
  });
  return { ...swipe, offset, revealed };
}

const useStyles = themedStyles((c) => ({
  frame: { overflow: 'hidden' },
  actions: {
    position: 'absolute',
    top: 0,
    right: 0,
    bottom: 0,
    width: ACTIONS,
    flexDirection: 'row',
  },
  button: { width: BUTTON, alignItems: 'center', justifyContent: 'center' },
  edit: { backgroundColor: c.accent },
  delete: { backgroundColor: c.danger },
  editText: { fontFamily: Font.semibold, fontSize: 14, color: c.onAccent },
  deleteText: { fontFamily: Font.semibold, fontSize: 14, color: c.onDanger },
}));
