/*
 * Puts together the choice of volumes: a heading, a body that is a grid or a searchable list
 * depending on the size of the set, and a foot that names what is picked. It holds no state. Picks
 * come in as props, taps go out through `onToggle`, and heading, body and foot all follow from the
 * same `picks`.
 */
import { Pressable, View } from 'react-native';

import { IconCamera } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { VolumeGrid } from './volume-grid';
import { VolumeList } from './volume-list';
import { lastRead, volumeName, type Volume, type VolumeReads } from './volume-names';

/** Up to so many volumes are shown as a grid. A larger set is a list that can be searched. */
export const VOLUME_GRID_MAX = 12;

interface VolumePickerProps {
  volumes: Volume[];
  reads: VolumeReads;
  /** In the order in which they were picked. */
  picks: string[];
  /** The caller decides what a tap does to `picks`. */
  onToggle: (volumeId: string) => void;
  /**
   * Without this there is no camera link beside the heading.
   */
  onShootCover?: () => void;
  /** The volume that the last cover photo showed. */
  recognizedId?: string | null;
  /** The caller lets only one be picked. */
  single?: boolean;
  /**
   * Takes the place of the usual question. The count of picks is still added after it.
   */
  heading?: string;
}

/** Asks which volume of a set is meant, or which ones. Stands in a bottom sheet. */
export function VolumePicker({
  volumes,
  reads,
  picks,
  onToggle,
  onShootCover,
  recognizedId = null,
  single = false,
  heading,
}: VolumePickerProps) {
  const { scan: t } = useStrings();
  const c = useColors();
  const s = useStyles();
  // 12 volumes still make a grid, 13 make a list.
  const isGrid = volumes.length <= VOLUME_GRID_MAX;
  const Body = isGrid ? VolumeGrid : VolumeList;
  // The hint in the foot appears only with the grid, and only if several may be picked. It goes
  // once two are picked, which is when the heading begins to show the count.
  return (
    <View>
      <View style={s.head}>
        <Text accessibilityRole="header" style={s.heading}>
          {heading ?? t.whichVolume}
          {picks.length > 1 && <Text style={s.count}>{`  ${t.volSelected(picks.length)}`}</Text>}
        </Text>
        {onShootCover && (
          <Pressable accessibilityRole="button" hitSlop={8} onPress={onShootCover} style={s.link}>
            <IconCamera size={15} color={c.accentText} />
            <Text style={s.linkText}>{t.volShootLink}</Text>
          </Pressable>
        )}
      </View>
      <Body volumes={volumes} reads={reads} picks={picks} onToggle={onToggle} />
      <View style={s.foot}>
        <PickedNames volumes={volumes} reads={reads} picks={picks} recognizedId={recognizedId} />
        {isGrid && !single && picks.length <= 1 && <Text style={s.hint}>{t.volMultiHint}</Text>}
      </View>
    </View>
  );
}

type PickedNamesProps = Pick<VolumePickerProps, 'volumes' | 'reads' | 'picks' | 'recognizedId'>;

/**
 * Names the picked volumes in the foot. A single one may also get a tag that tells why it is
 * likely the right one.
 */
function PickedNames({ volumes, reads, picks, recognizedId }: PickedNamesProps) {
  const { scan: t } = useStrings();
  const s = useStyles();
  // Going through `picks` rather than `volumes` keeps the order of picking. An id that isn't in
  // the set yields an empty array, which `flatMap` drops.
  const picked = picks.flatMap((id) => volumes.find((volume) => volume.id === id) ?? []);
  const [only, another] = picked;
  // Covers both none and several. With none the text is empty but still fills the row, so the hint
  // stays at the far side.
  if (!only || another) {
    return (
      <Text numberOfLines={2} style={s.names}>
        {picked.map((volume) => volumeName(volume, t)).join(' · ')}
      </Text>
    );
  }
  // At most one tag is shown, and the photo comes first: a volume that was both recognized and
  // read last is tagged as recognized. If neither holds, `tag` is false and nothing follows the
  // name.
  const tag =
    (only.id === recognizedId && t.volRecognized) || (only.id === lastRead(reads) && t.volLastRead);
  return (
    <Text numberOfLines={1} style={s.names}>
      {volumeName(only, t)}
      {tag && <Text style={s.tag}>{` · ${tag}`}</Text>}
    </Text>
  );
}

const useStyles = themedStyles((c) => ({
  head: { flexDirection: 'row', alignItems: 'center', gap: 12, marginBottom: 10 },
  heading: { flex: 1, fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.ink },
  count: { color: c.accentText },
  link: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  linkText: { fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: c.accentText },
  foot: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 20, marginTop: 10 },
  names: { flex: 1, fontFamily: Font.semibold, fontSize: 13, lineHeight: 18, color: c.ink },
  tag: { fontFamily: Font.regular, color: c.ink3 },
  hint: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
}));
