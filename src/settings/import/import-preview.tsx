/*
 * Sums up a checked file before it is imported: its name, how many books would be added, are
 * already there or failed, and a list of the failed rows that can be unfolded. One array of shares
 * feeds the large number, the bar, the bar's spoken label and the legend, so these agree with each
 * other. Nothing is imported or dropped here; the parent is told through `onDrop` and passes in
 * the preview and the busy state. Only the unfolding of the failed rows is kept locally.
 */
import { useState } from 'react';
import { Pressable, View } from 'react-native';

import { type ImportPreview as Preview } from '@/api/imports';
import { useServiceOffers } from '@/sync/service-offers';
import { IconChevronRight } from '@/ui/icons';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors, wash } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { GroupCard, RowGroup } from '@/ui/rows/group-card';
import { Footnote } from './import-guide';
import { reasonText } from './import-texts';
import { booksToImport, mostlyWithoutIsbn } from './table-checks';

interface ImportPreviewProps {
  /**
   * The type goes by `Preview` in these props because the component below has the name
   * `ImportPreview`.
   */
  preview: Preview;
  /**
   * Blocks and fades the button for another file, so that the file can't be dropped from here in
   * the meantime.
   */
  busy: boolean;
  onDrop: () => void;
}

/** What the service would do with the chosen file. */
export function ImportPreview({ preview, busy, onDrop }: ImportPreviewProps) {
  const { importPage: t, common } = useStrings();
  const s = useStyles();
  const c = useColors();
  const { counts, filename, total, read_before } = preview;
  // Picked from the rows themselves, and the title of the failed card counts these. The bar and
  // the legend use `counts.failed` instead.
  const failed = preview.rows.filter(({ state }) => state === 'failed');
  // The order matters: the first entry is also the large number at the top, read as `shares[0]`.
  // The labels serve as React keys, so they must differ from each other.
  const shares = [
    { label: t.catWill, count: booksToImport(preview), color: c.accent },
    { label: t.catHave, count: counts.have, color: c.hairline },
    { label: t.catFailed, count: counts.failed, color: c.track },
  ];
  // The segments of the bar grow in proportion to their counts: 30, 10 and 0 give two segments at
  // three to one. The zero is left out because even a segment without width would add a gap of 2,
  // but the legend still lists it. To a screen reader the bar is a single image whose label names
  // each share with its count.
  return (
    <View style={s.all}>
      <View style={s.file}>
        <MIcon name="table" size={18} color={c.ink3} />
        <Text numberOfLines={1} style={s.fileName}>
          {t.fileLine(filename || '—', total)}
        </Text>
        <Pressable accessibilityRole="button" disabled={busy} hitSlop={12} onPress={onDrop}>
          <Text style={[s.change, busy && s.off]}>{t.repick}</Text>
        </Pressable>
      </View>
      <GroupCard>
        <View style={s.summary}>
          <Text style={s.label}>{t.willImport}</Text>
          <Text style={s.number}>
            {shares[0]!.count} <Text style={s.unit}>{t.booksUnit(shares[0]!.count)}</Text>
          </Text>
          <View
            accessible
            accessibilityRole="image"
            accessibilityLabel={shares
              .map(({ label, count }) => `${label} ${count}`)
              .join(common.listSep)}
            style={s.bar}
          >
            {shares.map(
              ({ label, count, color }) =>
                count > 0 && (
                  <View key={label} style={{ flexGrow: count, backgroundColor: color }} />
                ),
            )}
          </View>
          {shares.map(({ label, count, color }) => (
            <View key={label} style={s.legend}>
              <View style={[s.dot, { backgroundColor: color }]} />
              <Text style={s.legendLabel}>{label}</Text>
              <Text style={s.legendCount}>{count}</Text>
            </View>
          ))}
        </View>
      </GroupCard>
      {failed.length > 0 && <FailedRows rows={failed} />}
      {read_before > 0 && <Footnote icon="shelves">{t.previewReadBefore(read_before)}</Footnote>}
    </View>
  );
}

