/*
 * Draws one line of a list of volumes and holds no state of its own. The wide left part shows
 * number, title and marks and reports a tap through onPress; a missing volume can also get a
 * button that calls onShelve. What has been read is looked up in stats by the volume's id, and the
 * two flags from the caller decide how that is worded. Texts and colours come from hooks.
 */
import { Pressable, View } from 'react-native';

import { chainEnd } from '@/places/place-path';
import { IconCheck, IconMapPin, IconPlus } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { type VolumeItem, type VolumeStats } from './plan-volumes';

interface VolRowProps {
  it: VolumeItem;
  /** The first row has no line above it. */
  first: boolean;
  /**
   * Looked up by volume id. Without an entry the row shows neither a page nor the check mark,
   * whatever inProgress says.
   */
  stats: VolumeStats;
  isNext: boolean;
  /**
   * Chooses between the two marks for a volume that has an entry in stats: its page, with 0 if
   * none is recorded, or the check mark.
   */
  inProgress: boolean;
  onPress: () => void;
  /**
   * The button needs both this handler and a missing volume, so a caller may pass it for every
   * row.
   */
  onShelve?: () => void;
}

/** One volume: whether it is at home, where it stands, and whether it was read. */
export function VolRow({ it, first, stats, isNext, inProgress, onPress, onShelve }: VolRowProps) {
  const s = useStyles();
  const c = useColors();
  const t = useStrings();
  const state = stats.get(it.id);
  // Keyed by the values of it.away. A missing volume without such a value gets the general text
  // instead: 'lost' shows awayReasonLost, no value shows setVolumeNotOnShelf.
  const reasons = {
    returned: t.awayReasonReturned,
    given: t.awayReasonGiven,
    lost: t.awayReasonLost,
  };
  // The add button stands beside the main Pressable and not inside it, so that a screen reader can
  // reach both. Its label carries the title, because the visible text is the same on every row.
  // With hitSlop its touch height is 28 + 8 + 8 = 44.
  return (
    <View style={[s.row, !first && s.line]}>
      <Pressable
        accessibilityRole="button"
        onPress={onPress}
        style={({ pressed }) => [s.main, pressed && s.pressed]}
      >
        <Text style={[s.no, it.missing && s.faint]}>{it.no ?? '·'}</Text>
        <Text
          numberOfLines={1}
          style={[s.title, it.missing && s.muted, it.placeholder && s.unknown]}
        >
          {it.title}
        </Text>
        {isNext && <Text style={[s.chip, s.nextChip]}>{t.setVolumeNext}</Text>}
        {it.missing && (
          <Text style={s.chip}>{it.away ? reasons[it.away] : t.setVolumeNotOnShelf}</Text>
        )}
        {it.place && (
          <View style={s.place}>
            <IconMapPin size={11} color={c.ink3} />
            <Text numberOfLines={1} style={s.placeName}>
              {chainEnd(it.place, t)}
            </Text>
          </View>
        )}
        {state &&
          (inProgress ? (
            <Text style={[s.chip, s.nextChip]}>{t.setVolumeAtPage(state.page ?? 0)}</Text>
          ) : (
            <View style={s.read}>
              <IconCheck size={13} strokeWidth={2.4} color={c.success} />
              <Text style={s.readText}>{t.setVolumeRead}</Text>
            </View>
          ))}
      </Pressable>
      {it.missing && onShelve && (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={`${t.setVolumeAdd}, ${it.title}`}
          hitSlop={8}
          onPress={onShelve}
          style={s.add}
        >
          <IconPlus size={12} strokeWidth={2.4} color={c.accentText} />
          <Text style={s.addText}>{t.setVolumeAdd}</Text>
        </Pressable>
      )}
    </View>
  );
}

/**
 * Later styles in an array win, so a title that is both missing and a placeholder takes the colour
 * of unknown, not of muted. The fixed width of no and its tabular digits keep the titles aligned.
 * The chip needs overflow hidden because iOS otherwise doesn't round the background of a Text.
 */
const useStyles = themedStyles((c) => ({
  row: { minHeight: 46, flexDirection: 'row', alignItems: 'center', gap: 8 },
  line: { borderTopWidth: 1, borderTopColor: c.line },
  main: {
    flex: 1,
    minWidth: 0,
    minHeight: 46,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
  },
  pressed: { opacity: 0.6 },
  no: {
    width: 22,
    textAlign: 'center',
    fontFamily: Font.semibold,
    fontSize: 13,
    lineHeight: 18,
    fontVariant: ['tabular-nums'],
    color: c.ink3,
  },
  faint: { color: c.dotOff },
  title: {
    flex: 1,
    minWidth: 60,
    fontFamily: Font.medium,
    fontSize: 14,
    lineHeight: 20,
    color: c.ink,
  },
  muted: { color: c.ink3 },
  unknown: { color: c.inkFaint },
  chip: {
    paddingVertical: 2,
    paddingHorizontal: 7,
    borderRadius: 7,
    overflow: 'hidden',
    fontFamily: Font.medium,
    fontSize: 11,
    lineHeight: 15,
    color: c.inkMid,
    backgroundColor: c.chipSoft,
  },
  nextChip: { color: c.tintInk, backgroundColor: c.tint },
  place: { maxWidth: 110, flexDirection: 'row', alignItems: 'center', gap: 2 },
  placeName: {
    flexShrink: 1,
    fontFamily: Font.regular,
    fontSize: 11,
    lineHeight: 15,
    color: c.ink3,
  },
  read: { flexDirection: 'row', alignItems: 'center', gap: 3 },
  readText: { fontFamily: Font.medium, fontSize: 11, lineHeight: 15, color: c.success },
  add: {
    height: 28,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 3,
    paddingHorizontal: 9,
    borderRadius: Radius.pill,
    backgroundColor: c.tint,
  },
  addText: { fontFamily: Font.semibold, fontSize: 12, lineHeight: 16, color: c.tintInk },
}));
