/*
 * Draws an issued statement as one narrow card, from the child's name and the totals down to the
 * books and a QR code. Everything comes from the snapshot and the language passed in, so the card
 * holds no state and loads nothing. The preview shows it scaled down and hands its `ref` to the
 * capture that makes the PNG. The QR code carries the address that `statementVerifyUrl` builds
 * from the token.
 */
import { type Ref } from 'react';
import { View } from 'react-native';

import { type StatementSnapshot } from '@/api/statements';
import { strings } from '@/strings';
import { QrCode } from '@/ui/qr-code';
import { fixedLightStyles, Font, WHITE } from '@/ui/theme';

import { CardText } from '@/ui/share/card-text';
import { statementVerifyUrl } from './pages';
import { rangeLabel } from './periods';
import { BookMark, Stats } from './statement-parts';

/**
 * The preview divides the width it has by this number to get its scale, so the card has to be laid
 * out in exactly this width.
 */
export const PHONE_W = 390;

/**
 * The `ref` ends up on the outermost view, so the picture includes the ground around the card and
 * not just the white part.
 */
interface StatementPhoneProps {
  ref?: Ref<View>;
  snapshot: StatementSnapshot;
  lang: string;
}

/** The statement as a picture for a chat. It lists the books, not each reading. */
export function StatementPhone({ ref, snapshot, lang }: StatementPhoneProps) {
  // The texts follow the `lang` that was passed in, as those in `Stats` do, so both need to get
  // the same one.
  const t = strings(lang).statement.doc;
  // `books` may be only a part of the list: `books_more` is the number left over, and its line is
  // left out at 0. Titles can repeat, so the rows are keyed by their place, which is stable since
  // a snapshot's list isn't reordered here.
  const { child_name, date_from, date_to, books, books_more, serial, token } = snapshot;
  // `collapsable={false}` keeps Android from flattening this view away, which would leave the
  // capture without a native view to draw.
  return (
    <View ref={ref} collapsable={false} style={s.surround}>
      <View style={s.card}>
        <View style={s.heading}>
          <View style={s.titles}>
            <View style={s.brandRow}>
              <BookMark size={18} />
              <CardText style={s.brand}>{t.brand}</CardText>
            </View>
            <CardText style={s.title}>{t.heading}</CardText>
          </View>
          <View style={s.who}>
            <CardText style={s.name}>{child_name}</CardText>
            <CardText style={s.small}>{rangeLabel(date_from, date_to)}</CardText>
          </View>
        </View>
        <Stats snapshot={snapshot} lang={lang} columns={2} />
        <View>
          <View style={s.listHead}>
            <CardText style={s.listTitle}>{t.booksRead}</CardText>
            <CardText style={s.small}>{t.booksOrder}</CardText>
          </View>
          {books.map(({ title, last, times }, at) => (
            <View key={at} style={s.book}>
              <CardText numberOfLines={1} style={s.bookTitle}>
                {title}
              </CardText>
              <CardText style={s.small}>{t.last(last.slice(5))}</CardText>
              <CardText style={s.times}>{t.timesCell(times)}</CardText>
            </View>
          ))}
          {books_more > 0 && (
            <CardText style={[s.small, s.more]}>{t.booksMore(books_more)}</CardText>
          )}
        </View>
        <View style={s.footer}>
          <QrCode text={statementVerifyUrl(token)} size={72} />
          <View style={s.note}>
            <CardText style={s.noteText}>{`${t.serial} ${serial}`}</CardText>
            <CardText style={s.noteText}>{t.noteShort}</CardText>
          </View>
        </View>
      </View>
    </View>
  );
}

/**
 * The card's inner width is 390 − 2 × 16 − 2 × 20 = 318. The two columns of `Stats` have to fit in
 * that, so a change to either padding affects them too.
 */
const s = fixedLightStyles((c) => ({
  surround: {
    width: PHONE_W,
    paddingVertical: 20,
    paddingHorizontal: 16,
    backgroundColor: c.ground,
  },
  card: { gap: 18, padding: 20, paddingTop: 22, borderRadius: 16, backgroundColor: WHITE },
  heading: {
    flexDirection: 'row',
    alignItems: 'flex-end',
    justifyContent: 'space-between',
    gap: 10,
    paddingBottom: 14,
    borderBottomWidth: 2,
    borderBottomColor: c.ink,
  },
  titles: { gap: 4 },
  brandRow: { flexDirection: 'row', alignItems: 'center', gap: 7 },
  brand: {
    fontFamily: Font.medium,
    fontSize: 12,
    lineHeight: 17,
    letterSpacing: 1,
    color: c.ink2,
  },
  title: { fontFamily: Font.bold, fontSize: 26, lineHeight: 34, letterSpacing: 4, color: c.ink },
  who: { flexShrink: 1, alignItems: 'flex-end' },
  name: {
    textAlign: 'right',
    fontFamily: Font.bold,
    fontSize: 15,
    lineHeight: 21,
    color: c.ink,
  },
  small: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink2 },
  listHead: {
    flexDirection: 'row',
    alignItems: 'baseline',
    justifyContent: 'space-between',
    paddingBottom: 8,
    borderBottomWidth: 1,
    borderBottomColor: c.ink,
  },
  listTitle: { fontFamily: Font.bold, fontSize: 14, lineHeight: 20, color: c.ink },
  book: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingVertical: 9,
    borderBottomWidth: 1,
    borderBottomColor: c.line,
  },
  bookTitle: { flex: 1, fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.ink },
  times: {
    width: 44,
    fontFamily: Font.semibold,
    fontSize: 13,
    lineHeight: 18,
    color: c.ink,
    textAlign: 'right',
  },
  more: { marginTop: 9 },
  footer: { flexDirection: 'row', alignItems: 'center', gap: 14, marginTop: 4 },
  note: { flex: 1 },
  noteText: { fontFamily: Font.regular, fontSize: 12, lineHeight: 19, color: c.ink2 },
}));
