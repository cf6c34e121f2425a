import { type ReactNode } from 'react';
import { ActivityIndicator, Pressable, View } from 'react-native';

import { useMyAccess } from '@/api/access';
import { useIsGuest } from '@/api/guest';
import { typedIsbn } from '@/lib/search-tokens';
import { type Child } from '@/store/children';
import { useServiceOffers } from '@/sync/service-offers';
import { GuestHint } from '@/ui/guest-hint';
import { IconChevronDown } from '@/ui/icons';
import { openRoute } from '@/ui/open-route';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { FoundBookCard, PickButton, WantButton } from './found-book-card';
import {
  aiCard,
  type FoundCard,
  knownCard,
  type NamingPick,
  outsideCard,
  pickOf,
  typedCard,
  withoutRepeats,
} from './found-cards';
import { type FoundActions, useFoundActions } from './use-found-actions';
import { booksOf, useWebSearch, type WebSearch } from './use-web-search';

interface WebBookResultsProps {
  query: string;
  /** The child for whom the books are wished, and whose age they should fit. */
  child: Child | null;
  /** Books that the page's own list has already, and that aren't shown here again. */
  excludeIds: ReadonlySet<string>;
  /** Books at home, for which nobody needs to wish. Left out where `excludeIds` names them. */
  ownedIds?: ReadonlySet<string>;
  /** The barcode that needs a name: every book can be picked for it. */
  scanIsbn?: string | null;
  onPickForScan?: (pick: NamingPick) => void;
  /**
   * Offers at once to use the typed text as the title. Otherwise, the offer comes once the search
   * outside the catalogue has ended.
   */
  wantsTitle?: boolean;
  /** Puts a book with the typed title on the wish list instead of opening its page. */
  wishesTitle?: boolean;
}

/** The books that a search finds in the catalogue and beyond, below the family's own matches. */
export function WebBookResults({ query, ...props }: WebBookResultsProps) {
  const isGuest = useIsGuest();
  const { searchHint } = useStrings().guest;
  const actions = useFoundActions(props.child);
  const asked = query.trim();
  if (!asked) return null;
  if (isGuest) return <GuestHint text={searchHint} />;
  return <Results key={asked} query={asked} actions={actions} {...props} />;
}

function Results({ actions, ...props }: WebBookResultsProps & { actions: FoundActions }) {
  const { query, child, excludeIds, ownedIds = excludeIds, scanIsbn, onPickForScan } = props;
  const t = useStrings();
  const s = useStyles();
  // The AI search finds books by what they are about, which only evaluations tell.
  const offers = useServiceOffers();
  const { evaluates } = offers;
  const search = useWebSearch(query, excludeIds, offers);
  const { isChild } = useMyAccess();
  const isOver = search.outside === 'failed' || Array.isArray(search.outside);
  const isbn = typedIsbn(query);
  const takeTitle = () => {
    if (scanIsbn && onPickForScan) {
      onPickForScan({ title: query, author: null, cover: null, from: null });
    } else if (props.wishesTitle) actions.wish(typedCard(query));
    else actions.open(typedCard(query));
  };
  const typed = !isChild && (props.wantsTitle || isOver) && (
    <Link
      label={isbn ? t.webSearch.useIsbn(isbn) : t.webSearch.useTyped(query)}
      onPress={isbn ? () => openRoute(`/open-book?isbn=${isbn}`) : takeTitle}
    />
  );

  const draw = (cards: FoundCard[]) =>
    withoutRepeats(cards).map((card) => (
      <FoundBookCard
        key={card.key}
        card={card}
        child={child}
        onOpen={() => actions.open(card)}
        button={
          scanIsbn && onPickForScan ? (
            <PickButton onPress={() => onPickForScan(pickOf(card))} />
          ) : ownedIds.has(actions.idOf(card) ?? '') ? (
            <Text style={s.owned}>{t.webSearch.haveBadge}</Text>
          ) : (
            <WantButton
              title={card.record.title}
              busy={actions.busy.has(card.key)}
              wished={actions.wished.has(card.key)}
              onPress={() => actions.wish(card)}
            />
          )
        }
      />
    ));
  const known = booksOf(search.known).filter(({ id }) => !excludeIds.has(id));
  // Also counts the books that are already shown further up.
  const isMore = booksOf(search.known).length > 0;
  const found = (
    <>
      {known.length > 0 && (
        <>
          <Text accessibilityRole="header" style={s.label}>
            {t.webSearch.known}
          </Text>
          {draw(known.map((book) => knownCard(book, t)))}
        </>
      )}
      <OutsideBooks search={search} draw={draw} />
      {evaluates ? (
        <AiBooks query={query} search={search} draw={draw} hasKnown={isMore} />
      ) : (
        Array.isArray(search.outside) &&
        search.outside.length === 0 && <Nothing query={query} isMore={isMore} />
      )}
    </>
  );
  // The button for the typed title stays the same one when the books arrive. Otherwise, a tap at this
  // moment would be lost.
  return (
    <View style={s.results}>
      {search.known === 'loading' ? <Waiting text={t.webSearch.searching} /> : found}
      {typed}
    </View>
  );
}

/** Says that a search has found nothing, or nothing more than what stands above. */
function Nothing({ query, isMore }: { query: string; isMore: boolean }) {
  const { webSearch: t, byHand } = useStrings();
  const { readsPhotos } = useServiceOffers();
  const s = useStyles();
  const none = readsPhotos ? t.aiEmpty(query) : byHand.notFound(query);
  return <Text style={s.line}>{isMore ? t.aiNoMore : none}</Text>;
}

