/*
 * Shows a carousel of things to say about the book. Prompts for the book's own pages are
 * preferred; failing those, the cards come from a deck chosen by the child's age, the mode and
 * whether the book is wordless. That choice also settles the title and what stands beside it. The
 * text of a card is put together from its parts only when the card is drawn.
 */
import { Pressable, View } from 'react-native';

import { ageMonths, formatAge } from '@/api/current-child';
import { IconHelp } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, ON_DARK, Radius, Space, themedStyles } from '@/ui/theme';
import { useColumn } from '@/ui/use-column';

import { quoteLanguage } from '../load-session';
import { useSession } from '../session';
import { type TipPart } from '../tip-texts';
import { assembleTip, type TipDeck, tipDeckFor } from '../tips';
import { Carousel } from './carousel';
import { SectionHead } from './section-head';

/**
 * Both page prompts and deck items are brought into this shape, so that one carousel can draw
 * either.
 */
interface TipCard {
  key: string;
  parts: TipPart[];
}

/** The deck from a random card on, so that not every evening begins alike. */
function cardsOf(deck: TipDeck, offset: number): TipCard[] {
  if (deck.kind === 'none') return [];
  // The remainder keeps the start inside the deck: offset 7 with five items starts at 2 and gives
  // the order 2, 3, 4, 0, 1. No card is lost or repeated.
  const start = offset % deck.items.length;
  return [...deck.items.slice(start), ...deck.items.slice(0, start)].map(({ parts }) => ({
    key: parts.map(({ zh }) => zh).join(''),
    parts,
  }));
}

/**
 * Whether there is a child is passed separately, because a missing birthday alone doesn't tell a
 * child of unknown age from no child at all.
 */
export const useTipDeck = (): TipDeck => {
  const { child, wordless, mode } = useSession();
  return tipDeckFor(ageMonths(child?.birthday), wordless, !!child, mode);
};

interface TipSectionProps {
  onLevels: () => void;
  onSource: () => void;
}

/** What to say about this book, to this child. */
export function TipSection({ onLevels, onSource }: TipSectionProps) {
  const s = useStyles();
  const { width } = useColumn();
  const { t, uiLang, book, contentLang, child, tipOffset } = useSession();
  const { coread } = t;
  const deck = useTipDeck();
  // A solo deck puts the book's prompts aside even if there are some. A book that is missing or
  // has no insight gives an empty list, which leads to the deck.
  const prompts = deck.kind === 'solo' ? [] : (book?.insight?.page_prompts ?? []);
  const hasPrompts = prompts.length > 0;
  const cards = hasPrompts
    ? prompts.map(({ no, parts }) => ({ key: `page-${no}`, parts }))
    : cardsOf(deck, tipOffset);
  // This has to stay below the hooks, since React needs the same ones to run at each render, with
  // or without cards.
  if (cards.length === 0) return null;

  const titles = { solo: coread.tipsTitleSolo, wordless: coread.tipsTitleWordless };
  // The cast only satisfies the type checker. A kind without an entry, such as `blank`, finds
  // undefined and falls back to the general title, and so does a book with page prompts, whatever
  // its deck.
  const title = (!hasPrompts && titles[deck.kind as 'solo']) || coread.tipsTitle;
  const age = formatAge(child?.birthday, uiLang);
  const quoted = quoteLanguage(book, contentLang, uiLang);
  return (
    <View>
      <SectionHead title={title}>
        {hasPrompts && <HelpLink label={coread.pagesInfoTitle} onPress={onSource} />}
        {!hasPrompts && deck.kind === 'blank' && (
          <HelpLink
            label={age ? coread.tipLevel(deck.level, age) : coread.tipLevelNoChild(deck.level)}
            shown
            onPress={onLevels}
          />
        )}
        {!hasPrompts && deck.kind === 'solo' && <Text style={s.label}>{coread.tipSoloTag}</Text>}
      </SectionHead>
      <Carousel
        items={cards}
        width={width - 2 * Space.page}
        keyOf={(card) => card.key}
        draw={({ parts }) => (
          <View style={s.card}>
            <Text numberOfLines={4} style={s.text}>
              {assembleTip(parts, uiLang, quoted)}
            </Text>
          </View>
        )}
      />
    </View>
  );
}

interface HelpLinkProps {
  label: string;
  /** Whether the label stands beside the question mark, and is not only for screen readers. */
  shown?: boolean;
  onPress: () => void;
}

/**
 * The label is part of the button, and is set as its accessibility label as well, so the button
 * has a name even when just the icon is drawn. With the slop, the icon of 15 can be pressed over a
 * width of 35.
 */
function HelpLink({ label, shown = false, onPress }: HelpLinkProps) {
  const s = useStyles();
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={label}
      hitSlop={10}
      onPress={onPress}
      style={s.help}
    >
      {shown && <Text style={s.label}>{label}</Text>}
      <IconHelp size={15} color={ON_DARK.ink3} />
    </Pressable>
  );
}

const useStyles = themedStyles(() => ({
  help: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  label: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 18, color: ON_DARK.ink3 },
  card: {
    minHeight: 128,
    justifyContent: 'center',
    padding: 18,
    borderRadius: Radius.card,
    backgroundColor: ON_DARK.fill,
  },
  text: { fontFamily: Font.medium, fontSize: 17, lineHeight: 26, color: ON_DARK.ink },
}));
