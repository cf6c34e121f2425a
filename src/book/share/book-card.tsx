/*
 * Draws the picture of a book that is sent to friends: a coloured upper part with the cover, title
 * and facts, and a footer with the link. `BookCard` gets everything through its props and loads
 * nothing itself. Parts without data are left out, so the card grows and shrinks with what is
 * known of the book. The cover and the backdrop scale with the given width, while the text and
 * spacing below keep the sizes of the style sheet.
 */
import { View } from 'react-native';

import { SHARE_TONE } from '@/constants/share-colors';
import { CardText, CENTRED } from '@/ui/share/card-text';
import { ShareHexBackdrop } from '@/ui/share/hex-backdrop';
import { CARD_DESIGN_WIDTH, SHARE_URL } from '@/ui/share/share-card';
import { ShareFooter } from '@/ui/share/share-footer';
import { ShareWho, whoToneOf } from '@/ui/share/share-who';
import { type BookInsight } from '@/lib/insight';
import { shareAbilities, shareSummary } from '@/lib/share-links';
import { type Book } from '@/store/books';
import { strings } from '@/strings';
import { CoverThumb } from '@/ui/cover-thumb';
import { COVER_ASPECT, fixedLightStyles, Font, hexA } from '@/ui/theme';

const TONE = SHARE_TONE.green;
/**
 * The cover's width on a card as wide as `CARD_DESIGN_WIDTH`. It scales along, so a card half as
 * wide gets a cover of 75.
 */
const COVER = 150;
/**
 * Where the cover's white frame begins below the card's top, when the kicker stands above it: 22
 * padding + 28 kicker + 8 gap + 10 margin = 68. It serves to centre the backdrop on the cover, so
 * it has to follow when those styles change.
 */
const COVER_TOP = 68;

/** Who has read the book at home, as far as the card may tell. */
interface CardReader {
  initial: string | null;
  photo: string | null;
  /**
   * May be empty, when neither name nor age is to be shown; the card then speaks of the family.
   */
  text: string;
  count: number;
}

interface BookCardProps {
  book: Book;
  /**
   * Needed only for a volume, whose subtitle names its set; without it a volume gets no subtitle.
   */
  parent: Book | null;
  volumeCount: number;
  insight: BookInsight | null;
  reader: CardReader | null;
  /**
   * When this is the general `SHARE_URL` and not a book's own link, the footer gets no scan hint.
   */
  url: string;
  width: number;
  uiLang: string;
}

/** A book as a picture to send to friends. */
export function BookCard(props: BookCardProps) {
  const { book, parent, volumeCount, insight, reader, url, width, uiLang } = props;
  const t = strings(uiLang);
  const says = t.bookShare;
  const scale = width / CARD_DESIGN_WIDTH;
  // Rounded to whole points, and used for both the cover and the backdrop's centre so that the two
  // stay aligned.
  const coverWidth = Math.round(COVER * scale);
  // Missing parts drop out before joining, so a book with only a publisher shows just that,
  // without a stray dot. With neither, the result is an empty string and the line isn't drawn.
  const byline = [book.author, book.publisher].filter(Boolean).join(' · ');
  // A set tells how many volumes it has, unless the count is 0, and a volume tells which set it is
  // from, with its number if it has one. Any other kind gets null, and so no line.
  const subtitle = () => {
    if (book.kind === 'set') return volumeCount > 0 ? says.setCount(volumeCount) : null;
    if (book.kind !== 'volume' || !parent) return null;
    return book.volume_no
      ? says.volumeOf(parent.title, book.volume_no)
      : says.volumeFrom(parent.title);
  };
  const line = subtitle();
  const summary = shareSummary(insight);
  // Without an insight both ages are undefined, and their chips are left out.
  const { listen_age: listen, independent_read_age: solo } = insight ?? {};
  return (
    <View style={s.card}>
      <View style={s.top}>
        <ShareHexBackdrop
          color={TONE.bg}
          k={scale}
          cx={width / 2}
          cy={COVER_TOP + coverWidth / COVER_ASPECT / 2}
        />
        {reader ? (
          <ShareWho
            initial={reader.initial}
            photo={reader.photo}
            text={reader.text || says.ourFamily}
            after={says.readTimes(reader.count)}
            tone={whoToneOf(TONE)}
          />
        ) : (
          <CardText style={s.kicker}>{says.kicker}</CardText>
        )}
        <View style={s.cover}>
          <CoverThumb uri={book.cover_url} title={book.title} width={coverWidth} radius={8} />
        </View>
        <CardText numberOfLines={3} style={s.title}>
          {book.title}
        </CardText>
        {line && (
          <CardText numberOfLines={2} style={s.line}>
            {line}
          </CardText>
        )}
        {!!byline && (
          <CardText numberOfLines={2} style={s.byline}>
            {byline}
          </CardText>
        )}
        <View style={s.chips}>
          {listen && <CardText style={s.chip}>{t.listenAge(listen.min, listen.max)}</CardText>}
          {solo && <CardText style={s.chip}>{t.soloAge(solo.min, solo.max)}</CardText>}
          <Tags insight={insight} uiLang={uiLang} />
        </View>
        {summary && (
          <View style={s.summary}>
            <CardText style={s.text}>{summary}</CardText>
            <CardText style={s.mark}>{says.aiMark}</CardText>
          </View>
        )}
      </View>
      <ShareFooter
        uiLang={uiLang}
        url={url}
        tone={TONE}
        scanLabel={url === SHARE_URL ? undefined : says.scanHint}
      />
    </View>
  );
}

