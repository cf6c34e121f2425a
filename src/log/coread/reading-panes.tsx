/*
 * Frames what is shown during a reading: a scrolling pane of notes or words, with the elapsed time
 * and a switch floating over its lower end. The session holds the chosen pane; the switch and the
 * swipes just set it, and the pane, its slide and the thumb of the switch follow from the new
 * value. A wordless book has only notes, so swiping is disabled and the switch left out. The space
 * below the content and the places of the floating parts are fixed numbers that have to fit
 * together.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { Pressable, ScrollView, View } from 'react-native';
import Animated, {
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { asChosen } from '@/platform/as-chosen';
import { useCapsuleBaseBottom } from '@/ui/capsule';
import { Gradient } from '@/ui/gradient';
import { useSwipeTabs } from '@/ui/swipes';
import { Text } from '@/ui/text';
import { Column, Font, LIGHT, ON_DARK, Radius, themedStyles, useColors } from '@/ui/theme';
import { useLowWindow } from '@/ui/use-low-window';

import { NotesPane } from './notes/notes-pane';
import { type NoteSheets } from './notes/use-note-sheets';
import { type Pane, useSession } from './session';
import { elapsedText } from './timer';
import { type WordSheet } from './words/use-word-sheet';
import { WordsPane } from './words/words-pane';

const SHIFT = 26;
const FAINT = 0.35;
const COME = { duration: 170, easing: Easing.out(Easing.cubic) };
/** The pane fades towards its end, and has almost vanished behind the capsule. */
const FADE = Array.from({ length: 8 }, (_, band) => ((band + 1) / 8) * 0.9);
/**
 * Free space below the content, so that its last lines can be scrolled clear of what floats above
 * them. `CLOCK` is added while the elapsed time stands there.
 */
const BELOW = 190;
const CLOCK = 76;

/** What helps while the book is open: notes and cards, or words. */
export function ReadingPanes({ notes, words }: { notes: NoteSheets; words: WordSheet }) {
  const s = useStyles();
  const { immersive } = useColors();
  const { wordless, startedAt, pane: chosen, setPane } = useSession();
  // Overrides the choice without changing it in the session, so a wordless book shows notes even
  // if `words` is chosen there.
  const pane = wordless ? 'notes' : chosen;
  const swipes = useSwipeTabs({
    enabled: !wordless,
    // With two panes, each direction has a fixed target and needn't know the current one.
    onNext: () => setPane('words'),
    onPrev: () => setPane('notes'),
  });
  const isLow = useLowWindow();
  // 190 before the reading starts, 266 once the time is shown. In a low window it stays at 190,
  // because the time then moves down to the left and needs no extra height. The fade gets the same
  // height.
  const bottom = BELOW + (startedAt === null || isLow ? 0 : CLOCK);
  // The scroll view is keyed by pane, so a change mounts a new one at its top and doesn't carry
  // over the other's scroll position. `ComingIn` stands outside that key and stays mounted, which
  // lets it notice the change and animate it.
  return (
    <View style={s.fill} {...swipes}>
      <ComingIn pane={pane}>
        <ScrollView
          key={pane}
          showsVerticalScrollIndicator={false}
          contentContainerStyle={[s.content, { paddingBottom: bottom }]}
        >
          {pane === 'notes' ? <NotesPane sheets={notes} /> : <WordsPane sheet={words} />}
        </ScrollView>
      </ComingIn>
      <View style={[s.fade, { height: bottom }]}>
        <Gradient color={immersive} stops={FADE} />
      </View>
      {startedAt !== null && <ElapsedTime startedAt={startedAt} lifted={!wordless} />}
      {!wordless && <PaneSwitch pane={pane} onChoose={setPane} />}
    </View>
  );
}

/** Slides in the chosen pane: the words from the right, the notes from the left. */
function ComingIn({ pane, children }: { pane: Pane; children: ReactNode }) {
  const s = useStyles();
  const [shown, setShown] = useState(pane);
  const offset = useSharedValue(0);
  const opacity = useSharedValue(1);
  if (shown !== pane) setShown(pane);
  // Each value first jumps to its start and is then animated to rest, and the order matters: the
  // jump ends an animation still under way, so a quick change back starts afresh from the other
  // side. It runs on mounting too, so the first pane also slides in.
  useEffect(() => {
    offset.set(pane === 'words' ? SHIFT : -SHIFT);
    opacity.set(FAINT);
    offset.set(withTiming(0, COME));
    opacity.set(withTiming(1, COME));
  }, [pane, offset, opacity]);
  const style = useAnimatedStyle(() => ({
    opacity: opacity.get(),
    transform: [{ translateX: offset.get() }],
  }));
  return <Animated.View style={[s.fill, style]}>{children}</Animated.View>;
}

/**
 * How far above the capsule's base the time stands, with the switch on screen and without it.
 */
const CAPSULE_AND_SWITCH = 136;
const CAPSULE = 72;

