/*
 * Puts the scan page together and connects the camera, the visit and the controls. ScanScreen
 * works out the opening from the route's parameters, and OpenScan then creates the visit, follows
 * its state and lays out either the camera's frame or the page without a camera. Sizes flow both
 * ways: the window and the mode set the height of the stage, while the controls report their own
 * height back for the frame around a cover. Sheets, rising titles and the busy layer lie over both
 * pages.
 */
import { useLocalSearchParams } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useSignal } from '@/lib/signal';
import { useHandler } from '@/lib/use-handler';
import { useLoad } from '@/lib/use-load';
import { onBack } from '@/platform/back';
import { SCANNER_CAN_CHANGE } from '@/platform/camera';
import { StatusBar } from '@/platform/status-bar';
import { type Shutter, useCamera } from '@/ui/camera';
import { Coverable } from '@/ui/sheet/coverable';
import { themedStyles } from '@/ui/theme';
import { useLowWindow } from '@/ui/use-low-window';
import { useStrings } from '@/ui/use-strings';

import { BusyLayer } from '../camera/busy-layer';
import { CameraFrame } from '../camera/camera-frame';
import { BarcodeFrame, CoverFrame } from '../camera/frames';
import { USUAL_TITLE_BOTTOM } from '../camera/page-title';
import { PopBubble } from '../camera/pop-bubble';
import {
  barcodeFrame,
  COVER_FRAME_TOP,
  coverFrame,
  halfOf,
  hasSecondLine,
  OFFER_PAGE,
  pageInsets,
  SCAN_PAGE,
  stageHeight,
} from '../camera/sizes';
import { relayNotice } from '../camera/tell';
import { useRelayCapsuleNotices } from '../camera/use-relay-notices';
import { ShelfGuide } from '../places/shelf-guide';
import { useClearDone } from '../shots/clear-done';
import { type Opening, openingOf, type ScanParams } from '../visit/params';
import { captureTitle } from './capture-texts';
import { exitCapture, goBack } from './go-back';
import { LowerPane } from './lower-pane';
import { useModeSwipe } from './mode-controls';
import { NoCamera } from './no-camera';
import { TopName } from './top-name';
import { useCodes } from './use-codes';
import { useVisit } from './use-visit';
import { VisitSheets } from './visit-sheets';

/** The height of the title above the controls in a low window. */
const HEADING = 76;

/** The camera that knows the family's books: looks them up, logs their readings, stocks the shelf. */
export function ScanScreen() {
  const params = useLocalSearchParams() as ScanParams;
  const s = useStyles();
  // The opening is loaded before OpenScan mounts, so useVisit has it from the first render on.
  // Until then there is just the dark page.
  const opening = useLoad(() => openingOf(params));
  return (
    <View style={s.page}>
      <StatusBar style="light" />
      {opening.data && <OpenScan opening={opening.data} params={params} />}
    </View>
  );
}

