/*
 * Draws one found book as a card, with two slots that the caller fills: `badges` below the text
 * lines and `end` beside them. The badges defined here are made for those slots. Only the cover
 * and the texts belong to the pressable part; `end` lies outside it, so a button placed there gets
 * its own presses.
 */
import { type ReactNode } from 'react';
import { View } from 'react-native';

import { IsbnLine } from '@/shelf/search/isbn-line';
import { CoverThumb } from '@/ui/cover-thumb';
import { MaybeButton } from '@/ui/maybe-button';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

/**
 * Only the title is required, so candidates from different sources fit as they are.
 */
interface FoundBook {
  title: string;
  author?: string | null;
  publisher?: string | null;
  cover_url?: string | null;
  isbn?: string | null;
  /**
   * Without it the set line is left out, even if `volume_no` is known.
   */
  set_title?: string | null;
  volume_no?: number | null;
}

interface CandidateCardProps {
  book: FoundBook;
  /**
   * Left out where the card is only shown, as in `CandidateSheet`.
   */
  onPress?: () => void;
  /** Under the book's lines. */
  badges?: ReactNode;
  /** At the card's end. */
  end?: ReactNode;
}

/** A book that a cover may mean. */
export function CandidateCard({ book, onPress, badges, end }: CandidateCardProps) {
  const t = useStrings();
  const s = useStyles();
  const { title, author, publisher, set_title: set, volume_no: no } = book;
  // Missing names are dropped before the join, so an author without a publisher stands there with
  // no dot. If both are missing, `pubPending` fills the line.
  return (
    <View style={s.card}>
      <MaybeButton onPress={onPress} style={s.main}>
        <CoverThumb uri={book.cover_url ?? null} title={title} width={44} radius={5} />
        <View style={s.texts}>
          <Text numberOfLines={2} style={s.title}>
            {title}
          </Text>
          {!!set && (
            <Text numberOfLines={1} style={s.line}>
              {t.setBreadcrumb(set, no)}
            </Text>
          )}
          <Text numberOfLines={1} style={s.line}>
            {[author, publisher].filter(Boolean).join(' · ') || t.lookup.pubPending}
          </Text>
          <IsbnLine isbn={book.isbn} />
          {badges}
        </View>
      </MaybeButton>
      {end}
    </View>
  );
}

interface BadgeProps {
  label: string;
  /** Muted colours, for every badge but the one that says "on the shelf". */
  quiet?: boolean;
}

export function CandidateBadge({ label, quiet = false }: BadgeProps) {
  // `quiet` comes later in the style array and so replaces both colours of `badge`.
  const s = useStyles();
  return <Text style={[s.badge, quiet && s.quiet]}>{label}</Text>;
}

/** Whether the family has the book, or had it. */
export function ShelfBadge({ book }: { book: { on_shelf?: boolean; away?: boolean } }) {
  // `on_shelf` wins if both flags are set; with neither there is no badge.
  const { lookup: t } = useStrings();
  if (book.on_shelf) return <CandidateBadge label={t.matchOnShelf} />;
  return book.away ? <CandidateBadge label={t.matchAway} quiet /> : null;
}

const useStyles = themedStyles((c) => ({
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    padding: 12,
    borderRadius: Radius.inner,
    backgroundColor: c.surface,
  },
  main: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 12 },
  texts: { flex: 1, alignItems: 'flex-start', gap: 2 },
  title: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 20, color: c.ink },
  line: { fontFamily: Font.regular, fontSize: 12, lineHeight: 17, color: c.ink3 },
  badge: {
    paddingHorizontal: 9,
    paddingVertical: 3,
    borderRadius: 10,
    overflow: 'hidden',
    fontFamily: Font.medium,
    fontSize: 11,
    lineHeight: 15,
    color: c.accentText,
    backgroundColor: c.tint,
  },
  quiet: { color: c.inkMid, backgroundColor: c.track },
}));