function ElapsedTime({ startedAt, lifted }: { startedAt: number; lifted: boolean }) {
  const s = useStyles();
  const base = useCapsuleBaseBottom();
  const [text, setText] = useState(() => elapsedText(startedAt));
  // The text is worked out from `startedAt` at each tick and not counted up, so late ticks don't
  // add up to an error. The call before the interval spares a changed start from showing the old
  // time for up to a second, and the cleanup stops the previous interval.
  useEffect(() => {
    const look = () => setText(elapsedText(startedAt));
    look();
    const timer = setInterval(look, 1000);
    return () => clearInterval(timer);
  }, [startedAt]);
  const isLow = useLowWindow();
  // The low window is checked first and wins over the switch: the time then sits at the base
  // itself, at the left. Otherwise it is 136 up with the switch and 72 for a wordless book.
  const above = isLow ? 0 : lifted ? CAPSULE_AND_SWITCH : CAPSULE;
  return (
    <View style={[s.clock, { bottom: base + above }]}>
      <View style={[s.time, isLow && s.beside]}>
        <Text style={s.clockText}>{text}</Text>
      </View>
    </View>
  );
}

interface PaneSwitchProps {
  pane: Pane;
  onChoose: (pane: Pane) => void;
}

function PaneSwitch({ pane, onChoose }: PaneSwitchProps) {
  const s = useStyles();
  // An inset of 34 puts the switch 44 above the edge; without an inset, the minimum of 12 makes it
  // 22.
  const { bottom } = useSafeAreaInsets();
  const { coread: t } = useSession().t;
  // Filled in by the tabs as they are laid out, since their widths depend on the translated
  // labels. Both may report before the next render, so each update builds on the previous state;
  // otherwise one could drop the other. Until the chosen tab has reported, no thumb is drawn.
  const [places, setPlaces] = useState<Partial<Record<Pane, { x: number; width: number }>>>({});
  const place = places[pane];
  return (
    <View style={[s.switchRow, { bottom: Math.max(bottom, 12) + 10 }]}>
      <View style={s.switch}>
        {place && <Thumb {...place} />}
        {(['notes', 'words'] as const).map((one) => (
          <Pressable
            key={one}
            accessibilityRole="button"
            {...asChosen(one === pane)}
            onLayout={({ nativeEvent: { layout } }) =>
              setPlaces((was) => ({ ...was, [one]: { x: layout.x, width: layout.width } }))
            }
            onPress={() => onChoose(one)}
            style={s.item}
          >
            <Text style={[s.itemText, one === pane && s.chosenText]}>
              {one === 'notes' ? t.notesTab : t.wordsTab}
            </Text>
          </Pressable>
        ))}
      </View>
    </View>
  );
}

const GLIDE = { stiffness: 420, damping: 30, mass: 1 };

/**
 * Mounted only when a place is known, and its values start there, so it appears under the chosen
 * tab without gliding in from zero. Later changes move its position and width with the same
 * spring. The measured `x` already includes the padding of the switch, which is why the style has
 * `left: 0`.
 */
function Thumb({ x, width }: { x: number; width: number }) {
  const s = useStyles();
  const left = useSharedValue(x);
  const size = useSharedValue(width);
  useEffect(() => {
    left.set(withSpring(x, GLIDE));
    size.set(withSpring(width, GLIDE));
  }, [x, width, left, size]);
  const style = useAnimatedStyle(() => ({
    width: size.get(),
    transform: [{ translateX: left.get() }],
  }));
  return <Animated.View style={[s.thumb, style]} />;
}

/**
 * The fade and the time take no touches, and the row of the switch takes none outside the switch
 * itself, so the pane beneath can be scrolled and pressed there.
 */
const useStyles = themedStyles(() => ({
  fill: { flex: 1 },
  content: { ...Column, paddingTop: 8, gap: 26 },
  fade: { position: 'absolute', left: 0, right: 0, bottom: 0, pointerEvents: 'none' },
  clock: { position: 'absolute', left: 0, right: 0, pointerEvents: 'none' },
  time: { ...Column, alignItems: 'center' },
  beside: { alignItems: 'flex-start' },
  clockText: {
    fontFamily: Font.semibold,
    fontSize: 44,
    lineHeight: 54,
    fontVariant: ['tabular-nums'],
    color: ON_DARK.ink,
  },
  switchRow: {
    position: 'absolute',
    left: 0,
    right: 0,
    alignItems: 'center',
    pointerEvents: 'box-none',
  },
  switch: {
    flexDirection: 'row',
    padding: 4,
    borderRadius: Radius.pill,
    backgroundColor: ON_DARK.fill,
  },
  thumb: {
    position: 'absolute',
    top: 4,
    bottom: 4,
    left: 0,
    borderRadius: Radius.pill,
    // Not the accent colour, which belongs to the capsule right above.
    backgroundColor: ON_DARK.ink,
  },
  item: { height: 40, justifyContent: 'center', paddingHorizontal: 20 },
  itemText: { fontFamily: Font.medium, fontSize: 14, lineHeight: 19, color: ON_DARK.ink2 },
  chosenText: { fontFamily: Font.semibold, color: LIGHT.ink },
}));
