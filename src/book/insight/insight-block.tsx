/*
 * Lays out the evaluation as a column: a row for page photos, then summary, content notes,
 * abilities, ages, levels and reputation. InsightBlock sets the order, and the parts defined below
 * it read the book page themselves and return null when they have nothing to show, so the column
 * needs no conditions for that. Presses open a sheet of the page or go through run, which is given
 * functions that take the page. The child's age changes both the order and the choice of cards.
 */
import { ActivityIndicator, Pressable, View } from 'react-native';

import { isSchoolAge } from '@/api/current-child';
import { Card } from '@/ui/card';
import { IconCamera, IconHelp } from '@/ui/icons';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, Radius, Space, themedStyles, useColors } from '@/ui/theme';

import { AgeRulerCard } from '../ages/age-ruler-card';
import { LevelingCard } from '../levels/leveling-card';
import { useBookPage } from '../page/book-page';
import { isThin } from '../page/is-thin';
import { photographPages } from '../page-shots/photograph-pages';
import { AbilityList } from './ability-list';
import { ContentNotesCard } from './content-notes-card';
import { doubanRating, RatingsStrip } from './ratings-strip';
import { startSupplement } from './supplement-actions';

/** What the evaluation says of the book. */
export function InsightBlock() {
  const { insight, child, community, levels, sheets, noteAgesAt, uiLang, t } = useBookPage();
  const s = useStyles();
  // The parts below test insight again, because each reads the page on its own and cannot rely on
  // this check.
  if (!insight) return null;
  // For a child of school age, what happens in the book matters more than what it trains. So the
  // notes on its content come early, and the list of abilities is left out.
  const schoolAge = isSchoolAge(child?.birthday);
  // ContentNotes is placed once in either case, third for school age and last otherwise. The y
  // given to noteAgesAt is measured from the top of this block, since onLayout reports a position
  // within the parent, and it is reported again when that layout changes. Without a listen_age
  // there is no age card and no position.
  return (
    <View style={s.block}>
      <PagesRow />
      <Summary />
      {schoolAge && <ContentNotes />}
      {!schoolAge && <Abilities />}
      {insight.listen_age && (
        <View onLayout={({ nativeEvent }) => noteAgesAt(nativeEvent.layout.y)}>
          <AgeRulerCard
            t={t}
            lang={uiLang}
            listen={insight.listen_age}
            solo={insight.independent_read_age}
            child={child}
            community={community}
            onHelp={() => sheets.open('ageData')}
            onRuleHelp={() => sheets.open('ageRule')}
          />
        </View>
      )}
      <LevelingCard leveling={insight.leveling} levels={levels} lang={uiLang} />
      <Reputation />
      {!schoolAge && <ContentNotes />}
    </View>
  );
}

/** Where little is published, photographed pages make the evaluation better. */
function PagesRow() {
  const page = useBookPage();
  const { insight, canPageEvidence, analyzing, readingPages, pageDraftCount, run, t } = page;
  const s = useStyles();
  const c = useColors();
  // While the service reads photos of a list of volumes, this row would wrongly promise a better
  // evaluation.
  if (!insight || !isThin(insight) || !canPageEvidence || page.catalogReading) return null;
  // An evaluation under way for another reason hides the row; one that reads pages keeps it, to
  // show the progress.
  if (analyzing && !readingPages) return null;
  // Drafts count only while nothing is being read, so the labels cannot compete: with 4 drafts the
  // row offers a retry for 4, and once reading starts it says that instead.
  const isKept = pageDraftCount > 0 && !readingPages;
  const action = readingPages
    ? t.lowEvidenceReading
    : isKept
      ? t.pageEvidence.retryEntry(pageDraftCount)
      : t.lowEvidenceCta;
  // During reading the row stays but is disabled, so photographPages cannot be started a second
  // time from here.
  return (
    <Pressable
      accessibilityRole="button"
      disabled={readingPages}
      onPress={() => run(photographPages)}
      style={({ pressed }) => [s.pages, pressed && s.pressed]}
    >
      <View style={s.circle}>
        {readingPages ? (
          <ActivityIndicator size="small" color={c.accentText} />
        ) : (
          <IconCamera size={18} color={c.accentText} />
        )}
      </View>
      <View style={s.texts}>
        <Text style={s.small}>{isKept ? t.pageEvidence.retryTitle : t.lowEvidence}</Text>
        <Text style={[s.do, readingPages && s.quiet]}>{action}</Text>
      </View>
      {!readingPages && <MIcon name="chevronRight" size={18} color={c.chevron} />}
    </Pressable>
  );
}

function Summary() {
  const { insight, t } = useBookPage();
  const s = useStyles();
  // Genres and themes are not shown on their own: without a summary the whole card is left out.
  if (!insight?.summary) return null;
  // genres may be absent while themes is always a list, hence the different tests of their length.
  // Genres are keys that t.genres translates, and themes are shown as they come. Both serve as
  // React keys, so a value should not occur twice in its list.
  const { genres, themes } = insight;
  return (
    <Card style={s.card}>
      <Text accessibilityRole="header" style={s.title}>
        {t.summaryTitle}
      </Text>
      <Text style={s.text}>{insight.summary}</Text>
      {(themes.length > 0 || !!genres?.length) && (
        <View style={s.chips}>
          {genres?.map((genre) => (
            <Text key={genre} style={[s.chip, s.genre]}>
              {t.genres[genre]}
            </Text>
          ))}
          {themes.map((theme) => (
            <Text key={theme} style={s.chip}>
              {theme}
            </Text>
          ))}
        </View>
      )}
    </Card>
  );
}

