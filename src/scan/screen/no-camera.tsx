/*
 * Stands in for the camera's frame when access to the camera is not granted. CameraPermission
 * forms the page, and inside it come the other ways to a book, then the same banner, result line
 * and strip as under the camera. The links start the same flows as the buttons there, so their
 * results arrive through the visit's state.
 */
import { Pressable, View } from 'react-native';

import { type CameraAsk } from '@/platform/camera-access';
import { useServiceOffers } from '@/sync/service-offers';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors, WHITE } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { coversTell, typeTitle } from '../barcode/unknown-scan';
import { CameraPermission } from '../camera/camera-permission';
import { ScanBanner } from '../camera/scan-banner';
import { searchTitle } from '../lookup/search-title';
import { closeScan } from '../visit/leave';
import { type VisitState } from '../visit/state';
import { inVisit, type Visit } from '../visit/visit';
import { shoot, Strip } from './lower-pane';
import { ResultLine } from './result-line';

interface NoCameraProps {
  visit: Visit;
  state: VisitState;
  camera: CameraAsk;
}

/** Without the camera, a picked photo of the cover or a typed title still finds a book. */
export function NoCamera({ visit, state, camera }: NoCameraProps) {
  const { scan, lookup, byHand } = useStrings();
  const offers = useServiceOffers();
  const s = useStyles();
  const c = useColors();
  const { access, banner, shots, doneCount, capture } = state;
  const isPlace = capture === 'location';
  // Names the way by cover: reading the photo if a service can do so, otherwise adding one's own
  // cover.
  const byCover = offers.readsPhotos ? lookup.photoEntry : byHand.ownCover;
  // While the user can still be asked for access, the other ways stay hidden and the request
  // stands alone.
  const isLost = camera.access !== 'askable';
  // In reading mode, or when the visit identifies a book, the title is searched for; in the other
  // modes it is typed in for the book to be added or checked in.
  const typeBook = () =>
    state.mode === 'read' || visit.identifies ? searchTitle(visit) : typeTitle(visit);
  // The theme's colour comes last in the style and so replaces the white of the stylesheet.
  const link = (label: string, onPress: () => void) => (
    <Pressable accessibilityRole="button" hitSlop={8} onPress={onPress}>
      <Text style={[s.link, { color: c.scanLine }]}>{label}</Text>
    </Pressable>
  );
  // A place can always be photographed from the library but never typed. For a book the photo
  // depends on coversTell, and typing is kept from children, so a child may be left with no link
  // at all.
  return (
    <CameraPermission camera={camera} onBack={() => void closeScan(visit)}>
      {isLost && (
        <View style={s.ways}>
          {(isPlace || coversTell(visit, state, offers)) &&
            link(isPlace ? scan.fromLibrary : `${byCover} · ${scan.fromLibrary}`, () => {
              void inVisit(visit, shoot(visit, 'library'));
            })}
          {!access.isChild && !isPlace && link(scan.typeBook, typeBook)}
        </View>
      )}
      {banner && <ScanBanner banner={banner} />}
      <ResultLine visit={visit} state={state} />
      {(shots.length > 0 || doneCount > 0) && <Strip visit={visit} state={state} />}
    </CameraPermission>
  );
}

const useStyles = themedStyles(() => ({
  ways: { alignItems: 'center', gap: 18 },
  link: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: WHITE },
}));
