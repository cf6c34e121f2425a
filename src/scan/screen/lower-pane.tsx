/*
 * Draws the controls that go with the camera's picture: a scrolling pane while barcodes are read,
 * and the shutter with its side buttons while photos are taken. LowerPane chooses between the two
 * by state.capture. The parts render from the visit's state and act on the visit through
 * visit.put, setCapture or the flows they start, so a change comes back as new state. The
 * exception is the offer of a set, which keeps the chosen row itself because choosing clears the
 * offer from the visit. The page without a camera uses shoot and Strip as well.
 */
import { router } from 'expo-router';
import { useState } from 'react';
import { type GestureResponderHandlers, ScrollView, View } from 'react-native';

import { type PhotoOrigin } from '@/platform/picker';
import { useServiceOffers } from '@/sync/service-offers';
import { IconCamera, IconPencil, IconScan, IconSearch } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Column, Font, themedStyles, WHITE } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { askWhichBook, coversTell } from '../barcode/unknown-scan';
import { EntryButton } from '../camera/entry-button';
import { ScanBanner } from '../camera/scan-banner';
import { NoSideButton, ShootControls, SideButton } from '../camera/shoot-controls';
import { findVolume } from '../checkin/find-volume';
import { shootLookup } from '../lookup/look-up-cover';
import { searchTitle } from '../lookup/search-title';
import { LocationCard } from '../places/location-card';
import { exitPlacePhoto, shootPlace } from '../places/shoot-place';
import { beginPreview, markOfferAlone, type SetTarget } from '../sets/offer';
import { SetOfferCard } from '../sets/set-offer-card';
import { shootCovers } from '../shots/cover-queue';
import { ShotStrip } from '../shots/shot-strip';
import { setCapture } from '../visit/capture';
import { resultText, type VisitState } from '../visit/state';
import { inVisit, type Visit } from '../visit/visit';
import { shutterTexts } from './capture-texts';
import { ModeControls } from './mode-controls';
import { openShot } from './open-shot';
import { ResultLine } from './result-line';
import { SetPick } from './set-pick';
import { usePaneParts } from './use-pane-parts';

interface PaneProps {
  visit: Visit;
  /**
   * The visit's state as of this render. Code that runs later and needs the newest values, such as
   * shoot, asks visit.get() instead.
   */
  state: VisitState;
  /** Handlers for the parts of the pane where a swipe changes the mode. */
  swipe: GestureResponderHandlers;
  /** On a small phone. */
  short: boolean;
}

interface BarcodePaneProps extends PaneProps {
  /** How high the pane under the camera is. */
  room: number;
}

interface LowerPaneProps extends BarcodePaneProps {
  /** Called with the height of the controls for photos. */
  onControls: (height: number) => void;
}

/** The part of the page under the camera's picture or, while photos are taken, over its foot. */
export function LowerPane({ onControls, room, ...pane }: LowerPaneProps) {
  // Each layout gets just the measure it works with: room decides which barcode parts fit, and
  // onControls reports the height of the shutter controls.
  const { capture, shots, doneCount, banner } = pane.state;
  const s = useStyles();
  if (capture === 'barcode') return <BarcodePane {...pane} room={room} />;
  return (
    <View style={s.shootPane}>
      {banner && <ScanBanner banner={banner} />}
      {(shots.length > 0 || doneCount > 0) && <Strip {...pane} />}
      <Shutter {...pane} onControls={onControls} />
    </View>
  );
}

/**
 * Needs nothing but the visit and its state, so both layouts can show it. What a tap opens is
 * decided by openShot from the shot's status.
 */
export const Strip = ({ visit, state }: Pick<PaneProps, 'visit' | 'state'>) => (
  <ShotStrip
    shots={state.shots}
    doneCount={state.doneCount}
    onOpen={(shot) => openShot(visit, shot)}
  />
);

