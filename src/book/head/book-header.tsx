/*
 * Draws the top of a book's page: the cover on the left, and on the right the title, the
 * publishing facts and a row of badges. The parts read the book page's shared state for
 * themselves, so they take no props. Details that are missing are dropped along with their
 * separators or lines. Taps on the cover and on the link for a wrong scan go through the page's
 * `run`.
 */
import { ActivityIndicator, Pressable, View } from 'react-native';

import { CoverThumb } from '@/ui/cover-thumb';
import { IconPlus } from '@/ui/icons';
import { MaybeButton } from '@/ui/maybe-button';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, WHITE } from '@/ui/theme';

import { chooseCoverSource, editOwnCover } from '../cover/cover-actions';
import { type BookPage, useBookPage } from '../page/book-page';
import { askWhichBook } from '../splitting/split-asks';

/**
 * The height isn't set here; the thumbnail gets only the width.
 */
const COVER_WIDTH = 104;

/** A set without a cover of its own borrows a volume's. */
const coverOf = ({ book, volumes, missingVolumes }: BookPage) =>
  book.cover_url ||
  (book.kind === 'set' && (volumes[0]?.cover_url || missingVolumes[0]?.book.cover_url)) ||
  null;

/**
 * Takes the results of `value && text` directly. A page count of 0 or a null price is falsy and
 * disappears with its separator: `joined('2019', 0, null)` is just '2019'.
 */
const joined = (...parts: (string | 0 | null)[]) => parts.filter(Boolean).join(' · ');

/** Which book this is. */
export function BookHeader() {
  const page = useBookPage();
  // The hint below needs both flags: it shows for an unidentified book only as long as
  // `unidentifiedIdle` is false.
  const { book, unidentified, unidentifiedIdle, t } = page;
  const s = useStyles();
  const facts = joined(
    book.pubdate && t.bookPubdate(book.pubdate),
    book.pages && t.bookPages(book.pages),
    book.price && t.bookPrice(book.price),
  );
  const credits = joined(
    book.producer && t.bookProducer(book.producer),
    book.translator && t.bookTranslator(book.translator),
  );
  return (
    <View style={s.header}>
      <Cover />
      <View style={s.texts}>
        <Text accessibilityRole="header" style={s.title}>
          {book.title}
        </Text>
        {!!book.author && <Text style={s.author}>{book.author}</Text>}
        <Publication />
        {!!facts && <Text style={s.fact}>{facts}</Text>}
        {!!credits && <Text style={s.fact}>{credits}</Text>}
        {unidentified && !unidentifiedIdle && <Text style={s.fact}>{t.pendingBookHint}</Text>}
        <Badges />
      </View>
    </View>
  );
}

/** Tapping it gives the book a cover, or changes the family's own. */
function Cover() {
  const page = useBookPage();
  const { book, access, unidentified, scanShot, coverUploading, run, t } = page;
  const { hasOwnCover, canEditCover } = page;
  const s = useStyles();
  // Looks at the book's own `cover_url`, not at `coverOf`. A cover borrowed from a volume
  // therefore doesn't count, and the set can still be given one.
  const isSetCover = !!book.cover_url && !hasOwnCover;
  // Applies to every tap on the cover, whether it would add one or change one.
  const isFixed = access.isChild || book.audience === 'restricted';
  // The overlay draws its own plus icon, so a leading full-width plus is cut from the text: '＋
  // Cover' becomes 'Cover'.
  const label = t.uploadCover.replace(/^＋\s*/, '');
  // A cover that isn't the family's own can be replaced even on an unidentified book. Otherwise
  // the offer needs an identified book that has no cover or is just getting one; the second case
  // keeps the overlay, and its spinner, in place during the upload.
  const offersOwn =
    !isFixed && (isSetCover || ((!book.cover_url || coverUploading) && !unidentified));
  // Without a handler there is nothing to tap, which is the case for a fixed cover or an own cover
  // that this user may not edit. During an upload the handler stays but the button is disabled, so
  // no second one can be started from here.
  return (
    <MaybeButton
      accessibilityLabel={hasOwnCover ? t.menuChangeCover : label}
      disabled={coverUploading}
      onPress={
        isFixed || (hasOwnCover && !canEditCover)
          ? undefined
          : () => run(hasOwnCover ? editOwnCover : chooseCoverSource)
      }
    >
      <CoverThumb
        uri={coverOf(page)}
        title={book.title}
        titleOnTop={offersOwn}
        width={COVER_WIDTH}
        radius={10}
        pending={unidentified}
        scanShot={scanShot}
      />
      {offersOwn && (
        <View pointerEvents="none" style={[s.overlay, isSetCover ? s.bar : s.pill]}>
          {coverUploading ? (
            <ActivityIndicator size="small" color={WHITE} />
          ) : (
            <IconPlus size={13} strokeWidth={2.2} color={WHITE} />
          )}
          <Text style={s.overlayText}>{label}</Text>
        </View>
      )}
    </MaybeButton>
  );
}

