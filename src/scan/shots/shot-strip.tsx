/*
 * Draws a horizontal row of cards for the photos of a visit, led by a fixed card with the number
 * of settled ones once that is above zero. The component holds no state: it renders the list it is
 * given, and a tap passes the shot back through `onOpen`. `useFollowNewest` watches the same list
 * and scrolls to the end when an unknown shot stands last. Its memory is in refs, so following
 * causes no extra render.
 */
import { useEffect, useRef } from 'react';
import { Pressable, ScrollView, StyleSheet, View } from 'react-native';

import { IconCheck } from '@/ui/icons';
import { Image } from '@/ui/image';
import { Text } from '@/ui/text';
import { Font, hexA, LIGHT, themedStyles, useColors, WHITE, whiteA } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { STRIP } from '../camera/sizes';
import { needsUser, type ScanShot, shotLabel } from '../visit/shot';

const { side: SIDE, gap: GAP, chip: CHIP } = STRIP;
const SETTLE_MS = 80;

interface ShotStripProps {
  /**
   * Newest last, since following looks only at the last entry. Ids must be unique, as they are the
   * cards' keys.
   */
  shots: ScanShot[];
  /** How many settled shots have left the strip. */
  doneCount?: number;
  onOpen: (shot: ScanShot) => void;
}

/** The photographed covers and unknown barcodes of this visit, each with what has become of it. */
export function ShotStrip({ shots, doneCount = 0, onOpen }: ShotStripProps) {
  const { scan: t } = useStrings();
  const c = useColors();
  const s = useStyles();
  const strip = useFollowNewest(shots);
  return (
    <View style={s.strip}>
      {doneCount > 0 && (
        <View
          accessible
          accessibilityLabel={`${t.shotsDone}: ${doneCount}`}
          style={[s.chip, s.done]}
        >
          <View style={s.doneCount}>
            <IconCheck size={14} strokeWidth={3} color={c.scanLine} />
            <Text style={s.count}>{doneCount}</Text>
          </View>
          <Text numberOfLines={1} style={s.label}>
            {t.shotsDone}
          </Text>
        </View>
      )}
      <ScrollView
        {...strip}
        horizontal
        showsHorizontalScrollIndicator={false}
        contentContainerStyle={[s.row, { paddingLeft: doneCount > 0 ? GAP : SIDE }]}
      >
        {shots.map((shot) => (
          <Pressable
            key={shot.id}
            accessibilityRole="button"
            onPress={() => onOpen(shot)}
            style={[s.chip, needsUser(shot) && s.attention]}
          >
            <View style={s.picture}>
              {shot.uri && (
                <Image
                  source={{ uri: shot.uri }}
                  contentFit="cover"
                  transition={0}
                  style={StyleSheet.absoluteFill}
                />
              )}
            </View>
            <Text numberOfLines={2} style={[s.label, needsUser(shot) && s.attentionLabel]}>
              {shotLabel(shot, t)}
            </Text>
          </Pressable>
        ))}
      </ScrollView>
    </View>
  );
}

/** Brings a new shot into view, once: neither a change nor a removal moves the strip. */
function useFollowNewest(shots: ScanShot[]) {
  const view = useRef<ScrollView>(null);
  // Ids are never taken out: a shot that `settling` removes and puts back after a failed choice is
  // still known, so it doesn't move the strip.
  const known = useRef(new Set<string>());
  const isDue = useRef(false);
  // The timer and the size change both call this; whichever comes first clears the flag, so the
  // other does nothing.
  const scroll = () => {
    if (!isDue.current) return;
    isDue.current = false;
    view.current?.scrollToEnd({ animated: true });
  };
  useEffect(() => {
    const newest = shots.at(-1);
    // With a and b known, [a, b, c] sets the flag; when c goes, b is last and known, so nothing
    // moves.
    if (newest && !known.current.has(newest.id)) isDue.current = true;
    for (const { id } of shots) known.current.add(id);
    // A size change that came before this effect found no flag, so the timer scrolls instead.
    // Another change of the list within 80 ms cancels the timer, but the flag stays set for the
    // next one.
    const timer = setTimeout(scroll, SETTLE_MS);
    return () => clearTimeout(timer);
  }, [shots]);
  return { ref: view, onContentSizeChange: scroll };
}

/**
 * The transparent border of `chip` keeps its 1.5 free, so a card doesn't change size when
 * `attention` colours it.
 */
const useStyles = themedStyles((c) => ({
  strip: { flexDirection: 'row', alignItems: 'center' },
  row: { gap: GAP, paddingRight: SIDE },
  done: { marginLeft: SIDE },
  doneCount: { height: 38, flexDirection: 'row', alignItems: 'center', gap: 4 },
  count: {
    fontFamily: Font.bold,
    fontSize: 20,
    lineHeight: 26,
    color: WHITE,
    fontVariant: ['tabular-nums'],
  },
  chip: {
    width: CHIP,
    alignItems: 'center',
    gap: 4,
    paddingVertical: 6,
    borderRadius: 12,
    borderWidth: 1.5,
    borderColor: 'transparent',
    // The chip may lie over the camera's picture, which may be bright.
    backgroundColor: hexA(LIGHT.immersive, 0.74),
  },
  attention: { borderColor: c.accent },
  picture: {
    width: 56,
    height: 38,
    overflow: 'hidden',
    borderRadius: 7,
    backgroundColor: whiteA(0.16),
  },
  label: {
    textAlign: 'center',
    fontFamily: Font.medium,
    fontSize: 10,
    lineHeight: 14,
    color: whiteA(0.85),
  },
  attentionLabel: { color: c.accent },
}));