function Abilities() {
  const { insight, sheets, uiLang, t } = useBookPage();
  const s = useStyles();
  const c = useColors();
  // AbilityList makes a row for each known key, so without this test an evaluation with no
  // abilities would show a full list of zeros.
  if (!insight || insight.abilities.length === 0) return null;
  // For a thin evaluation the list is dimmed to mark it as less certain, but its rows can still be
  // unfolded. The title and caption keep their full strength.
  return (
    <Card style={s.card}>
      <View style={s.head}>
        <Text accessibilityRole="header" style={[s.title, s.texts]}>
          {t.abilitiesTitle}
        </Text>
        <Pressable
          accessibilityRole="button"
          hitSlop={8}
          onPress={() => sheets.open('abilityHelp')}
          style={s.tag}
        >
          <Text style={s.small}>{t.aiTag}</Text>
          <IconHelp size={13} color={c.ink3} />
        </Pressable>
      </View>
      <Text style={s.small}>{t.abilityCaption}</Text>
      <View style={isThin(insight) && s.unsure}>
        <AbilityList insight={insight} lang={uiLang} />
      </View>
    </Card>
  );
}

function Reputation() {
  const { insight, t } = useBookPage();
  const s = useStyles();
  if (!insight) return null;
  const { acclaim_evidence: acclaim, review_digest: digest, ratings } = insight;
  // A rating counts if doubanRating finds one or there is one for goodreads. Without either, a
  // single line of acclaim or a digest is still enough for the card.
  const isRated = !!doubanRating(insight) || !!ratings.goodreads;
  if (!isRated && acclaim.length === 0 && !digest) return null;
  // The line above the digest is drawn only when a rating or some acclaim stands over it; with a
  // digest alone it would sit right under the card's title.
  return (
    <Card style={s.card}>
      <Text accessibilityRole="header" style={s.title}>
        {t.acclaimTitle}
      </Text>
      <RatingsStrip insight={insight} t={t} />
      {acclaim.map((line) => (
        <View key={line} style={s.bullet}>
          <View style={s.dot} />
          <Text style={[s.text, s.texts]}>{line}</Text>
        </View>
      ))}
      {!!digest && (
        <View style={(isRated || acclaim.length > 0) && s.divided}>
          <Text style={s.heading}>{t.reviewTitle}</Text>
          <Text style={s.text}>{digest}</Text>
        </View>
      )}
    </Card>
  );
}

/**
 * Turns the flags of the page into callbacks or undefined, the form in which ContentNotesCard
 * learns what it may offer. A child gets no card at all.
 */
function ContentNotes() {
  const page = useBookPage();
  const { insight, access, canReport, canPageEvidence, analyzing, sheets, run } = page;
  if (!insight || access.isChild) return null;
  // catalogReading is ruled out both here and in readingPages below, so while a list of volumes is
  // being read the card neither offers photos nor claims that pages are being read for it.
  const mayShoot = canPageEvidence && !analyzing && !page.catalogReading;
  // Searching for notes and adding one both depend on canReport, while photographing depends on
  // mayShoot alone.
  return (
    <ContentNotesCard
      insight={insight}
      supplementing={page.supplementing}
      readingPages={page.readingPages && !page.catalogReading}
      onSupplement={canReport ? () => run(startSupplement) : undefined}
      onReport={canReport ? () => sheets.open('contentNote') : undefined}
      onShootPages={mayShoot ? () => run(photographPages) : undefined}
    />
  );
}

/**
 * chip needs overflow hidden, as iOS otherwise does not clip the background of a text to its
 * rounded corners. genre comes after chip in the style list, so its colour wins. The dot of a
 * bullet is 5 high in a line of 22, and its top margin of 9 puts it near the middle of the first
 * line.
 */
const useStyles = themedStyles((c) => ({
  block: { gap: Space.cardGap },
  card: { gap: 10 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  title: { fontFamily: Font.bold, fontSize: 17, lineHeight: 24, color: c.ink },
  heading: {
    marginBottom: 4,
    fontFamily: Font.semibold,
    fontSize: 14,
    lineHeight: 20,
    color: c.ink,
  },
  text: { fontFamily: Font.regular, fontSize: 14, lineHeight: 22, color: c.ink2 },
  texts: { flex: 1, gap: 1 },
  small: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  pages: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    padding: 14,
    borderRadius: Radius.card,
    backgroundColor: c.tintSoft,
  },
  pressed: { opacity: 0.7 },
  circle: {
    width: 38,
    height: 38,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 19,
    backgroundColor: c.tint,
  },
  do: { fontFamily: Font.semibold, fontSize: 13.5, lineHeight: 20, color: c.accentText },
  quiet: { color: c.ink3 },
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 6, marginTop: 2 },
  chip: {
    paddingVertical: 4,
    paddingHorizontal: 10,
    borderRadius: 8,
    overflow: 'hidden',
    fontFamily: Font.medium,
    fontSize: 12,
    lineHeight: 17,
    color: c.ink2,
    backgroundColor: c.chipSoft,
  },
  genre: { color: c.accentText },
  tag: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  unsure: { opacity: 0.55 },
  bullet: { flexDirection: 'row', gap: 9 },
  dot: { width: 5, height: 5, marginTop: 9, borderRadius: 3, backgroundColor: c.accent },
  divided: { marginTop: 4, paddingTop: 14, borderTopWidth: 1, borderTopColor: c.line },
}));
