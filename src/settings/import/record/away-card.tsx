/*
 * Shows a set of import rows as one group: a header with the number of rows, then a line for each
 * row. A row without an entry in `decided` offers a confirm and a reject button; once it has one,
 * the outcome text takes their place. Both buttons and the header's link go through `act`, and
 * `running` locks them all while an action waits for its answer.
 */
import { ActivityIndicator, Pressable, View } from 'react-native';

import { type ImportRow } from '@/api/imports';
import { CoverThumb } from '@/ui/cover-thumb';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { RowGroup } from '@/ui/rows/group-card';
import { type RowCardProps } from './card-parts';
import { type DecidedRows } from './rows';

interface AwayCardProps extends Pick<RowCardProps, 'running' | 'act'> {
  /**
   * Holds the open rows and those already decided on this page, so the number in the header
   * doesn't shrink as the user works through them.
   */
  rows: ImportRow[];
  /**
   * Looked up by row id; a row without an entry is still open.
   */
  decided: DecidedRows;
}

/** Books of the file that the family has taken off its shelf before. */
export function AwayCard({ rows, decided, running, act }: AwayCardProps) {
  const { importPage: t } = useStrings();
  const s = useStyles();
  // Only rows without a decision count here. The link needs at least two of them: with three rows
  // and one decided it shows, with two decided it is gone and the last row's own button does the
  // job.
  const pending = rows.filter(({ id }) => !decided[id]);
  const putAllBack = async () => {
    // The rows go one after another, since `running` can name only one action at a time. The first
    // falsy result ends the loop: if the second of three rows fails, the third isn't sent and
    // stays open.
    for (const row of pending) if (!(await act(row, 'confirm'))) return;
  };
  return (
    <RowGroup>
      <View style={s.head}>
        <View style={s.headLine}>
          <Text style={s.headTitle}>{t.awayGroupTitle(rows.length)}</Text>
          {pending.length > 1 && (
            <Pressable
              accessibilityRole="button"
              disabled={running !== null}
              hitSlop={10}
              onPress={() => void putAllBack()}
            >
              <Text style={[s.link, running !== null && s.off]}>{t.putBackAll}</Text>
            </Pressable>
          )}
        </View>
        <Text style={s.small}>{t.awayGroupSub}</Text>
      </View>
      {rows.map((row) => (
        <AwayRow key={row.id} row={row} decided={decided[row.id]} running={running} act={act} />
      ))}
    </RowGroup>
  );
}

function AwayRow({ row, decided, running, act }: RowCardProps) {
  const strings = useStrings();
  const { importPage: t } = strings;
  const s = useStyles();
  const { onInk } = useColors();
  // `running` is shared by the cards of the page, so an action on another row locks this one too.
  // Only the confirm button whose key equals `running`, such as `7confirm` for row 7, keeps its
  // full opacity and shows the spinner.
  const busy = running !== null;
  const why = {
    returned: strings.awayReasonReturned,
    given: strings.awayReasonGiven,
    lost: strings.awayReasonLost,
  };
  // The reason `removed` wins over `away_reason`. Parts that are missing are filtered out before
  // joining, so the dot only stands between two texts: a lost book with a lender gives both, a
  // removed one without a lender just the first.
  const meta = [
    row.reason === 'removed' ? t.awayRemoved : row.away_reason && why[row.away_reason],
    row.lender && t.awayLender(row.lender),
  ];
  // An empty book title falls back to the title from the file, because of `||`. Both can be
  // missing; the line then shows a dash, and the button labels end without a title.
  const title = row.book?.title || row.title;
  return (
    <View style={s.row}>
      <CoverThumb uri={row.book?.cover_url ?? null} title={title} width={38} radius={6} />
      <View style={s.texts}>
        <Text numberOfLines={2} style={[s.title, decided && !decided.confirmed && s.off]}>
          {title || '—'}
        </Text>
        <Text style={s.small}>{meta.filter(Boolean).join(' · ')}</Text>
      </View>
      {decided ? (
        <Text style={[s.small, decided.confirmed && s.back]}>{decided.line}</Text>
      ) : (
        <>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={`${t.putBack} ${title ?? ''}`}
            disabled={busy}
            hitSlop={6}
            onPress={() => void act(row, 'confirm')}
            style={[s.button, busy && running !== `${row.id}confirm` && s.off]}
          >
            {running === `${row.id}confirm` ? (
              <ActivityIndicator size="small" color={onInk} />
            ) : (
              <Text style={s.buttonLabel}>{t.putBack}</Text>
            )}
          </Pressable>
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={`${t.skip} ${title ?? ''}`}
            disabled={busy}
            hitSlop={10}
            onPress={() => void act(row, 'reject')}
          >
            <Text style={[s.skip, busy && s.off]}>{t.skip}</Text>
          </Pressable>
        </>
      )}
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  head: { gap: 3, padding: 15 },
  headLine: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  headTitle: { flex: 1, fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  link: { fontFamily: Font.semibold, fontSize: 13.5, lineHeight: 20, color: c.tintInk },
  off: { opacity: 0.45 },
  small: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 18, color: c.ink3 },
  back: { color: c.tintInk },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 11,
    paddingHorizontal: 15,
    paddingVertical: 11,
  },
  texts: { flex: 1, gap: 1 },
  title: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.ink },
  button: {
    minWidth: 72,
    minHeight: 34,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 12,
    borderRadius: Radius.pill,
    backgroundColor: c.ink,
  },
  buttonLabel: { fontFamily: Font.semibold, fontSize: 12.5, lineHeight: 18, color: c.onInk },
  skip: { fontFamily: Font.medium, fontSize: 12.5, lineHeight: 18, color: c.ink3 },
}));
