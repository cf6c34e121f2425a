/*
 * Shows one bottom sheet with two faces, the bookcases at home and the lender picker, and
 * `section` says which is drawn. The buttons don't switch faces themselves: they write
 * `placePrompt` or another field to the visit, or call a helper with the visit. Whatever opens
 * something else after the sheet goes through `close`, which keeps the action until the sheet
 * reports that it has closed. The home face loads its own data and still offers its buttons when
 * that fails.
 */
import { useRef } from 'react';
import { Pressable, View } from 'react-native';

import { useLoad } from '@/lib/use-load';
import { getAskLocation } from '@/places/ask-location';
import { LocationRows } from '@/places/location-rows';
import { useLenderPicker } from '@/shelf/lenders/use-lender-picker';
import { kvGet } from '@/store/kv';
import { type Bookcase, listShelves } from '@/store/locations';
import { BottomSheet } from '@/ui/bottom-sheet';
import { Text } from '@/ui/text';
import { Font, Radius, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { SheetHead } from '../sheets/sheet-head';
import { type Visit } from '../visit/visit';
import { managePlaces, pickLender, type PlaceSection, skipPlace, stopAsking } from './ask-place';
import { type BatchPlace } from './batch-place';
import { beginPlacePhoto, LAST_SHELF } from './shoot-place';

interface LocationPromptProps {
  visit: Visit;
  /** Null while the sheet is closed. */
  section: PlaceSection | null;
  /**
   * Marks the current bookcase in the list, and gives the spot to start from when that bookcase is
   * opened again.
   */
  place: BatchPlace | null;
  isChild: boolean;
}

/** Asks where the scanned books go at home, or from whom they are borrowed. */
export function LocationPrompt({ visit, section, place, isChild }: LocationPromptProps) {
  const { scan: t } = useStrings();
  // What to do once the sheet is closed. It is a ref because it must outlast the renders during
  // closing, and setting it needs no render of its own.
  const after = useRef<(() => void) | null>(null);
  const close = (then?: () => void) => {
    // Written at every close, also without an action, so that a plain dismissal can't run one left
    // from before.
    after.current = then ?? null;
    visit.put({ placePrompt: null });
  };
  // Called for the home face too, since hooks must run at every render; `active` tells it whether
  // its face is shown.
  const lenders = useLenderPicker({
    active: section === 'lender',
    onPick: (lender) => pickLender(visit, lender),
    onManage: isChild ? null : () => close(() => managePlaces(visit, 'lender')),
  });
  const isLender = section === 'lender';
  // Goes back by writing 'loc' and not null, so it asks for the other face and leaves `after`
  // alone.
  const back = { label: t.lenderBack, onPress: () => visit.put({ placePrompt: 'loc' }) };
  return (
    <BottomSheet
      visible={section !== null}
      onClose={() => close()}
      onClosed={() => {
        // Runs only now, so that the next layer or page doesn't open while the sheet is still
        // closing. The ref is emptied afterwards, so a repeated call does nothing.
        after.current?.();
        after.current = null;
      }}
      avoidKeyboard={isLender}
      scroll
      action={isLender ? lenders.action : null}
      dismiss={isLender ? lenders.dismiss : null}
      secondary={isLender ? back : null}
    >
      {isLender ? (
        <>
          <SheetHead title={t.lenderPromptTitle} sub={t.lenderPromptSub} />
          {lenders.body}
        </>
      ) : (
        section && <HomePlaces visit={visit} place={place} isChild={isChild} closeThen={close} />
      )}
    </BottomSheet>
  );
}

interface HomePlacesProps {
  visit: Visit;
  place: BatchPlace | null;
  isChild: boolean;
  closeThen: (then: () => void) => void;
}

/**
 * The three reads run side by side. If one fails, all count as failed, and `HomePlaces` uses its
 * defaults.
 */
async function loadPlaces() {
  const [shelves, lastUsedId, asks] = await Promise.all([
    listShelves(),
    kvGet(LAST_SHELF),
    getAskLocation(),
  ]);
  return { shelves, lastUsedId, asks };
}

function HomePlaces({ visit, place, isChild, closeThen }: HomePlacesProps) {
  const { scan: t, shelfSpots: words } = useStrings();
  const s = useStyles();
  const { data, error } = useLoad(loadPlaces);
  // An error ends the waiting as well. The sheet then shows no bookcases, but the user can still
  // choose a lender or skip.
  if (!data && !error) return <View style={s.loading} />;
  const { shelves, lastUsedId, asks } = data ?? { shelves: [], lastUsedId: null, asks: true };

  // The spot is passed on only if the tapped bookcase holds the current place. With a place of id
  // 's1' on shelf 'b1', a tap on 'b1' gives `spotId` 's1', and a tap on 'b2' gives null.
  const open = ({ id: shelfId }: Bookcase) =>
    closeThen(() => {
      const spotId = place?.shelfId === shelfId ? place.id : null;
      visit.put({ spotLayer: { shelfId, spotId } });
    });
  // Is `false` for a child or an empty list, so the heading then gets no link.
  const manage = shelves.length > 0 && !isChild && (
    <Pressable
      accessibilityRole="button"
      hitSlop={10}
      onPress={() => closeThen(() => managePlaces(visit, 'loc'))}
    >
      <Text style={s.link}>{words.manage}</Text>
    </Pressable>
  );
  // A child can't add a bookcase here, so its text for the empty list differs, and the list below
  // is left out altogether.
  const empty = isChild ? words.sheetSubEmptyChild : words.sheetSubEmpty;
  return (
    <>
      <SheetHead
        title={t.locPromptPickTitle}
        sub={shelves.length > 0 ? words.sheetSub : empty}
        end={manage}
      />
      {(shelves.length > 0 || !isChild) && (
        <LocationRows
          items={shelves}
          selectedId={place?.shelfId}
          lastUsedId={lastUsedId}
          onPick={open}
          onNew={isChild ? undefined : () => closeThen(() => beginPlacePhoto(visit))}
        />
      )}
      <View style={s.pills}>
        <Pill label={words.borrowed} onPress={() => visit.put({ placePrompt: 'lender' })} />
        <Pill label={words.skipScan} onPress={() => skipPlace(visit)} />
      </View>
      {asks ? (
        <Pressable
          accessibilityRole="button"
          hitSlop={8}
          onPress={() => stopAsking(visit)}
          style={s.foot}
        >
          <Text style={s.footText}>{words.askOffLink}</Text>
        </Pressable>
      ) : (
        <Text style={[s.foot, s.footText]}>{words.skipNote}</Text>
      )}
    </>
  );
}

/**
 * Two lines of label take 2 × 19 = 38 of the fixed height of 46, so a longer line height or a
 * third line needs a taller pill.
 */
function Pill({ label, onPress }: { label: string; onPress: () => void }) {
  const s = useStyles();
  return (
    <Pressable
      accessibilityRole="button"
      onPress={onPress}
      style={({ pressed }) => [s.pill, pressed && s.pressed]}
    >
      <Text numberOfLines={2} style={s.pillText}>
        {label}
      </Text>
    </Pressable>
  );
}

const useStyles = themedStyles((c) => ({
  loading: { height: 330 },
  link: { fontFamily: Font.medium, fontSize: 14, lineHeight: 20, color: c.accentText },
  pills: { flexDirection: 'row', gap: 10, marginTop: 20 },
  pill: {
    flex: 1,
    height: 46,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 8,
    borderRadius: Radius.pill,
    backgroundColor: c.surface,
  },
  pressed: { opacity: 0.7 },
  pillText: {
    fontFamily: Font.medium,
    fontSize: 14,
    lineHeight: 19,
    color: c.ink,
    textAlign: 'center',
  },
  foot: { marginTop: 16, marginBottom: 4 },
  footText: {
    fontFamily: Font.regular,
    fontSize: 13,
    lineHeight: 19,
    color: c.ink3,
    textAlign: 'center',
  },
}));
