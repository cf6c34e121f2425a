/*
 * Lists the other editions of a work on the book page, a few at first and all of them after a tap
 * on the link below. Each line gives the makers, the ISBN and what factsOf finds out about the
 * words, and a tap on it runs openEdition. The editions come from the page; only whether the list
 * is expanded is kept here.
 */
import { useState } from 'react';

import { type BookEdition } from '@/api/books';
import { IsbnLine } from '@/shelf/search/isbn-line';
import { type UiStrings } from '@/strings';
import { Card } from '@/ui/card';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';

import { useBookPage } from '../page/book-page';
import { BookLine, LineText } from './book-line';
import { MoreLink } from './more-link';
import { openEdition } from './open-edition';

const SHOWN = 3;

/** Says whether an edition has words, and in which language. */
function factsOf(
  { text_form: form, language_of_text: language, variants }: BookEdition,
  t: UiStrings,
) {
  const { forms } = t.myCopy;
  // Typed as a plain record, so that any language code can be looked up; one without a name gives
  // undefined, which is filtered out.
  const languages: Record<string, string> = t.reportModal.langValues;
  // Conditions that don't hold leave false in the list until the filter. A book without words may
  // say so in both form and language, so the language is skipped then and the fact appears once.
  return [
    form === 'wordless' && forms.wordless,
    form === 'added_text' && forms.added_text,
    language && language !== 'wordless' && languages[language],
    ...variants.map(
      ({ field, value }) =>
        field === 'text_form' && value === 'added_text' && `+${forms.added_text}`,
    ),
  ]
    .filter(Boolean)
    .join(' · ');
}

/** Other editions of the work; what the family has comes first. */
export function Editions() {
  const { editions, run, t } = useBookPage();
  const s = useStyles();
  const [expanded, setExpanded] = useState(false);
  // Stands after the hooks, because React needs the same hooks in each rendering.
  if (editions.length === 0) return null;
  // Two filters keep the given order within both groups and leave the page's own array as it is.
  const ordered = [
    ...editions.filter((edition) => edition.on_shelf),
    ...editions.filter((edition) => !edition.on_shelf),
  ];
  // With 3 editions there is no link; with 4, three show and the link is given the number of all,
  // 4.
  const isCut = !expanded && editions.length > SHOWN;
  return (
    <Card style={s.card}>
      <Text accessibilityRole="header" style={s.title}>
        {t.editionsTitle}
      </Text>
      {(isCut ? ordered.slice(0, SHOWN) : ordered).map((edition, at) => {
        // Empty if both are missing, and then the line is left out.
        const by = [edition.author, edition.publisher].filter(Boolean).join(' · ');
        const facts = factsOf(edition, t);
        return (
          <BookLine
            key={edition.id}
            title={edition.title}
            cover={edition.cover_url}
            first={at === 0}
            chip={edition.on_shelf ? t.editionsOnShelf : null}
            onPress={() => run(openEdition, edition.id)}
          >
            {!!by && <LineText text={by} lines={2} />}
            <IsbnLine isbn={edition.isbn} />
            {!!facts && <LineText text={facts} />}
          </BookLine>
        );
      })}
      {isCut && (
        <MoreLink label={t.editionsMore(editions.length)} onPress={() => setExpanded(true)} />
      )}
    </Card>
  );
}

const useStyles = themedStyles((c) => ({
  card: { paddingBottom: 6 },
  title: {
    marginBottom: 4,
    fontFamily: Font.bold,
    fontSize: 17,
    lineHeight: 24,
    color: c.ink,
  },
}));
