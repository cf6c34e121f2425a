/*
 * Draws the table of readings for one A4 page. `columnsOf` decides from the whole snapshot which
 * columns there are and how each turns a row into text; the headers and the cells then run through
 * the same list. As the choice doesn't depend on the page's own rows, the columns line up from
 * page to page.
 */
import { View } from 'react-native';

import { type StatementSnapshot } from '@/api/statements';
import { strings } from '@/strings';
import { fixedLightStyles, Font } from '@/ui/theme';

import { CardText } from '@/ui/share/card-text';

type Row = StatementSnapshot['rows'][number];

/**
 * `header` also serves as the React key, so no two columns of a table may share one.
 */
interface Column {
  header: string;
  /** Left out for the column of the titles, which takes the rest of the row. */
  width?: number;
  right?: boolean;
  soft?: boolean;
  strong?: boolean;
  cell: (row: Row) => string;
}

/**
 * Stands in a cell that has nothing to show, so that it doesn't look forgotten.
 */
const NONE = '—';

function columnsOf({ date_from, date_to, options }: StatementSnapshot, lang: string): Column[] {
  const t = strings(lang).statement.doc;
  // From 2023-12-20 to 2024-01-10 the years differ, so dates are written in full in the wider
  // column. Within one year, 2024-03-09 is cut to 03-09.
  const hasTwoYears = date_from.slice(0, 4) !== date_to.slice(0, 4);
  // A row without a mode, or with one that isn't listed here, gets the dash.
  const modes: Record<string, string> = { together: t.modeTogether, solo: t.modeSolo };
  return [
    {
      header: t.colDate,
      width: hasTwoYears ? 96 : 70,
      soft: true,
      cell: ({ date }) => (hasTwoYears ? date : date.slice(5)),
    },
    { header: t.colTitle, strong: true, cell: ({ title }) => title },
    { header: t.colMode, width: 84, soft: true, cell: ({ mode }) => modes[mode ?? ''] ?? NONE },
    ...(options.minutes
      ? [
          {
            header: t.colMinutes,
            width: 70,
            right: true,
            // Only null means that no minutes are known; 0 is shown as a number.
            cell: ({ minutes }: Row) => (minutes === null ? NONE : t.minutesCell(minutes)),
          },
        ]
      : []),
    ...(options.signer
      ? [
          {
            header: t.colSigner,
            width: 76,
            right: true,
            soft: true,
            // An empty name gets the dash as well, hence `||` and not `??`.
            cell: ({ signer }: Row) => signer || NONE,
          },
        ]
      : []),
  ];
}

interface SessionTableProps {
  snapshot: StatementSnapshot;
  rows: Row[];
  /**
   * Only the first page states the number of readings, and it counts those of the whole statement,
   * not of this page.
   */
  isFirst: boolean;
  lang: string;
}

/** The readings on one page of the statement. */
export function SessionTable({ snapshot, rows, isFirst, lang }: SessionTableProps) {
  const t = strings(lang).statement.doc;
  const columns = columnsOf(snapshot, lang);
  // Used for headers and cells alike; different widths in the two would push them out of line.
  const place = ({ width, right }: Column) => [
    width === undefined ? s.rest : { width },
    right ? s.right : s.left,
  ];
  return (
    <View>
      <View style={s.titleRow}>
        <CardText style={s.title}>{isFirst ? t.detail : t.detailCont}</CardText>
        {isFirst && <CardText style={s.meta}>{t.detailMeta(snapshot.rows.length)}</CardText>}
      </View>
      <View style={[s.row, s.headers]}>
        {columns.map((column) => (
          <CardText key={column.header} numberOfLines={1} style={[s.header, place(column)]}>
            {column.header}
          </CardText>
        ))}
      </View>
      {rows.map((row, at) => (
        <View key={at} style={[s.row, s.session]}>
          {columns.map((column) => (
            <CardText
              key={column.header}
              numberOfLines={1}
              style={[s.cell, column.soft && s.soft, column.strong && s.strong, place(column)]}
            >
              {column.cell(row)}
            </CardText>
          ))}
        </View>
      ))}
    </View>
  );
}

/**
 * Headers and rows have fixed heights and their texts keep to one line, because `paginate` divides
 * the rows by number and never measures them. Taller rows call for smaller numbers in `A4_ROWS`.
 */
const s = fixedLightStyles((c) => ({
  titleRow: {
    flexDirection: 'row',
    alignItems: 'baseline',
    justifyContent: 'space-between',
    marginBottom: 8,
  },
  title: { fontFamily: Font.bold, fontSize: 14, lineHeight: 20, letterSpacing: 1, color: c.ink },
  meta: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink2 },
  row: { flexDirection: 'row', alignItems: 'center' },
  headers: {
    height: 34,
    borderTopWidth: 1,
    borderBottomWidth: 1,
    borderColor: c.ink,
  },
  session: { height: 33, borderBottomWidth: 1, borderBottomColor: c.line },
  rest: { flex: 1 },
  left: { paddingRight: 6 },
  right: { paddingLeft: 6, textAlign: 'right' },
  header: { fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: c.ink2 },
  cell: { fontFamily: Font.regular, fontSize: 13, lineHeight: 18, color: c.ink },
  soft: { color: c.ink2 },
  strong: { fontFamily: Font.medium },
}));