/** The abilities that the book trains; if none are known, its themes. */
function Tags({ insight, uiLang }: Pick<BookCardProps, 'insight' | 'uiLang'>) {
  const { bookShare, abilityLabels } = strings(uiLang);
  // Widened to plain string keys, because an ability's key may have no label here.
  const labels: Record<string, string> = abilityLabels;
  // An ability without a label yields an empty array, which `flatMap` removes: three abilities of
  // which one has no label give two tags.
  const abilities = shareAbilities(insight).flatMap((key) => labels[key] ?? []);
  // The themes step in also when there are abilities but none has a label. Only the themes are cut
  // to three; the abilities are shown as `shareAbilities` returns them.
  const tags = abilities.length > 0 ? abilities : (insight?.themes ?? []).slice(0, 3);
  if (tags.length === 0) return null;
  return (
    <CardText numberOfLines={2} style={s.tags}>
      <CardText style={s.tagLabel}>
        {abilities.length > 0 ? bookShare.builds : bookShare.themes}
      </CardText>
      {`  ${tags.join(' · ')}`}
    </CardText>
  );
}

/**
 * Colours come from the one green tone, with the paler shades made by lowering its opacity, so a
 * change to `TONE` recolours the whole card.
 */
const s = fixedLightStyles(() => ({
  card: { overflow: 'hidden', backgroundColor: TONE.ink },
  top: { alignItems: 'center', gap: 8, paddingTop: 22, paddingHorizontal: 24, paddingBottom: 22 },
  kicker: {
    height: 28,
    fontFamily: Font.medium,
    fontSize: 13,
    lineHeight: 28,
    letterSpacing: 1,
    color: TONE.bg,
  },
  cover: {
    marginTop: 10,
    marginBottom: 10,
    padding: 4,
    borderRadius: 12,
    backgroundColor: '#FFFFFF',
    boxShadow: '0px 10px 28px rgba(0,0,0,0.3)',
  },
  title: {
    ...CENTRED,
    fontFamily: Font.bold,
    fontSize: 22,
    lineHeight: 30,
    color: TONE.bg,
  },
  line: {
    ...CENTRED,
    fontFamily: Font.medium,
    fontSize: 13,
    lineHeight: 19,
    color: TONE.bg,
  },
  byline: {
    ...CENTRED,
    fontFamily: Font.regular,
    fontSize: 12.5,
    lineHeight: 18,
    color: hexA(TONE.bg, 0.78),
  },
  chips: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: 6 },
  chip: {
    paddingVertical: 4,
    paddingHorizontal: 10,
    borderRadius: 8,
    overflow: 'hidden',
    fontFamily: Font.medium,
    fontSize: 12,
    lineHeight: 16,
    color: TONE.bg,
    backgroundColor: hexA(TONE.bg, 0.14),
  },
  tags: {
    width: '100%',
    marginTop: 2,
    textAlign: 'center',
    fontFamily: Font.regular,
    fontSize: 12.5,
    lineHeight: 18,
    color: TONE.bg,
  },
  tagLabel: { fontFamily: Font.semibold },
  summary: {
    alignSelf: 'stretch',
    marginTop: 6,
    padding: 14,
    borderRadius: 14,
    backgroundColor: hexA(TONE.bg, 0.1),
  },
  text: { fontFamily: Font.regular, fontSize: 13, lineHeight: 21, color: TONE.bg },
  mark: {
    marginTop: 6,
    textAlign: 'right',
    fontFamily: Font.regular,
    fontSize: 10.5,
    lineHeight: 15,
    color: hexA(TONE.bg, 0.6),
  },
}));