function BarcodePane({ visit, state, swipe, short, room }: BarcodePaneProps) {
  const s = useStyles();
  const { mode, access, banner, offer, place, scanned, shots, doneCount } = state;
  const isStock = mode === 'inventory';
  const isOffering = isStock && offer !== null;
  // Finished covers keep the strip alive after the last open shot is gone. The caption below gives
  // way to an offer, a banner, or a strip on a short phone or while stocking; the swipe hint gives
  // way to a strip in every mode.
  const hasStrip = shots.length > 0 || doneCount > 0;
  // The ref goes on the inner view, and the remaining values are the flags for the parts that have
  // room.
  const { content, ...shows } = usePaneParts(state, room);
  // A place may be missing, hence the empty object. A home place with a shelf opens that shelf's
  // spots, with spotId undefined if no spot is known; everything else asks for the location first.
  const openPlaces = () => {
    const { shelfId, id: spotId, kind } = place ?? {};
    if (kind === 'home' && shelfId) visit.put({ spotLayer: { shelfId, spotId } });
    else visit.put({ placePrompt: 'loc' });
  };
  // The content grows to at least the height of the pane, so the status part can take the slack
  // and hold the foot at the bottom. Higher content scrolls.
  return (
    <ScrollView
      alwaysBounceVertical={false}
      showsVerticalScrollIndicator={false}
      contentContainerStyle={s.fill}
    >
      <View ref={content} style={s.pane}>
        {shows.modes && (
          <View {...swipe}>
            <ModeControls
              visit={visit}
              mode={mode}
              access={access}
              showsCaption={!isOffering && !banner && !(hasStrip && (short || isStock))}
              showsHint={visit.showsSwipeHint && !hasStrip}
            />
          </View>
        )}
        <View {...swipe} style={s.status}>
          {banner && <ScanBanner banner={banner} />}
          {shows.place && <LocationCard place={place} scanned={scanned} onPress={openPlaces} />}
          {shows.result && <ResultLine visit={visit} state={state} />}
        </View>
        {shows.strip && <Strip visit={visit} state={state} />}
        <View style={s.foot}>
          {isStock && <Offer visit={visit} state={state} />}
          {shows.entry && <EntryButtons visit={visit} state={state} />}
        </View>
      </View>
    </ScrollView>
  );
}

type PartProps = Pick<PaneProps, 'visit' | 'state'>;

/** Offers the whole set of the book that was just put on the shelf. */
function Offer({ visit, state: { offer, last } }: PartProps) {
  // Closing resets choosing alone. The target stays, so SetPick is not left with null at the
  // moment it is told to hide.
  const [target, setTarget] = useState<SetTarget | null>(null);
  const [choosing, setChoosing] = useState(false);
  const choose = (setId: string) => {
    const row = offer?.rows.find((one) => one.setId === setId);
    // Nothing happens if the offer has gone or the id is not among its rows.
    if (!offer || !row) return;
    // What SetPick needs is copied here, because the offer is cleared below. With two rows multi
    // is true, with one it is false.
    const { volumeId, rows, place } = offer;
    setTarget({ setId, title: row.title, volumeId, multi: rows.length > 1, place });
    setChoosing(true);
    // Takes the card away, while this component stays mounted as long as the mode is inventory;
    // the sheet it has just opened therefore survives.
    visit.put({ offer: null });
  };
  const preview = async (setId: string) => {
    await beginPreview(visit, setId);
    // Checked after the wait: the book's page opens only if there is a preview by then.
    if (visit.preview) router.push({ pathname: '/book/[id]', params: { id: setId } });
  };
  // If the last result is the offered book, the card shows that result's text, as paneParts hides
  // the result line in this case. Otherwise it shows the title that came with the offer.
  return (
    <>
      {offer && (
        <SetOfferCard
          rows={offer.rows}
          scanned={last?.bookId === offer.volumeId ? resultText(last) : offer.volumeTitle}
          onPreview={(setId) => void preview(setId)}
          onWhole={choose}
          onOnly={offer.alone ? () => void inVisit(visit, markOfferAlone(visit)) : null}
          onLater={() => visit.put({ offer: null })}
        />
      )}
      <SetPick
        visit={visit}
        target={target}
        visible={choosing}
        onClose={() => setChoosing(false)}
      />
    </>
  );
}

