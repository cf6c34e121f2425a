import { useLocalSearchParams } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useSignal } from '@/lib/signal';
import { useHandler } from '@/lib/use-handler';
import { useLoad } from '@/lib/use-load';
import { onBack } from '@/platform/back';
import { SCANNER_CAN_CHANGE } from '@/platform/camera';
import { StatusBar } from '@/platform/status-bar';
import { type Shutter, useCamera } from '@/ui/camera';
import { themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { BusyLayer } from '../camera/busy-layer';
import { CameraStage } from '../camera/camera-stage';
import { BarcodeFrame, CoverFrame } from '../camera/frames';
import { Mask } from '../camera/mask';
import { PageTitle, titleBottomOf } from '../camera/page-title';
import { PopBubble } from '../camera/pop-bubble';
import {
  barcodeFrame,
  COVER_FRAME_TOP,
  coverFrame,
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
import { goBack } from './go-back';
import { LowerPane } from './lower-pane';
import { useModeSwipe } from './mode-controls';
import { NoCamera } from './no-camera';
import { ScanTopBar } from './scan-top-bar';
import { useCodes } from './use-codes';
import { useVisit } from './use-visit';
import { VisitSheets } from './visit-sheets';

/** The camera that knows the family's books: looks them up, logs their readings, stocks the shelf. */
export function ScanScreen() {
  const params = useLocalSearchParams() as ScanParams;
  const s = useStyles();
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

  const [light, setLight] = useState({ there: false, on: false });
  useRelayCapsuleNotices((title) => relayNotice(visit, title));
  useClearDone(visit, state.shots);
  const back = useHandler(() => goBack(visit, hasCamera));
  useEffect(() => (active ? onBack(back) : undefined), [active, back]);

  const swipe = useModeSwipe(visit, isBarcode);
  const readCode = useCodes(visit, active && hasCamera, capture);
  const [titleBottom, setTitleBottom] = useState(0);
  const [paneHeight, setPaneHeight] = useState(0);
  const [controls, setControls] = useState(0);

  if (cameraAccess.access === 'unknown') return null;
  const stage = stageHeight(window, mode === 'inventory' && offer ? OFFER_PAGE : SCAN_PAGE);
  const isShort = isBarcode && stage === SCAN_PAGE.stage.least;
  const title = captureTitle(visit, state, t);
  const pane = paneHeight || window.height - insets.bottom - 150;
  const below = titleBottom || insets.top + 56 + 74;
  const cover = coverFrame(window, pane - below - COVER_FRAME_TOP - 16);
  return (
    <>
      {hasCamera ? (
        <>
          <CameraStage
            ref={stageView}
            camera={camera}
            active={active}
            torch={light.on && active}
            readsLinks={mode === 'read' || !SCANNER_CAN_CHANGE}
            onCode={isBarcode && active && !state.spotLayer ? readCode : null}
            onFail={cameraAccess.fail}
            onReady={({ torch }) => setLight((was) => ({ ...was, there: torch }))}
            style={isBarcode ? [s.stage, { height: stage }] : s.fullStage}
          />
          {titleBottom > 0 && <Mask height={titleBottom + 28} />}
          {!isBarcode && controls > 0 && <Mask foot height={controls + insets.bottom + 36} />}
          <View style={[s.chrome, { paddingBottom: insets.bottom }]}>
            <View
              onLayout={({ nativeEvent }) => setPaneHeight(nativeEvent.layout.height)}
              style={[{ paddingTop: insets.top }, isBarcode ? { height: stage } : s.fill]}
            >
              <ScanTopBar visit={visit} state={state} light={light} onLight={setLight} />
              <View {...swipe}>
                <PageTitle
                  title={title.title}
                  sub={isShort ? null : title.sub}
                  onLayout={(event) => setTitleBottom(titleBottomOf(event, insets.top))}
                />
              </View>
              {isBarcode ? (
                <View {...swipe} style={s.frameArea}>
                  <BarcodeFrame
                    size={barcodeFrame(window, stage, insets.top)}
                    sweepMs={SCAN_PAGE.sweepMs}
                  />
                </View>
              ) : capture === 'location' ? (
                <View style={s.frameArea}>
                  <ShelfGuide width={Math.min(window.width - 40, 350)} />
                </View>
              ) : (
                <CoverFrame ref={frameView} size={cover} />
              )}
            </View>
            <LowerPane
              visit={visit}
              state={state}
              swipe={swipe}
              short={isShort}
              room={window.height - stage - insets.bottom}
              onControls={setControls}
            />
          </View>
        </>
      ) : (
        <NoCamera visit={visit} state={state} camera={cameraAccess} />
      )}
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

const useStyles = themedStyles((c) => ({
  page: { flex: 1, backgroundColor: c.immersive },
  fill: { flex: 1 },
  stage: { borderBottomLeftRadius: 26, borderBottomRightRadius: 26 },
  fullStage: { bottom: 0 },
  chrome: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' },
  frameArea: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  pops: { position: 'absolute', left: 0, right: 0, pointerEvents: 'none' },
}));
