/*
 * Turns one import record into a card: a status line with a spinner or a check mark, and below it
 * a row of count tiles. Everything is derived from the record on each render, and the card keeps
 * no state of its own. A press on the tile for checks or for failures goes to the caller's
 * callback, and only while that tile's count is above zero.
 */
import { ActivityIndicator, View } from 'react-native';

import { type ImportRecord } from '@/api/imports';
import { IconCheck } from '@/ui/icons';
import { MaybeButton } from '@/ui/maybe-button';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors, wash } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { GroupCard } from '@/ui/rows/group-card';

interface SummaryCardProps {
  record: ImportRecord;
  onCheck: () => void;
  onFailed: () => void;
}

/** How the import stands, in four numbers; two of them lead to their rows. */
export function SummaryCard({ record, onCheck, onFailed }: SummaryCardProps) {
  const { importPage: t } = useStrings();
  const s = useStyles();
  const c = useColors();
  const { counts, rows, status } = record;
  // Any status other than `running` is shown as done, with the check mark.
  const isRunning = status === 'running';
  // The hint counts the rows themselves, while the tile below takes its number from
  // `counts.check`.
  const open = rows.filter(({ state }) => state === 'check').length;
  // During a run the hint adds two counts: 3 in `lookup` and 2 in `match` give 5. Afterwards it
  // tells how many rows are open. With none open the value is false, and `!!hint` leaves the line
  // out.
  const hint = isRunning
    ? t.statusRunning(counts.lookup + counts.match)
    : open > 0 && t.statusChecks(open);
  // The labels double as React keys, so they must differ from each other in each language. Tiles
  // without `onPress` pass undefined to the button whatever their count is.
  const tiles = [
    { label: t.sumShelved, count: counts.shelved },
    { label: t.sumHave, count: counts.have },
    { label: t.sumCheck, count: counts.check, onPress: onCheck, warm: counts.check > 0 },
    { label: t.sumFailed, count: counts.failed, onPress: onFailed },
  ];
  return (
    <GroupCard>
      <View style={s.head}>
        <View style={s.mark}>
          {isRunning ? (
            <ActivityIndicator size="small" color={c.tintInk} />
          ) : (
            <IconCheck size={18} color={c.tintInk} />
          )}
        </View>
        <View style={s.texts}>
          <Text style={s.status}>{isRunning ? t.recordRunning : t.statusDone}</Text>
          {!!hint && <Text style={s.hint}>{hint}</Text>}
        </View>
      </View>
      <View style={s.tiles}>
        {tiles.map(({ label, count, onPress, warm }) => (
          <MaybeButton
            key={label}
            accessibilityLabel={`${label} ${count}`}
            onPress={count > 0 ? onPress : undefined}
            style={[s.tile, warm && s.warm]}
          >
            <Text style={[s.count, count === 0 && s.none]}>{count}</Text>
            <Text numberOfLines={2} style={s.label}>
              {label}
            </Text>
          </MaybeButton>
        ))}
      </View>
    </GroupCard>
  );
}

const useStyles = themedStyles((c) => ({
  head: { flexDirection: 'row', alignItems: 'center', gap: 12, padding: 15 },
  mark: {
    width: 38,
    height: 38,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 19,
    backgroundColor: c.tint,
  },
  texts: { flex: 1, gap: 2 },
  status: { fontFamily: Font.semibold, fontSize: 16, lineHeight: 22, color: c.ink },
  hint: { fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink3 },
  tiles: { flexDirection: 'row', gap: 6, paddingHorizontal: 12, paddingBottom: 12 },
  tile: {
    flex: 1,
    alignItems: 'center',
    paddingHorizontal: 2,
    paddingVertical: 10,
    borderRadius: 12,
    backgroundColor: wash(c, 0.04),
  },
  warm: { backgroundColor: c.tint },
  count: { fontFamily: Font.bold, fontSize: 20, lineHeight: 26, color: c.ink },
  none: { opacity: 0.35 },
  label: {
    textAlign: 'center',
    fontFamily: Font.regular,
    fontSize: 11,
    lineHeight: 15,
    color: c.ink2,
  },
}));