/**
 * Starts folded, with the number of rows in its title. The line below the title depends on two
 * things: whether most rows lack an ISBN, and whether the service reads photos, which decides
 * between `importPage` and `byHand`. Both sets of texts therefore need both versions of that line.
 */
function FailedRows({ rows }: { rows: Preview['rows'] }) {
  const { importPage: t, byHand } = useStrings();
  const says = useServiceOffers().readsPhotos ? t : byHand;
  const s = useStyles();
  const { ink3 } = useColors();
  const [open, setOpen] = useState(false);
  // A row without a title goes by its ISBN, and one with neither by a dash; empty strings count as
  // missing too. The chevron points right while folded and is turned by -90 degrees, to point up,
  // when open.
  return (
    <RowGroup>
      <Pressable
        accessibilityRole="button"
        aria-expanded={open}
        onPress={() => setOpen(!open)}
        style={s.failedHead}
      >
        <View style={s.failedTexts}>
          <Text style={s.failedTitle}>{t.failedCardTitle(rows.length)}</Text>
          <Text style={s.failedSub}>
            {mostlyWithoutIsbn(rows) ? says.failedCardSubNoIsbn : says.failedCardSub}
          </Text>
        </View>
        <View style={open && s.up}>
          <IconChevronRight size={16} color={ink3} />
        </View>
      </Pressable>
      {open &&
        rows.map(({ id, title, isbn, reason }) => (
          <View key={id} style={s.failedRow}>
            <Text numberOfLines={1} style={s.failedName}>
              {title || isbn || '—'}
            </Text>
            <Text style={s.failedWhy}>{reasonText(t, reason)}</Text>
          </View>
        ))}
    </RowGroup>
  );
}

/**
 * `bar` hides its overflow so that its rounded ends also cut the square segments inside. The thin
 * border of `dot` keeps a pale share colour visible against the card. In a failed row the reason
 * may take half of the width at most, which leaves room for the name; the name is cut to one line,
 * while the reason may wrap.
 */
const useStyles = themedStyles((c) => ({
  all: { gap: 14 },
  file: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  fileName: { flex: 1, fontFamily: Font.regular, fontSize: 13.5, lineHeight: 20, color: c.ink2 },
  change: { fontFamily: Font.semibold, fontSize: 13.5, lineHeight: 20, color: c.tintInk },
  off: { opacity: 0.4 },
  summary: { gap: 9, padding: 16 },
  label: { fontFamily: Font.regular, fontSize: 13, lineHeight: 18, color: c.ink3 },
  number: { fontFamily: Font.bold, fontSize: 36, lineHeight: 44, color: c.ink },
  unit: { fontFamily: Font.regular, fontSize: 15, lineHeight: 22, color: c.ink3 },
  bar: {
    height: 12,
    flexDirection: 'row',
    gap: 2,
    marginBottom: 4,
    borderRadius: 6,
    overflow: 'hidden',
  },
  legend: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  dot: { width: 9, height: 9, borderRadius: 5, borderWidth: 0.5, borderColor: wash(c, 0.15) },
  legendLabel: { flex: 1, fontFamily: Font.regular, fontSize: 13.5, lineHeight: 20, color: c.ink2 },
  legendCount: { fontFamily: Font.semibold, fontSize: 13.5, lineHeight: 20, color: c.ink },
  failedHead: { flexDirection: 'row', alignItems: 'center', gap: 10, padding: 15 },
  failedTexts: { flex: 1, gap: 3 },
  failedTitle: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  failedSub: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 18, color: c.ink3 },
  up: { transform: [{ rotate: '-90deg' }] },
  failedRow: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 15,
    paddingVertical: 11,
  },
  failedName: { flex: 1, fontFamily: Font.regular, fontSize: 14, lineHeight: 20, color: c.ink },
  failedWhy: {
    maxWidth: '50%',
    fontFamily: Font.regular,
    fontSize: 12.5,
    lineHeight: 18,
    color: c.ink3,
  },
}));
