/*
 * Draws the card about a book's series: its title, a line of counts, and a row for a book or for a
 * gap in the numbering. Data and permissions come from the page's context, and seriesRows decides
 * which rows are drawn. The card unfolds in two steps: the first link shows more of what is
 * loaded, and a second one then fetches the rest of a truncated series. Presses on books, loading
 * and shelving go through the page's run.
 */
import { useState } from 'react';
import { Pressable } from 'react-native';

import { Card } from '@/ui/card';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';

import { useBookPage } from '../page/book-page';
import { BookLine, LineText } from './book-line';
import { MoreLink } from './more-link';
import { openEdition } from './open-edition';
import { loadSeries, openSeriesShelf } from './series-shelf';
import { seriesRows } from './series-rows';

/** The series that the book belongs to, with what the family has and has read of it. */
export function Series() {
  const { id, series, isLoadingSeries, access, run, t } = useBookPage();
  const s = useStyles();
  const c = useColors();
  // Is set to true and not back again here, so the card stays unfolded while it is mounted. The
  // link that loads the whole series appears only after that.
  const [expanded, setExpanded] = useState(false);
  if (!series) return null;
  const { seriesCard: says } = t;
  // With a count of 30 and 12 loaded books, the load-all link says 18. A missing count is taken as
  // 0, and Math.max then keeps the number from going below zero.
  const { books, total, count, position, truncated } = series;
  // Covers the loaded books only. Without a total, the line of counts therefore prefers the
  // series' own shelfCount and readCount; it falls back to these two sums where those are null or
  // undefined, but keeps a 0.
  const shelved = books.filter((book) => book.on_shelf).length;
  const read = books.filter((book) => book.read).length;
  // A gap row has no book behind it: it is keyed by its position, cannot be pressed, and shows the
  // position as its title if it has none.
  const { rows, hasMore } = seriesRows(series, id, expanded);
  // While access is still pending the entry stays hidden, even if the inventory permission is
  // already set.
  const canShelve = access.perms.inventory && !access.pending && !access.isGuest;
  return (
    <Card style={s.card}>
      <Text accessibilityRole="header" style={s.title}>
        {says.title(series.name)}
      </Text>
      <Text style={s.counts}>
        {total
          ? says.subFull(total, shelved, read, position)
          : says.sub(series.shelfCount ?? shelved, series.readCount ?? read, count ?? books.length)}
      </Text>
      {rows.map((row, at) =>
        row.kind === 'gap' ? (
          <BookLine
            key={`gap-${row.pos}`}
            title={row.title || says.pos(row.pos)}
            first={at === 0}
            faint
          >
            <LineText text={`${says.pos(row.pos)} · ${says.notInCatalog}`} />
          </BookLine>
        ) : (
          <BookLine
            key={row.id}
            title={row.title}
            cover={row.cover_url}
            first={at === 0}
            chip={row.read ? says.read : row.on_shelf ? t.editionsOnShelf : null}
            onPress={() => run(openEdition, row.id)}
          >
            {(row.pos !== null || !!row.author) && (
              <LineText
                text={[row.pos !== null && says.pos(row.pos), row.author]
                  .filter(Boolean)
                  .join(' · ')}
              />
            )}
          </BookLine>
        ),
      )}
      {hasMore && (
        <MoreLink
          label={says.more(total ?? count ?? books.length)}
          onPress={() => setExpanded(true)}
        />
      )}
      {expanded && truncated && (
        <MoreLink
          label={says.loadAll(Math.max(0, (count ?? 0) - books.length))}
          disabled={isLoadingSeries}
          onPress={() => run(loadSeries)}
        />
      )}
      {canShelve && (truncated || shelved < books.length) && (
        <Pressable accessibilityRole="button" onPress={() => run(openSeriesShelf)} style={s.shelve}>
          <MIcon name="libraryBooks" size={18} color={c.ink3} />
          <Text style={s.shelveText}>{t.seriesShelf.entry}</Text>
          <MIcon name="chevronRight" size={18} color={c.chevron} />
        </Pressable>
      )}
    </Card>
  );
}

const useStyles = themedStyles((c) => ({
  card: { paddingBottom: 4 },
  title: { fontFamily: Font.bold, fontSize: 17, lineHeight: 24, color: c.ink },
  counts: {
    marginTop: 4,
    marginBottom: 4,
    fontFamily: Font.regular,
    fontSize: 12.5,
    lineHeight: 18,
    color: c.ink3,
  },
  shelve: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    borderTopWidth: 1,
    borderTopColor: c.line,
  },
  shelveText: { flex: 1, fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.ink2 },
}));