function OpenScan({ opening, params }: { opening: Opening; params: ScanParams }) {
  const s = useStyles();
  const t = useStrings();
  const window = useWindowDimensions();
  const isLow = useLowWindow();
  // In a low window the camera's part is measured as half of the window, and the frames for aiming
  // are sized to that.
  const view = isLow ? halfOf(window) : window;
  const insets = pageInsets(useSafeAreaInsets());
  const camera = useRef<Shutter>(null);
  const stageView = useRef<View>(null);
  const frameView = useRef<View>(null);
  const { visit, active } = useVisit(opening, params, camera, stageView, frameView);
  const state = useSignal(visit.state);
  const { capture, mode, busy, pops, offer } = state;
  const isBarcode = capture === 'barcode';
  const cameraAccess = useCamera();
  const hasCamera = cameraAccess.access === 'granted';

  useRelayCapsuleNotices((title) => relayNotice(visit, title, true));
  useClearDone(visit, state.shots);
  // A handler that stays the same between renders keeps the effect below from registering again
  // each time.
  const back = useHandler(() => goBack(visit, hasCamera));
  // The function returned by onBack is the effect's cleanup, so an inactive page gives up the back
  // action.
  useEffect(() => (active ? onBack(back) : undefined), [active, back]);

  // Swiping changes the mode only while barcodes are read; during photos the same handlers claim
  // nothing.
  const swipe = useModeSwipe(visit, isBarcode);
  const readCode = useCodes(visit, active && hasCamera, capture);
  // Stays 0 until the controls for photos have been laid out and measured.
  const [controls, setControls] = useState(0);

  // Waits for the answer about access, so that the page without a camera does not flash up. It has
  // to stay below the hooks.
  if (cameraAccess.access === 'unknown') return null;
  const { checkin, lookupCands } = state.sheets;
  // The check-in sheet does not count as a cover while a volume is photographed, as the camera is
  // needed then.
  const isCovered = !!lookupCands || (!!checkin && capture !== 'volume');
  // An offer needs more room under the camera, and it is shown in inventory only, so the other
  // sizes apply under the same condition.
  const page = mode === 'inventory' && offer ? OFFER_PAGE : SCAN_PAGE;
  const stage = isLow ? window.height : stageHeight(window, page);
  // The stage at its least height is the sign of a small phone, on which the pane drops its
  // caption in favour of the strip.
  const isShort = isBarcode && stage === SCAN_PAGE.stage.least;
  const title = captureTitle(visit, state, t);
  // Draws the frame to aim with. The stage sets the size for barcodes; a cover has to fit between
  // the title and the controls.
  const aim = (titleBottom: number, height: number) => {
    if (isBarcode) {
      const size = barcodeFrame(view, stage, insets.top);
      return <BarcodeFrame size={size} sweepMs={SCAN_PAGE.sweepMs} />;
    }
    if (capture === 'location') return <ShelfGuide width={Math.min(view.width - 40, 350)} />;
    // Before anything is measured both values are 0 and estimates take over. In a window 844 high
    // with a bottom inset of 34, the pane is taken to begin at 844 - 34 - 150 = 660.
    const pane = height || window.height - insets.bottom - 150;
    const below = titleBottom || insets.top + USUAL_TITLE_BOTTOM;
    const room = pane - below - COVER_FRAME_TOP - 16;
    return <CoverFrame ref={frameView} size={coverFrame(view, room)} />;
  };
  // Later children lie over earlier ones, so the busy layer covers the sheets as well. In a low
  // window the stage is as high as the window and would leave the controls no room; the heading is
  // subtracted instead, so a height of 390 with an inset of 21 gives 390 - 76 - 21 = 293.
  return (
    <>
      <Coverable covered={isCovered}>
        {hasCamera ? (
          <CameraFrame
            access={cameraAccess}
            camera={camera}
            stage={stageView}
            active={active}
            readsLinks={mode === 'read' || !SCANNER_CAN_CHANGE}
            onCode={isBarcode ? readCode : null}
            height={isBarcode ? stage : null}
            controls={controls}
            back={!isBarcode && !visit.identifies}
            onLeave={() => exitCapture(visit)}
            top={<TopName visit={visit} state={state} />}
            title={title.title}
            sub={isBarcode && (isLow || !hasSecondLine(stage, insets.top)) ? null : title.sub}
            swipe={swipe}
            aim={aim}
          >
            <LowerPane
              visit={visit}
              state={state}
              swipe={swipe}
              short={isShort}
              room={window.height - (isLow ? HEADING : stage) - insets.bottom}
              onControls={setControls}
            />
          </CameraFrame>
        ) : (
          <NoCamera visit={visit} state={state} camera={cameraAccess} />
        )}
      </Coverable>
      <View style={[s.pops, { top: stage - 78 }]}>
        {pops.map(({ id, title, dx }) => (
          <PopBubble key={id} title={title} dx={dx} />
        ))}
      </View>
      <VisitSheets visit={visit} state={state} active={active} hasCamera={hasCamera} />
      {busy !== null && <BusyLayer text={busy} />}
    </>
  );
}

/**
 * The rising titles span the full width over the camera, so they must let touches through to what
 * lies below.
 */
const useStyles = themedStyles((c) => ({
  page: { flex: 1, backgroundColor: c.immersive },
  pops: { position: 'absolute', left: 0, right: 0, pointerEvents: 'none' },
}));
