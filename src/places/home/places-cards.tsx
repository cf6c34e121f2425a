/*
 * Stacks two folding cards in one scroll view, the bookcases above the lenders, and shares the
 * sheet's height between them. The lenders' card is measured after layout, and what it and the
 * title leave over becomes the room for the grid of bookcases. Whether the lenders' card is open
 * follows from the user's last tap, the reason for the visit, the stored value or the window's
 * height, in that order. Taps on tiles and lenders go straight up to the parent.
 */
import { useState } from 'react';
import { type LayoutChangeEvent, ScrollView, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { kvSet } from '@/store/kv';
import { type Lender } from '@/store/lenders';
import { type Bookcase } from '@/store/locations';
import { useAwaitingFirstSync } from '@/sync/first-sync';
import { sheetBodyMax } from '@/ui/bottom-sheet';
import { FirstSyncWait } from '@/ui/first-sync-wait';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';
import { useColumn } from '@/ui/use-column';
import { useStrings } from '@/ui/use-strings';

import { FoldingCard } from './folding-card';
import { CARD_MARGIN } from './grid-height';
import { LenderRows } from './lender-rows';
import { ShelfGrid } from './shelf-grid';

/**
 * The key under which toggleLenders writes '1' or '0'. The screen reads it with the lists and
 * passes the value back in as storedOpen.
 */
export const LENDERS_OPEN = 'locations_lender_open';
/**
 * From this window height on, the lenders' card is open by default. LocationsScreen uses the same
 * limit to choose smaller photos below it.
 */
export const TALL_WINDOW = 760;
/**
 * Taken off the column's width, together with the card's margin on both sides, to get the width of
 * the grid.
 */
const SIDES = 48;
const GAP = 12;

const sum = (numbers: number[]) => numbers.reduce((all, one) => all + one, 0);

interface PlacesCardsProps {
  bookcases: Bookcase[];
  lenders: Lender[];
  /** Whether the lenders' card was open the last time: '1' or '0', null when nothing is stored. */
  storedOpen: string | null;
  /** True when the user has come for the lenders, whose card is then open. */
  forLenders: boolean;
  canEdit: boolean;
  onOpen: (bookcaseId: string) => void;
  onMerge: (sourceId: string, targetId: string) => void;
  onLender: (lender: Lender) => void;
  /**
   * Height of the sheet's title, 0 until it has been laid out.
   */
  titleHeight: number;
}

/** The bookcases at home, and the lenders below them. */
export function PlacesCards({ bookcases, lenders, canEdit, ...props }: PlacesCardsProps) {
  const s = useStyles();
  const { home, locationsPage: t } = useStrings();
  // Chooses the text of an empty card: before the first sync is through, an empty list doesn't yet
  // mean that there is nothing.
  const awaitsSync = useAwaitingFirstSync();
  const window = useWindowDimensions();
  const { width } = useColumn();
  const insets = useSafeAreaInsets();
  // Not stored, unlike the lenders' card: the bookcases start unfolded each time.
  const [homeOpen, setHomeOpen] = useState(true);
  // Null means that the user hasn't decided. The || turns a false forLenders into null, because
  // false would force the card shut and hide the stored value.
  const [toggled, setToggled] = useState<boolean | null>(props.forLenders || null);
  // With nothing stored, the height decides: a window of 800 opens the card and one of 700 leaves
  // it folded.
  const stored = props.storedOpen ? props.storedOpen === '1' : window.height >= TALL_WINDOW;
  const lendersOpen = toggled ?? stored;
  // Measured height of the lenders' card, which changes when it folds. While this or the title's
  // height is 0, the grid gets null for its room. Afterwards, a room of 600 and a card of 180
  // leave 600 - 180 - 12 = 408.
  const [below, setBelow] = useState(0);

  const room = sheetBodyMax(window.height, insets, true) - props.titleHeight;
  // Both lines use the value from before the tap, so an open card is set to false and stored as
  // '0'. If storing fails, the card still folds, since toggled outranks the stored value.
  const toggleLenders = () => {
    setToggled(!lendersOpen);
    kvSet(LENDERS_OPEN, lendersOpen ? '0' : '1').catch(() => undefined);
  };
  return (
    <FirstSyncWait unless={bookcases.length + lenders.length > 0}>
      <ScrollView
        style={{ maxHeight: room }}
        showsVerticalScrollIndicator={false}
        contentContainerStyle={s.cards}
      >
        <FoldingCard
          title={t.homeSection}
          meta={
            bookcases.length > 0
              ? t.homeMeta(bookcases.length, sum(bookcases.map(({ count }) => count)))
              : ''
          }
          open={homeOpen}
          onToggle={() => setHomeOpen(!homeOpen)}
        >
          {bookcases.length > 0 ? (
            <ShelfGrid
              bookcases={bookcases}
              width={width - SIDES - 2 * CARD_MARGIN}
              available={props.titleHeight && below ? room - below - GAP : null}
              canMerge={canEdit}
              onOpen={props.onOpen}
              onMerge={props.onMerge}
            />
          ) : (
            <Text style={s.empty}>{awaitsSync ? home.preparing : t.emptyHome}</Text>
          )}
        </FoldingCard>
        <View
          onLayout={({ nativeEvent }: LayoutChangeEvent) => setBelow(nativeEvent.layout.height)}
        >
          <FoldingCard
            title={t.lenderSection}
            meta={
              lenders.length > 0
                ? t.lenderMeta(lenders.length, sum(lenders.map((lender) => lender.at_home)))
                : ''
            }
            open={lendersOpen}
            onToggle={toggleLenders}
          >
            {lenders.length > 0 ? (
              <LenderRows lenders={lenders} onMenu={canEdit ? props.onLender : undefined} />
            ) : (
              <Text style={s.empty}>{awaitsSync ? home.preparing : t.emptyLender}</Text>
            )}
          </FoldingCard>
        </View>
      </ScrollView>
    </FirstSyncWait>
  );
}

const useStyles = themedStyles((c) => ({
  cards: { gap: GAP },
  empty: {
    paddingHorizontal: 4,
    paddingBottom: 8,
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 21,
    color: c.ink3,
  },
}));