/** Other ways to a book than its barcode. */
function EntryButtons({ visit, state }: PartProps) {
  const { mode, access } = state;
  const { scan: t, lookup, byHand } = useStrings();
  const offers = useServiceOffers();
  const { readsPhotos } = offers;
  const s = useStyles();
  // Switches the page to cover photos, unlike the exported shoot, which takes one. The ISBN is
  // cleared first, so a number left from an earlier scan is not carried into this cover.
  const shoot = () => {
    visit.put({ coverIsbn: null });
    setCapture(visit, 'cover');
  };
  const byCover = coversTell(visit, state, offers);
  // Outside reading mode there is at most one button, and it leads to askWhichBook. A child gets
  // none when covers cannot help, since typing by hand is left to adults.
  if (mode !== 'read') {
    if (!byCover && access.isChild) return null;
    return (
      <EntryButton
        label={byCover ? t.coverEntryFallback : byHand.entryFallback}
        icon={byCover ? <CameraIcon /> : <IconPencil size={18} color={WHITE} />}
        hot={mode === 'checkin'}
        onPress={() => askWhichBook(visit)}
      />
    );
  }
  // When both buttons show, exactly one is hot: the photo if photos can be read, otherwise the
  // search. A child never sees the search, so the photo is hot for them in either case.
  return (
    <View style={s.entries}>
      {byCover && (
        <EntryButton
          label={readsPhotos ? lookup.photoEntry : byHand.ownCover}
          icon={<CameraIcon />}
          hot={readsPhotos || access.isChild}
          onPress={shoot}
        />
      )}
      {!access.isChild && (
        <EntryButton
          label={lookup.searchEntry}
          icon={<IconSearch size={18} color={WHITE} />}
          hot={!readsPhotos}
          onPress={() => searchTitle(visit)}
        />
      )}
    </View>
  );
}

const CameraIcon = () => <IconCamera size={18} color={WHITE} />;

/** Takes the photo that the camera is there for: of a volume, a place or a cover. */
export function shoot(visit: Visit, from: PhotoOrigin): Promise<void> {
  // Read at the moment of the tap, so the photo follows the current mode even if the caller
  // rendered earlier.
  const { capture, mode, notThis } = visit.get();
  if (capture === 'volume') return findVolume(visit, from);
  if (capture === 'location') return shootPlace(visit, from);
  // A correction under way looks up this one cover in every mode. While stocking, for example, a
  // photo goes to the cover queue if notThis is null and to the lookup if it is set.
  return mode === 'read' || notThis ? shootLookup(visit, from) : shootCovers(visit, from);
}

function Shutter({ visit, state, onControls }: PartProps & Pick<LowerPaneProps, 'onControls'>) {
  const t = useStrings();
  const s = useStyles();
  const toBarcode = (
    <SideButton label={t.scan.toBarcode} onPress={() => setCapture(visit, 'barcode')}>
      <IconScan size={22} color={WHITE} />
    </SideButton>
  );
  const skip = (
    <SideButton label={t.scan.skip} onPress={() => exitPlacePhoto(visit)}>
      <Text style={s.skip}>{t.scan.skip}</Text>
    </SideButton>
  );
  // A visit that identifies a book has no way back to barcodes here. A photo of a place shows skip
  // instead of either.
  const end = visit.identifies ? <NoSideButton /> : toBarcode;
  // The measured height goes up to the screen, which hands it on to the camera's frame.
  return (
    <ShootControls
      {...shutterTexts(visit, state, t)}
      onLibrary={() => void inVisit(visit, shoot(visit, 'library'))}
      onShoot={() => inVisit(visit, shoot(visit, 'camera'))}
      end={state.capture === 'location' ? skip : end}
      onLayout={({ nativeEvent }) => onControls(nativeEvent.layout.height)}
    />
  );
}

/**
 * The gap of 12 and the top padding of 14 in pane are the values that paneParts reckons with as
 * PANE_GAP and PANE_TOP, so they must change together. The pane has no side padding, which leaves
 * the strip the full width; status and foot bring their own 22.
 */
const useStyles = themedStyles(() => ({
  fill: { flexGrow: 1 },
  pane: { ...Column, flexGrow: 1, paddingHorizontal: 0, gap: 12, paddingTop: 14 },
  shootPane: { ...Column, gap: 14, paddingHorizontal: 0 },
  status: { flexGrow: 1, justifyContent: 'center', gap: 10, paddingHorizontal: 22 },
  foot: { gap: 12, paddingHorizontal: 22 },
  entries: { flexDirection: 'row', gap: 10 },
  skip: {
    paddingHorizontal: 12,
    fontFamily: Font.semibold,
    fontSize: 14,
    lineHeight: 19,
    color: WHITE,
  },
}));