interface SectionProps {
  search: WebSearch;
  draw: (cards: FoundCard[]) => ReactNode;
}

function OutsideBooks({ search, draw }: SectionProps) {
  const { outside, searchOutside } = search;
  const t = useStrings();
  const s = useStyles();
  if (outside === 'idle') return <MoreButton label={t.webSearch.more} onPress={searchOutside} />;
  if (outside === 'loading') return <Waiting text={t.webSearch.searching} />;
  if (outside === 'failed') return <Failure why={search.failure.outside} onRetry={searchOutside} />;
  if (outside.length === 0) return null;
  return (
    <>
      <View>
        <Text accessibilityRole="header" style={s.label}>
          {t.webSearch.more}
        </Text>
        <Text style={s.note}>{t.webSearch.extNote}</Text>
      </View>
      {draw(outside.map((book) => outsideCard(book, t)))}
    </>
  );
}

interface AiBooksProps extends SectionProps {
  query: string;
  /** Some books of the catalogue stand above. */
  hasKnown: boolean;
}

function AiBooks({ query, search, draw, hasKnown }: AiBooksProps) {
  const t = useStrings();
  const s = useStyles();
  const { ai, outside, paging, isListed } = search;
  if (ai === 'loading') return <Waiting text={t.webSearch.aiSearching(query)} />;
  if (ai === 'idle') {
    return Array.isArray(outside) ? (
      <Link label={t.webSearch.aiLink(query)} onPress={search.searchAi} />
    ) : null;
  }
  // The page already says further up why the search has failed.
  if (outside === 'failed' && booksOf(ai).length === 0) return null;
  if (ai === 'failed') return <Failure why={search.failure.ai} onRetry={search.searchAi} />;
  if (ai.length === 0) {
    return <Nothing query={query} isMore={hasKnown || booksOf(outside).length > 0} />;
  }
  const fresh = ai.filter((book) => !isListed(book));
  // These books are at home, and the AI knows that they are about the query. The shelf's own search
  // has missed them, since it only looks at title, author, series and ISBN.
  const above = new Set(booksOf(search.known).map(({ id }) => id));
  const atHome = ai.filter(
    (book) => book.id && book.on_shelf && isListed(book) && !above.has(book.id),
  );
  return (
    <>
      <Text accessibilityRole="header" style={s.label}>
        {t.webSearch.aiSection}
      </Text>
      {atHome.length > 0 ? (
        <Text style={s.line}>
          {t.webSearch.aiAtHome(
            atHome.map(({ title }) => t.common.bookTitle(title)).join(t.common.listSep),
          )}
        </Text>
      ) : (
        fresh.length === 0 && <Text style={s.line}>{t.webSearch.aiAllKnown}</Text>
      )}
      {draw(fresh.map((book) => aiCard(book, t)))}
      {paging === 'idle' && <MoreButton label={t.webSearch.aiMore} onPress={search.searchMore} />}
      {paging === 'loading' && <Waiting text={t.webSearch.aiMoreLoading} />}
      {paging === 'exhausted' && <Text style={s.line}>{t.webSearch.aiNoMore}</Text>}
    </>
  );
}

function Failure({ why, onRetry }: { why: string; onRetry: () => void }) {
  const { errors } = useStrings();
  const s = useStyles();
  return (
    <View>
      <Text accessibilityRole="alert" style={s.line}>
        {why}
      </Text>
      <MoreButton label={errors.crashRetry} onPress={onRetry} />
    </View>
  );
}

export function Link({ label, onPress }: { label: string; onPress: () => void }) {
  const s = useStyles();
  return (
    <Pressable accessibilityRole="button" hitSlop={8} onPress={onPress}>
      <Text style={s.link}>{label}</Text>
    </Pressable>
  );
}

function Waiting({ text }: { text: string }) {
  const s = useStyles();
  const { accent } = useColors();
  return (
    <View style={s.waiting}>
      <ActivityIndicator size="small" color={accent} />
      <Text accessibilityLiveRegion="polite" style={s.waitingText}>
        {text}
      </Text>
    </View>
  );
}

function MoreButton({ label, onPress }: { label: string; onPress: () => void }) {
  const s = useStyles();
  const { ink2 } = useColors();
  return (
    <Pressable accessibilityRole="button" onPress={onPress} style={s.more}>
      <Text style={s.moreText}>{label}</Text>
      <IconChevronDown size={14} strokeWidth={2.2} color={ink2} />
    </Pressable>
  );
}

const useStyles = themedStyles((c) => ({
  results: { gap: 10 },
  label: { marginTop: 8, fontFamily: Font.semibold, fontSize: 13, color: c.ink2 },
  note: { marginTop: 2, fontFamily: Font.regular, fontSize: 12, color: c.ink3 },
  line: {
    paddingVertical: 8,
    fontFamily: Font.regular,
    fontSize: 13,
    lineHeight: 20,
    color: c.ink3,
    textAlign: 'center',
  },
  owned: { fontFamily: Font.semibold, fontSize: 12, color: c.ink3 },
  link: {
    paddingVertical: 10,
    fontFamily: Font.semibold,
    fontSize: 14,
    lineHeight: 20,
    color: c.accentText,
    textAlign: 'center',
  },
  waiting: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 10,
    paddingVertical: 16,
  },
  waitingText: {
    flexShrink: 1,
    fontFamily: Font.regular,
    fontSize: 13,
    lineHeight: 19,
    color: c.ink3,
  },
  more: {
    height: 44,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 6,
    borderRadius: Radius.inner,
    backgroundColor: c.chipSoft,
  },
  moreText: { fontFamily: Font.semibold, fontSize: 14, color: c.ink2 },
}));
