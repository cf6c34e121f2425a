/*
 * Shows a large set as rows under a search box. Without a query, a short section of recently read
 * volumes stands above the full list; a query hides that section and narrows the list. The query
 * is the only state kept here, while picks and taps belong to the caller. The rows of both
 * sections come from the same function, so they look and act alike.
 */
import { useState } from 'react';
import { Pressable, View } from 'react-native';

import { isPlaceholderVolume } from '@/lib/book-title';
import { type UiStrings } from '@/strings';
import { CoverThumb } from '@/ui/cover-thumb';
import { FadeScroll } from '@/ui/fade-scroll';
import { IconCheck } from '@/ui/icons';
import { SearchBox } from '@/ui/search-box';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { type VolumeChoicesProps } from './volume-grid';
import {
  findVolumes,
  recentlyRead,
  volumeName,
  type Volume,
  type VolumeReads,
} from './volume-names';

/** For sets with many volumes; the ones read last stand first. */
export function VolumeList({ volumes, reads, picks, onToggle }: VolumeChoicesProps) {
  const t = useStrings();
  const s = useStyles();
  const [query, setQuery] = useState('');
  // Spaces alone don't count as a search, so the recent volumes and the heading with the total
  // stay.
  const isSearch = query.trim() !== '';
  // Filtering keeps the order of `volumes`. Picks that the query hides remain picked, as `picks`
  // isn't touched.
  const found = findVolumes(volumes, query, t.scan);
  const recent = isSearch ? [] : recentlyRead(volumes, reads);

  // A recent volume has a second row in the full list. Both are ticked together because both look
  // into `picks`. The equal keys don't clash, since each section is an array of its own.
  const row = (volume: Volume) => (
    <VolumeRow
      key={volume.id}
      name={volumeName(volume, t.scan)}
      cover={volume.cover_url}
      meta={metaOf(volume, reads, t)}
      isPicked={picks.includes(volume.id)}
      onPress={() => onToggle(volume.id)}
    />
  );
  // With `handled`, a tap on a row picks it at once while the keyboard is open, rather than only
  // closing the keyboard.
  return (
    <View>
      <SearchBox
        hint={t.scan.volSearchPh}
        clears
        autoCorrect={false}
        value={query}
        onChangeText={setQuery}
      />
      <FadeScroll
        nestedScrollEnabled
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        containerStyle={s.scroll}
      >
        {recent.length > 0 && <Text style={s.section}>{t.scan.volRecent}</Text>}
        {recent.map(row)}
        <Text style={s.section}>
          {isSearch ? t.scan.whichVolume : t.scan.volAll(volumes.length)}
        </Text>
        {found.map(row)}
        {found.length === 0 && <Text style={s.none}>{t.scan.volNoResult}</Text>}
      </FadeScroll>
    </View>
  );
}

/**
 * Builds the second line of a row from the parts that apply. A titled volume 5 that was read three
 * times gets its number, the count and the last date. One that was never read gets only its
 * number.
 */
function metaOf(volume: Volume, reads: VolumeReads, { scan: t, shortDate }: UiStrings): string {
  const read = reads.get(volume.id);
  // A placeholder already goes by its number as its name, so the number isn't repeated here.
  // Because of the null check, the `!` below holds.
  const isNamed = !isPlaceholderVolume(volume) && volume.volume_no !== null;
  // Parts that don't apply are false or undefined and are filtered out, so no stray separator is
  // left. If none applies, the result is an empty string and the row leaves out the line.
  return [
    isNamed && t.volNo(volume.volume_no!),
    read && t.volReads(read.count),
    read && t.volLastAt(shortDate(read.last)),
  ]
    .filter(Boolean)
    .join(' · ');
}

interface VolumeRowProps {
  name: string;
  cover: string | null;
  meta: string;
  isPicked: boolean;
  onPress: () => void;
}

/**
 * The row is read out as one checkbox, with name and meta joined. An empty meta is dropped first,
 * so that no comma trails.
 */
function VolumeRow({ name, cover, meta, isPicked, onPress }: VolumeRowProps) {
  const c = useColors();
  const s = useStyles();
  return (
    <Pressable
      accessibilityRole="checkbox"
      accessibilityLabel={[name, meta].filter(Boolean).join(', ')}
      aria-checked={isPicked}
      onPress={onPress}
      style={s.row}
    >
      <CoverThumb uri={cover} title={name} width={32} radius={4} />
      <View style={s.texts}>
        <Text numberOfLines={1} style={s.name}>
          {name}
        </Text>
        {!!meta && (
          <Text numberOfLines={1} style={s.meta}>
            {meta}
          </Text>
        )}
      </View>
      <View style={[s.box, isPicked && s.boxPicked]}>
        {isPicked && <IconCheck size={13} strokeWidth={3.2} color={c.onAccent} />}
      </View>
    </Pressable>
  );
}

/**
 * `maxHeight` lets a short result shrink. At 300, a little over five rows of 56 are in view, fewer
 * where a heading takes up room, so a cut-off row hints at more.
 */
const useStyles = themedStyles((c) => ({
  scroll: { maxHeight: 300 },
  section: {
    marginTop: 14,
    marginBottom: 4,
    fontFamily: Font.medium,
    fontSize: 12,
    lineHeight: 17,
    color: c.ink3,
  },
  none: {
    paddingVertical: 18,
    fontFamily: Font.regular,
    fontSize: 13,
    lineHeight: 18,
    color: c.ink3,
  },
  row: {
    height: 56,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    borderBottomWidth: 1,
    borderBottomColor: c.line,
  },
  texts: { flex: 1, gap: 2 },
  name: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 19, color: c.ink },
  meta: { fontFamily: Font.regular, fontSize: 12, lineHeight: 16, color: c.ink3 },
  box: {
    width: 22,
    height: 22,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 11,
    borderWidth: 1.5,
    borderColor: c.hairline,
  },
  boxPicked: { borderColor: c.accent, backgroundColor: c.accent },
}));
