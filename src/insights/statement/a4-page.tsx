/*
 * Draws one page of a reading statement at a fixed size, from small parts that share the same
 * snapshot and language. The caller splits the readings into pages and passes each its rows, index
 * and page count; nothing here measures whether they fit. The index picks the top: heading, facts
 * and figures on the first page, a single strip on later ones. The last page ends with the footer
 * and its QR code.
 */
import { type Ref } from 'react';
import { View } from 'react-native';

import { formatAgeMonths } from '@/api/current-child';
import { type StatementSnapshot } from '@/api/statements';
import { strings } from '@/strings';
import { fromTheLeft } from '@/strings/from-the-left';
import { QrCode } from '@/ui/qr-code';
import { fixedLightStyles, Font, WHITE } from '@/ui/theme';

import { CardText } from '@/ui/share/card-text';
import { statementVerifyUrl } from './pages';
import { rangeLabel } from './periods';
import { SessionTable } from './session-table';
import { BookMark, Stats } from './statement-parts';

/**
 * Width and height have A4's proportion, 1123 / 794 being about 1.414. Change them together, or
 * the page no longer fills the paper evenly.
 */
export const A4_W = 794;
export const A4_H = 1123;

interface StatementA4PageProps {
  /**
   * Points at the page's outer view. That view is set not to be collapsed, since Android may
   * otherwise flatten it away and leave the ref without a native view.
   */
  ref?: Ref<View>;
  snapshot: StatementSnapshot;
  /** The readings on this page. */
  rows: StatementSnapshot['rows'];
  /** From 0. */
  index: number;
  /**
   * How many pages there are. With `index` it decides who gets the footer, so a wrong count loses
   * it or puts it on the wrong page.
   */
  count: number;
  lang: string;
}

/** One page to print. Its size is fixed, and so is how many rows fit on it. */
export function StatementA4Page(props: StatementA4PageProps) {
  // A statement of one page has index 0 and count 1: it gets both the full heading and the footer,
  // but no page number. The second of three gets the strip, its rows and a number.
  const { ref, snapshot, rows, index, count, lang } = props;
  const t = strings(lang).statement.doc;
  return (
    <View ref={ref} collapsable={false} style={s.page}>
      {index === 0 ? (
        <>
          <Heading snapshot={snapshot} lang={lang} />
          <About snapshot={snapshot} lang={lang} />
          <View style={s.stats}>
            <Stats snapshot={snapshot} lang={lang} />
          </View>
        </>
      ) : (
        <Continuation snapshot={snapshot} lang={lang} />
      )}
      {rows.length > 0 && (
        <SessionTable snapshot={snapshot} rows={rows} isFirst={index === 0} lang={lang} />
      )}
      {index === count - 1 && <Footer snapshot={snapshot} lang={lang} />}
      {count > 1 && <CardText style={s.pageNumber}>{t.page(index + 1, count)}</CardText>}
    </View>
  );
}

type PartProps = Pick<StatementA4PageProps, 'snapshot' | 'lang'>;

/**
 * Stands on the first page and on later ones, so a loose sheet can be matched to its statement.
 * The label is a template text because JSX would drop a space at the line's end.
 */
function Serial({ snapshot: { serial }, lang }: PartProps) {
  return (
    <CardText style={s.small}>
      {`${strings(lang).statement.doc.serial} `}
      <CardText style={s.serial}>{serial}</CardText>
    </CardText>
  );
}

function Heading({ snapshot, lang }: PartProps) {
  const t = strings(lang).statement.doc;
  return (
    <View style={s.heading}>
      <View style={s.titles}>
        <View style={s.brandRow}>
          <BookMark size={22} />
          <CardText style={s.brand}>{t.brand}</CardText>
        </View>
        <CardText style={s.title}>{t.heading}</CardText>
      </View>
      <View style={s.issued}>
        <Serial snapshot={snapshot} lang={lang} />
        <CardText style={s.small}>{`${t.createdAt} ${snapshot.created_at}`}</CardText>
      </View>
    </View>
  );
}

/**
 * The age is compared with null, as a plain truth check would also hide an age of 0 months. An
 * empty class name leaves its fact out; the `!!` keeps the empty text itself from being rendered
 * outside a text element, which React Native doesn't allow.
 */
function About({ snapshot, lang }: PartProps) {
  const t = strings(lang).statement.doc;
  const { child_name, age_months, class_name, date_from, date_to } = snapshot;
  return (
    <View style={s.about}>
      <Fact label={t.reader}>
        {fromTheLeft(child_name)}
        {age_months !== null && (
          // Behind a Hebrew or Arabic name, the unseen mark keeps the age on its right.
          <CardText style={s.age}>{`\u200e · ${formatAgeMonths(age_months, lang)}`}</CardText>
        )}
      </Fact>
      <Fact label={t.period}>{rangeLabel(date_from, date_to)}</Fact>
      {!!class_name && (
        <Fact label={t.className} long>
          {fromTheLeft(class_name)}
        </Fact>
      )}
    </View>
  );
}

interface FactProps {
  label: string;
  /** Takes up to three lines where the others leave it too little room. */
  long?: boolean;
  /**
   * Put inside a text element, so it has to be text or nested text.
   */
  children: React.ReactNode;
}

