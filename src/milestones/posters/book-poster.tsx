/*
 * Draws the shareable poster for a finished book: cover, title, author and a row of figures,
 * inside the common poster shell. The user's share preferences decide whether the cover is shown,
 * and the toggles below the poster change those same preferences. The link starts as the general
 * site address and is replaced once a signed link to the book is ready.
 */
import { useEffect, useState } from 'react';
import { View } from 'react-native';

import { SHARE_TONE } from '@/constants/share-colors';
import { otherYear } from '@/lib/day';
import { getBook } from '@/store/books';
import { strings } from '@/strings';
import { CoverThumb } from '@/ui/cover-thumb';
import { FitText } from '@/ui/fit-text';
import { signedBookShareUrl } from '@/ui/share/book-share-url';
import { CardText, CENTRED } from '@/ui/share/card-text';
import { type PosterFrame, PosterShell } from '@/ui/share/poster-shell';
import { SHARE_URL } from '@/ui/share/share-card';
import { useSharePrefs } from '@/ui/share/share-prefs';
import { COVER_ASPECT, fixedLightStyles, Font, WHITE } from '@/ui/theme';

import { type Celebration, type FinishedBook } from '../celebration';
import { PosterBody, posterText, PosterToggles } from './poster-body';

/**
 * Used both to draw the cover and to work out its height, so the backdrop moves along when the
 * width changes.
 */
const COVER_WIDTH = 190;
/**
 * Serves as the cover's top margin and in the position of the backdrop; the two must stay equal
 * for the backdrop to be centred on the cover.
 */
const ABOVE_COVER = 24;
/** Used instead of half the cover's height while the cover is hidden, to place the backdrop. */
const WITHOUT_COVER = 60;

interface BookPosterProps extends PosterFrame {
  payload: Celebration & { book: FinishedBook };
  /** "4 years old" in the poster's language. */
  childAge: string | null;
}

/** For a book that a child has finished. */
export function BookPoster({ payload, childAge, ...frame }: BookPosterProps) {
  const { visible, uiLang } = frame;
  const { book } = payload;
  const t = strings(uiLang).planPage;
  const { prefs, toggle } = useSharePrefs(visible);
  const url = useLink(book.book_id, visible, uiLang);
  // Width divided by aspect is the height, and half of it leads from the cover's top edge to its
  // centre. With the space above added, that is the middle handed to the poster body.
  const half = prefs.covers ? COVER_WIDTH / COVER_ASPECT / 2 : WITHOUT_COVER;
  // The body and the toggles get the same preferences, so a switch and what it shows can't drift
  // apart.
  const shared = { payload, childAge, prefs, uiLang };
  return (
    <PosterShell
      {...frame}
      url={url}
      footerTone={SHARE_TONE.brown}
      below={<PosterToggles {...shared} toggle={toggle} coversSub={null} />}
    >
      <PosterBody {...shared} middle={ABOVE_COVER + half}>
        {prefs.covers && (
          <View style={styles.cover}>
            <CoverThumb uri={book.cover_url} title={book.title} width={COVER_WIDTH} radius={8} />
          </View>
        )}
        <CardText style={styles.kicker}>{t.posterBookKicker}</CardText>
        <CardText numberOfLines={3} style={styles.title}>
          {book.title}
        </CardText>
        {!!book.author && (
          <CardText numberOfLines={1} style={styles.author}>
            {book.author}
          </CardText>
        )}
        <View style={styles.stats}>
          {statsOf(book, uiLang).map(({ value, label }, at) => (
            <View key={label} style={[styles.stat, at > 0 && styles.rule]}>
              <FitText size={22} least={0.8} style={styles.value}>
                {value}
              </FitText>
              <CardText numberOfLines={1} style={styles.label}>
                {label}
              </CardText>
            </View>
          ))}
        </View>
      </PosterBody>
    </PosterShell>
  );
}

/**
 * Gives two or three columns. The one for pages is dropped when their number is missing or 0, and
 * the others share the width, as each column has flex 1.
 */
function statsOf({ days, pages, finished_at, finished_this_year }: FinishedBook, uiLang: string) {
  const t = strings(uiLang).planPage;
  // Without a finishing date this is falsy, and the last column gets the label that names no year.
  const year = finished_at && otherYear(finished_at);
  return [
    { value: t.posterBookDays(days), label: t.posterBookDaysLabel },
    ...(pages ? [{ value: t.posterBookPages(pages), label: t.posterBookPagesLabel }] : []),
    {
      value: t.posterBookYearNo(finished_this_year),
      label: year ? t.posterBookYearLabelIn(year) : t.posterBookYearLabel,
    },
  ];
}

/** The link to the finished book's page on the web site; until it is signed, a link to the site. */
function useLink(bookId: string, visible: boolean, uiLang: string): string {
  // A usable link from the first render on, so that the poster doesn't have to wait for the
  // signing.
  const [url, setUrl] = useState(SHARE_URL);
  useEffect(() => {
    // A hidden poster reads no book and signs nothing; the effect runs again when it becomes
    // visible.
    if (!visible) return;
    let wanted = true;
    const sign = async () => {
      const book = await getBook(bookId);
      // A volume is signed together with its set, which takes a second read. For any other book
      // the set is null.
      const set = book?.kind === 'volume' && book.parent_id ? await getBook(book.parent_id) : null;
      const signed = book && (await signedBookShareUrl(book, set, uiLang));
      // A book that is no longer stored gives no signed link, so the address stays as it was.
      if (signed && wanted) setUrl(signed);
    };
    // If the link can't be signed, the poster leads to the web site itself.
    sign().catch(() => undefined);
    // Signing can outlast the poster or a change of book or language. A late result must not
    // replace the link that belongs to the new values.
    return () => {
      wanted = false;
    };
  }, [bookId, visible, uiLang]);
  return url;
}

const styles = fixedLightStyles(() => ({
  cover: {
    marginTop: ABOVE_COVER,
    borderRadius: 8,
    backgroundColor: WHITE,
    boxShadow: '0px 12px 16px rgba(0,0,0,0.38)',
  },
  kicker: {
    ...posterText.soft,
    fontFamily: Font.semibold,
    marginTop: 20,
    fontSize: 13,
    lineHeight: 18,
    letterSpacing: 1,
  },
  title: { ...posterText.title, ...CENTRED, marginTop: 2, fontSize: 23, lineHeight: 30 },
  author: { ...posterText.soft, marginTop: 4, fontSize: 13, lineHeight: 18 },
  stats: { flexDirection: 'row', alignSelf: 'stretch', marginTop: 20 },
  stat: { flex: 1, alignItems: 'center', paddingHorizontal: 4 },
  rule: { borderLeftWidth: 1, borderLeftColor: 'rgba(245,234,219,0.16)' },
  value: { ...posterText.title, alignSelf: 'stretch', lineHeight: 26 },
  label: { ...posterText.soft, fontSize: 12, lineHeight: 18 },
}));
