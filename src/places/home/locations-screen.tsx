/*
 * Loads the bookcases and lenders from local storage and shows them in one sheet, with further
 * sheets stacked above it. The stored lists come from a single load; the screen's own state only
 * records which layer is open. Choosing a bookcase sets its id, which covers the list and raises
 * the detail sheet, and from there a photo or spot opens the spots layer. Edits go out through the
 * menus, the reorder action or the scan route, and a reload brings the stored result back down to
 * the children.
 */
import { router, useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { Pressable, useWindowDimensions, View } from 'react-native';

import { useMyAccess } from '@/api/access';
import { useAction } from '@/lib/use-action';
import { kvGet } from '@/store/kv';
import { listLenders } from '@/store/lenders';
import { listShelves } from '@/store/locations';
import { useLocalLoad } from '@/store/use-local-load';
import { sync } from '@/sync';
import { leavePageOr } from '@/ui/leave-page';
import { BottomSheet } from '@/ui/bottom-sheet';
import { PageState } from '@/ui/page-state';
import { MIcon } from '@/ui/symbols';
import { Coverable } from '@/ui/sheet/coverable';
import { SheetTitle } from '@/ui/sheet-title';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';
import { useColumn } from '@/ui/use-column';
import { useStrings } from '@/ui/use-strings';

import { ShelfSpotsLayer } from '../spots/shelf-spots-layer';
import { reorderPhotos } from './change-places';
import { LENDERS_OPEN, PlacesCards, TALL_WINDOW } from './places-cards';
import { SettingsSheet } from './settings-sheet';
import { ShelfDetail } from './shelf-detail';
import { usePlaceMenus } from './use-place-menus';

/**
 * Reads all three values at once. A failed read of the fold state counts as null, so the lenders'
 * card falls back to its default, while a failure in either list rejects the whole load and leaves
 * the error to PageState.
 */
async function loadPlaces() {
  const [bookcases, lenders, lendersOpen] = await Promise.all([
    listShelves(),
    listLenders(),
    kvGet(LENDERS_OPEN).catch(() => null),
  ]);
  return { bookcases, lenders, lendersOpen };
}

/**
 * What the spots layer opens with. The bookcase is required; the photo or the spot is set when the
 * user tapped one, and neither is set when the layer is opened from the edit button.
 */
interface ShownSpots {
  shelfId: string;
  photoId?: string;
  spotId?: string;
}

/** Where the family's books stand, and whom they are borrowed from; a sheet over the page below. */
export function LocationsScreen() {
  const { section } = useLocalSearchParams<{ section?: string }>();
  const s = useStyles();
  const c = useColors();
  const { locationsPage: t, common } = useStrings();
  const { height } = useWindowDimensions();
  const { width } = useColumn();
  const { perms, pending } = useMyAccess();
  // While access is still pending the user counts as a reader, so no editing control appears
  // before the permission is known.
  const canEdit = perms.inventory && !pending;

  const places = useLocalLoad(loadPlaces);
  // The defaults keep the lookups below working before the first load. An empty list therefore
  // doesn't mean that loading is over; the rendering checks places.data for that.
  const { bookcases = [], lenders = [], lendersOpen = null } = places.data ?? {};
  const [shown, setShown] = useState(true);
  const [titleHeight, setTitleHeight] = useState(0);
  // Holds the id and not the bookcase, so that the open sheet picks up fresh data after a reload.
  // If the id is no longer in the list, the lookup gives undefined and the sheet closes.
  const [openId, setOpenId] = useState<string | null>(null);
  const [spots, setSpots] = useState<ShownSpots | null>(null);
  const [settings, setSettings] = useState(false);
  const bookcase = bookcases.find(({ id }) => id === openId);

  // Closing has two steps: this hides the sheet, and leave runs from onClosed. Leaving the page
  // right here would skip the sheet's own closing.
  const close = () => setShown(false);
  const closeBookcase = () => setOpenId(null);
  const leave = () => leavePageOr('/(tabs)/settings');
  // Closes the spots layer before going to the scan page, so that it isn't still open on return.
  // Called with 'b1', the route gets mode, shoot and addTo 'b1'; called with nothing, addTo is
  // left out altogether and not passed as undefined.
  const shoot = (addTo?: string) => {
    setSpots(null);
    const params = { mode: 'inventory', shoot: 'location' };
    router.push({ pathname: '/scan', params: addTo ? { ...params, addTo } : params });
  };
  const menus = usePlaceMenus({
    bookcases,
    // The wrapper drops whatever the menu passes, since shoot would take a first argument for the
    // bookcase to add to.
    onShoot: () => shoot(),
    // If the merged bookcase is the one on show, the sheet moves on to the target. Any other open
    // bookcase, or none, stays as it was.
    onMerged: (source, target) => setOpenId((was) => (was === source ? target : was)),
  });
  // A rejection passes through finally, so useAction still receives the failure after the reload
  // has been started.
  const reorder = useAction(async (_, id: string, photoIds: string[]) => {
    // The photos stay in the order in which they were dropped until the places load again. So the
    // places load after a failure, too: the photos then return to the stored order.
    await reorderPhotos(id, photoIds).finally(places.reload);
  });

  // Readers get the back button as their main action and no dismiss button, because cancel gives
  // null for them. Editors need the main action for adding or editing, so they leave through the
  // cancel button.
  const back = (onPress: () => void) => ({ label: common.back, icon: 'back' as const, onPress });
  const cancel = (onPress: () => void) =>
    canEdit ? { label: common.cancel, icon: 'close' as const, onPress } : null;
  return (
    <>
      <Coverable covered={!!bookcase || settings}>
        <BottomSheet
          inline
          overlayLock
          // The sheet rises once its content is there: before that, its height isn't known.
          visible={shown && (!!places.data || !!places.error)}
          onClose={close}
          onClosed={leave}
          action={canEdit ? { label: t.add, icon: 'plus', onPress: menus.showAdd } : back(close)}
          dismiss={cancel(close)}
        >
          <View
            onLayout={({ nativeEvent }) => setTitleHeight(nativeEvent.layout.height)}
            style={s.head}
          >
            <View style={s.titles}>
              <SheetTitle>{t.title}</SheetTitle>
              {!canEdit && <Text style={s.note}>{t.readOnly}</Text>}
            </View>
            {canEdit && (
              <Pressable
                accessibilityRole="button"
                accessibilityLabel={t.settings}
                hitSlop={8}
                onPress={() => setSettings(true)}
                style={s.gear}
              >
                <MIcon name="settings" size={20} color={c.ink2} />
              </Pressable>
            )}
          </View>
          {places.data ? (
            <PlacesCards
              bookcases={bookcases}
              lenders={lenders}
              storedOpen={lendersOpen}
              forLenders={section === 'lender'}
              titleHeight={titleHeight}
              canEdit={canEdit}
              onOpen={setOpenId}
              onMerge={menus.merge}
              onLender={menus.showLender}
            />
          ) : (
            <PageState of={places} embedded />
          )}
        </BottomSheet>
      </Coverable>
      <BottomSheet
        inline
        overlayLock
        scroll
        visible={!!bookcase}
        onClose={closeBookcase}
        action={
          canEdit
            ? {
                label: t.editSpots,
                icon: 'tune',
                // The action is built even when no bookcase is open, hence the check. Without a
                // photo or spot id, the layer gets no starting point.
                onPress: () => bookcase && setSpots({ shelfId: bookcase.id }),
              }
            : back(closeBookcase)
        }
        dismiss={cancel(closeBookcase)}
      >
        {bookcase && (
          <ShelfDetail
            key={bookcase.id}
            shelf={bookcase}
            canEdit={canEdit}
            width={width}
            short={height < TALL_WINDOW}
            onMenu={() => menus.showBookcase(bookcase)}
            onPhoto={(photoId) => setSpots({ shelfId: bookcase.id, photoId })}
            onAddPhoto={() => shoot(bookcase.id)}
            onOpenSpot={(spotId) => setSpots({ shelfId: bookcase.id, spotId })}
            onSpotMenu={menus.showSpot}
            onReorder={(photoIds) => reorder.run(bookcase.id, photoIds)}
          />
        )}
      </BottomSheet>
      <SettingsSheet visible={settings} onClose={() => setSettings(false)} />
      {menus.element}
      <ShelfSpotsLayer
        visible={spots !== null}
        shelfId={spots?.shelfId ?? null}
        initialPhotoId={spots?.photoId}
        initialSpotId={spots?.spotId}
        mode="manage"
        canEdit={canEdit}
        onBack={() => setSpots(null)}
        onAddPhoto={shoot}
        onChanged={() => void sync()}
      />
    </>
  );
}

/**
 * The gear measures 36 by 32, and its hitSlop of 8 on each side makes the touch area 52 by 48.
 */
const useStyles = themedStyles((c) => ({
  head: { flexDirection: 'row', alignItems: 'flex-start', gap: 12, paddingBottom: 16 },
  titles: { flex: 1, gap: 4 },
  note: { fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink3 },
  gear: { width: 36, height: 32, alignItems: 'center', justifyContent: 'center' },
}));