/**
 * Facts grow to share the row, but React Native shrinks nothing by default. So just the `long` one
 * gives way and wraps, while the others keep their width on one line.
 */
const Fact = ({ label, long, children }: FactProps) => (
  <View style={[s.fact, long && s.shrinks]}>
    <CardText style={s.factLabel}>{label}</CardText>
    <CardText numberOfLines={long ? 3 : 1} style={s.factValue}>
      {children}
    </CardText>
  </View>
);

/**
 * Only the left side may shrink: a long child's name is cut off at one line, and the serial stays
 * whole.
 */
function Continuation({ snapshot, lang }: PartProps) {
  const t = strings(lang).statement.doc;
  const { child_name, date_from, date_to } = snapshot;
  return (
    <View style={s.continuation}>
      <View style={[s.brandRow, s.shrinks]}>
        <BookMark size={18} />
        <CardText numberOfLines={1} style={[s.brand, s.shrinks]}>
          {[t.heading, child_name, rangeLabel(date_from, date_to)].join(' · ')}
        </CardText>
      </View>
      <Serial snapshot={snapshot} lang={lang} />
    </View>
  );
}

/**
 * The automatic top margin pushes this to the bottom of the page, however few rows stand above.
 * The signature labels serve as keys, so the two must differ in each language. The QR code is
 * built from the token, not from the printed serial.
 */
function Footer({ snapshot, lang }: PartProps) {
  const t = strings(lang).statement.doc;
  return (
    <View style={s.footer}>
      <View style={s.footerTexts}>
        {snapshot.options.signature && (
          <View style={s.signatures}>
            {[t.parentSign, t.teacherSign].map((label) => (
              <View key={label} style={s.signature}>
                <CardText style={s.signer}>{label}</CardText>
                <View style={s.line} />
                <CardText style={s.signDate}>{t.signDate}</CardText>
              </View>
            ))}
          </View>
        )}
        <CardText style={s.note}>{t.note}</CardText>
      </View>
      <View style={s.code}>
        <QrCode text={statementVerifyUrl(snapshot.token)} size={92} />
        <CardText style={s.small}>{t.scan}</CardText>
      </View>
    </View>
  );
}

/**
 * Heights here decide how many rows fit, and what goes beyond the page is cut off by `overflow`.
 * The page number is placed absolutely and takes no room from the rows: 20 from the bottom plus a
 * line of 16 ends at 36, within the bottom padding of 48.
 */
const s = fixedLightStyles((c) => ({
  page: {
    width: A4_W,
    height: A4_H,
    paddingTop: 56,
    paddingHorizontal: 60,
    paddingBottom: 48,
    overflow: 'hidden',
    backgroundColor: WHITE,
  },
  shrinks: { flexShrink: 1 },
  heading: {
    flexDirection: 'row',
    alignItems: 'flex-end',
    justifyContent: 'space-between',
    paddingBottom: 18,
    borderBottomWidth: 2,
    borderBottomColor: c.ink,
  },
  titles: { gap: 6 },
  brandRow: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  brand: {
    fontFamily: Font.medium,
    fontSize: 13,
    lineHeight: 18,
    letterSpacing: 1,
    color: c.ink2,
  },
  title: { fontFamily: Font.bold, fontSize: 34, lineHeight: 44, letterSpacing: 6, color: c.ink },
  issued: { alignItems: 'flex-end', gap: 4 },
  small: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink2 },
  serial: { fontFamily: Font.semibold, letterSpacing: 0.5, color: c.ink },
  about: {
    flexDirection: 'row',
    gap: 20,
    paddingVertical: 16,
    borderBottomWidth: 1,
    borderBottomColor: c.hairline,
  },
  fact: { flexGrow: 1, gap: 3 },
  factLabel: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  factValue: { fontFamily: Font.bold, fontSize: 16, lineHeight: 23, color: c.ink },
  age: { fontFamily: Font.regular, fontSize: 13, color: c.ink2 },
  stats: { paddingTop: 18, paddingBottom: 20 },
  continuation: {
    height: 44,
    flexDirection: 'row',
    alignItems: 'flex-end',
    justifyContent: 'space-between',
    gap: 20,
    paddingBottom: 12,
    marginBottom: 6,
    borderBottomWidth: 2,
    borderBottomColor: c.ink,
  },
  footer: {
    flexDirection: 'row',
    alignItems: 'flex-end',
    gap: 24,
    marginTop: 'auto',
    paddingTop: 18,
    borderTopWidth: 2,
    borderTopColor: c.ink,
  },
  footerTexts: { flex: 1, gap: 18 },
  signatures: { flexDirection: 'row', gap: 28 },
  signature: { flex: 1, gap: 6 },
  signer: { fontFamily: Font.regular, fontSize: 13, lineHeight: 18, color: c.ink2 },
  line: { height: 30, borderBottomWidth: 1, borderBottomColor: c.ink },
  signDate: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  note: { fontFamily: Font.regular, fontSize: 12, lineHeight: 19, color: c.ink2 },
  code: { alignItems: 'center', gap: 6 },
  pageNumber: {
    position: 'absolute',
    right: 60,
    bottom: 20,
    fontFamily: Font.regular,
    fontSize: 11,
    lineHeight: 16,
    color: c.ink3,
  },
}));