/**
 * The link can stand alone: a scanned book without publisher and ISBN still lets the user say that
 * it is the wrong one.
 */
function Publication() {
  const { book, params, unidentified, run, t } = useBookPage();
  const s = useStyles();
  const text = joined(book.publisher, book.isbn);
  // A scan has opened the page, and may have found the wrong book.
  const isDoubtful = !!params.scanned && !unidentified;
  // An empty view would still take up a gap in the column of texts.
  if (!text && !isDoubtful) return null;
  return (
    <View style={s.publication}>
      {!!text && <Text style={s.fact}>{text}</Text>}
      {isDoubtful && (
        <Pressable accessibilityRole="button" hitSlop={8} onPress={() => run(askWhichBook)}>
          <Text style={s.link}>{t.bookHome.notThisScanned}</Text>
        </Pressable>
      )}
    </View>
  );
}

/** Ages, language and reputation at a glance. */
function Badges() {
  const { insight, unidentified, t } = useBookPage();
  const s = useStyles();
  // The fallback lets this work before there is any insight; both ages are then undefined.
  const { listen_age: listen, independent_read_age: solo } = insight ?? {};
  // Stands in for the listening age. An unidentified book is pending, an insight without that age
  // says it is unknown, and with no insight at all the badge is left out rather than claiming
  // anything.
  const unknownAge = unidentified ? t.badgePending : insight ? t.badgeAgeUnknown : null;
  const language = insight?.language_of_text;
  // A level alone isn't enough: level 2 with an empty list of evidence shows no badge, and neither
  // does level 0.
  const acclaim =
    !!insight && insight.acclaim > 0 && insight.acclaim_evidence.length > 0
      ? t.acclaimBadge[insight.acclaim]
      : null;
  // The order here is the order on screen. The labels double as React keys, so they should differ
  // from each other.
  const plain = [
    !listen && unknownAge,
    solo && t.soloAge(solo.min, solo.max),
    language && t.langBadge[language],
    acclaim,
  ].filter((label): label is string => !!label);
  // The listening age is drawn apart from `plain` in its own colours, so both have to be empty
  // before the row is dropped.
  if (!listen && plain.length === 0) return null;
  return (
    <View style={s.badges}>
      {listen && <Text style={[s.badge, s.ageBadge]}>{t.listenAge(listen.min, listen.max)}</Text>}
      {plain.map((label) => (
        <Text key={label} style={s.badge}>
          {label}
        </Text>
      ))}
    </View>
  );
}

/**
 * The lower corners of `bar` repeat the radius of 10 that `Cover` gives the thumbnail, so change
 * them together. The radius of `pill` is half its height of 26, which makes its ends round.
 */
const useStyles = themedStyles((c) => ({
  header: { flexDirection: 'row', alignItems: 'flex-start', gap: 16 },
  overlay: {
    position: 'absolute',
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 4,
    backgroundColor: 'rgba(21,15,8,0.62)',
  },
  bar: {
    right: 0,
    bottom: 0,
    left: 0,
    height: 28,
    borderBottomLeftRadius: 10,
    borderBottomRightRadius: 10,
  },
  pill: { bottom: 10, alignSelf: 'center', height: 26, paddingHorizontal: 10, borderRadius: 13 },
  overlayText: { fontFamily: Font.medium, fontSize: 11.5, lineHeight: 16, color: WHITE },
  texts: { flex: 1, gap: 4 },
  title: { fontFamily: Font.bold, fontSize: 20, lineHeight: 27, color: c.ink },
  author: { fontFamily: Font.medium, fontSize: 13.5, lineHeight: 19, color: c.ink2 },
  publication: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 8 },
  fact: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  link: { fontFamily: Font.semibold, fontSize: 12, lineHeight: 17, color: c.accentText },
  badges: { flexDirection: 'row', flexWrap: 'wrap', gap: 6, marginTop: 6 },
  badge: {
    paddingVertical: 3,
    paddingHorizontal: 8,
    borderRadius: Radius.chip / 2,
    overflow: 'hidden',
    fontFamily: Font.medium,
    fontSize: 11,
    lineHeight: 15,
    color: c.ink2,
    backgroundColor: c.chip,
  },
  ageBadge: { fontFamily: Font.semibold, color: c.tintInk, backgroundColor: c.tint },
}));
