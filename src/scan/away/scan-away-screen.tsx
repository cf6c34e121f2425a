/*
 * Runs the page that takes books off the shelf in a row, found by barcode, cover photo or search.
 * Those who may tidy get OpenAway, which keeps one visit for as long as it is mounted. Each way of
 * finding a book ends in takeAway, and the visit's signal then draws the page anew. Closing steps
 * back from the cover view first, then asks about a lender's remaining books, and finally shows
 * one notice for the whole visit.
 */
import { useIsFocused, useLocalSearchParams } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { Pressable, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useSignal } from '@/lib/signal';
import { useHandler } from '@/lib/use-handler';
import { onBack } from '@/platform/back';
import { type PhotoOrigin } from '@/platform/picker';
import { StatusBar } from '@/platform/status-bar';
import { type Shutter, useCamera } from '@/ui/camera';
import { IconScan } from '@/ui/icons';
import { leavePage } from '@/ui/leave-page';
import { useOptionSheet } from '@/ui/option-sheet';
import { Text } from '@/ui/text';
import { Column, Font, themedStyles, WHITE } from '@/ui/theme';
import { useLowWindow } from '@/ui/use-low-window';
import { useStrings } from '@/ui/use-strings';

import { BusyLayer } from '../camera/busy-layer';
import { CameraFrame } from '../camera/camera-frame';
import { CameraPermission } from '../camera/camera-permission';
import { BarcodeFrame, CoverFrame } from '../camera/frames';
import { measureFrame } from '../camera/measure-frame';
import { USUAL_TITLE_BOTTOM } from '../camera/page-title';
import { ScanBanner } from '../camera/scan-banner';
import { ShootControls, SideButton } from '../camera/shoot-controls';
import {
  AWAY_PAGE,
  barcodeFrame,
  coverFrame,
  halfOf,
  pageInsets,
  stageHeight,
} from '../camera/sizes';
import { hideBanner, relayNotice, showBanner, tellFailure } from '../camera/tell';
import { TopTitle } from '../camera/top-bar';
import { useCodeReader } from '../camera/use-code-reader';
import { useRelayCapsuleNotices } from '../camera/use-relay-notices';
import { reasonOptions, whatIsLeft, whichBook } from './away-options';
import { AwayPane, ReasonPicker } from './away-pane';
import { AwaySearch } from './away-search';
import {
  type AskWhich,
  findByCover,
  finishAway,
  type FoundBook,
  openAwayVisit,
  openViews,
  takeAway,
  takeBack,
  takeByIsbn,
} from './away-visit';
import { useMayTidy } from './use-may-tidy';

const PAUSE_MS = 1600;
/**
 * This banner carries a button, so it stays for 5 seconds, longer than the 3.5 of a plain miss.
 */
const HINT_MS = 5000;
/** The height of the controls under the cover frame, with the space around them. */
const SHOOT_PANE = 250;

/** Takes books off the shelf one after another, as returned or as given away. */
export function ScanAwayScreen() {
  const { awayBatch: t, scan } = useStrings();
  const s = useStyles();
  const mayTidy = useMayTidy();
  // While the right isn't known yet, neither branch is drawn, so no refusal flashes up. If it
  // turns false later, OpenAway is unmounted and the camera goes with it.
  return (
    <View style={s.page}>
      <StatusBar style="light" />
      {mayTidy && <OpenAway />}
      {mayTidy === false && (
        <View style={s.refused}>
          <Text style={s.refusal}>{t.noPerm}</Text>
          <Pressable accessibilityRole="button" hitSlop={12} onPress={leavePage}>
            <Text style={s.link}>{scan.back}</Text>
          </Pressable>
        </View>
      )}
    </View>
  );
}

function OpenAway() {
  // Comes from the route and may be anything. The visit accepts `returned` and `given`; with other
  // values the page asks for the reason.
  const { reason: asked } = useLocalSearchParams<{ reason?: string }>();
  const t = useStrings();
  const s = useStyles();
  const window = useWindowDimensions();
  const isLow = useLowWindow();
  // In a low window the frames are sized for half of it, as camera and controls share the space.
  const view = isLow ? halfOf(window) : window;
  const insets = pageInsets(useSafeAreaInsets());
  const isFocused = useIsFocused();
  const access = useCamera();
  // Created once, so a later change of the route's reason doesn't replace the visit or lose its
  // marks.
  const [visit] = useState(() => openAwayVisit(asked));
  const state = useSignal(visit.state);
  const { reason, capture, banner, busy } = state;
  const options = useOptionSheet();
  const [isSearching, setSearching] = useState(false);
  // The measured height of the cover controls, 0 until they are laid out. CameraFrame gets it to
  // arrange itself around them.
  const [controls, setControls] = useState(0);
  const camera = useRef<Shutter>(null);
  const stage = useRef<View>(null);
  const frame = useRef<View>(null);
  // The visit gets functions rather than values, because the camera and the frame come and go
  // while it runs. They read the refs at the moment a photo is taken.
  useEffect(
    () =>
      openViews(visit, {
        camera: () => camera.current,
        coverFrame: () => measureFrame(stage, frame),
      }),
    [visit],
  );
  useRelayCapsuleNotices((title) => relayNotice(visit, title, true));

  // While a sheet is open no barcode is read, and the back button is left to the sheet.
  const isOpen = options.visible || isSearching;
  // For promises that may fail with nobody waiting for them. takeBack and findByCover report their
  // failures themselves and don't need it.
  const tell = (error: unknown) => tellFailure(visit, error);
  const take = (book: FoundBook) => void takeAway(visit, book).catch(tell);
  const search = () => setSearching(true);
  // Search is offered after a cover match, which can be wrong. For a barcode the visit passes
  // canSearch as false, since the books listed all carry that number.
  const ask: AskWhich = (books, { intro, canSearch }) =>
    options.show(
      whichBook(t, books, { intro, pick: take, search: canSearch ? search : undefined }),
    );

  const toCover = () => {
    // The banner whose button leads here asks for this very step, and would otherwise still show
    // above the cover controls.
    hideBanner(visit);
    visit.put({ capture: 'cover' });
  };
  // Without `isFree`, a barcode still in view could take off another book behind an open sheet or
  // during a cover match.
  const readCode = useCodeReader({
    isFree: !busy && !isOpen,
    onBook: (code, stayed) => takeByIsbn(visit, code, ask, stayed).catch(tell),
    onOther: () => {
      const action = { label: t.scan.unknownBannerAction, onPress: toCover };
      showBanner(visit, t.scan.nonBookCode, HINT_MS, action);
    },
    pauseMs: PAUSE_MS,
  });

  const finish = () => {
    // Does nothing when no book was taken off, so a visit without marks ends without a notice.
    finishAway(visit);
    leavePage();
  };
  const takeAll = async (books: FoundBook[]) => {
    // One after another, as each call adds its mark and reloads the lanes. The notice must wait
    // for the last one: after 1 scanned book and 3 more taken here it counts 4. If one fails, the
    // loop ends, the page stays open and the failure is shown, while the books before it remain
    // taken off.
    for (const book of books) await takeAway(visit, book, { quiet: true });
    finish();
  };
  const close = () => {
    // In the cover view this is just one step back, and the visit goes on.
    if (capture === 'cover') {
      visit.put({ capture: 'barcode' });
      return;
    }
    // Null means that there is nothing to ask, so the visit ends at once. Otherwise the answer in
    // the sheet decides.
    const left = whatIsLeft(visit, t, {
      takeAll: (lanes) => void takeAll(lanes.flatMap(({ rest }) => rest)).catch(tell),
      finish,
    });
    if (left) options.show(left);
    else finish();
  };
  const back = useHandler(() => {
    // False says that the press wasn't handled here; otherwise it would end the visit under an
    // open sheet.
    if (isOpen) return false;
    close();
    return true;
  });
  // Listens while the page is in front, so that it doesn't take presses meant for a page above it.
  // The function that onBack returns removes the listener.
  useEffect(() => (isFocused ? onBack(back) : undefined), [isFocused, back]);

  // Draws nothing until the answer is there, so people who have granted access don't see the
  // request for it. These returns must stay below all hooks, which React needs in the same order
  // on every render.
  if (access.access === 'unknown') return null;
  if (access.access !== 'granted') {
    // The sheet is drawn here too, because onBack may have to ask about books left behind, for
    // example when access was withdrawn during the visit.
    return (
      <>
        <CameraPermission camera={access} onBack={close} />
        {options.element}
      </>
    );
  }
  const isBarcode = capture === 'barcode';
  const height = isLow ? window.height : stageHeight(window, AWAY_PAGE);
  // When the stage is at its least height there is no room for the line under the title, and the
  // barcode view leaves it out.
  const isShort = isLow || height === AWAY_PAGE.stage.least;
  // CameraFrame calls this with the place where its title ends and the height of its pane, so the
  // frame fits below a title of any length.
  const aim = (titleBottom: number, pane: number) => {
    if (!isBarcode) {
      // In a low window a pane of 360 with a title ending at 100 leaves 360 - 100 - 36 = 224.
      // Otherwise the room is what the window has left after the top inset, the usual title and
      // the controls.
      const room = isLow
        ? pane - titleBottom - 36
        : window.height - insets.top - USUAL_TITLE_BOTTOM - SHOOT_PANE;
      return <CoverFrame ref={frame} size={coverFrame(view, room)} />;
    }
    const size = barcodeFrame(view, height, insets.top);
    // On a stage of 300 with a title ending at 120, 164 remain. A frame 200 high is cut to 164 and
    // keeps its width.
    const free = height - titleBottom - 16;
    return (
      <BarcodeFrame
        size={{ ...size, height: Math.min(size.height, free) }}
        sweepMs={AWAY_PAGE.sweepMs}
        dim={!reason}
      />
    );
  };
  const words = t.awayBatch;
  // Without a reason the line asks for one, in step with the dimmed barcode frame.
  const sub = reason
    ? { returned: words.subReturned, given: words.subGiven }[reason]
    : words.reasonSub;
  const shoot = (from: PhotoOrigin) => findByCover(visit, from, ask);
  // Codes are read in the barcode view once a reason is set, since takeAway does nothing without
  // one. A change of reason applies to the books that follow; existing marks keep their text and
  // their undo. The search stays mounted while hidden, as it hands over its book after closing.
  return (
    <>
      <CameraFrame
        access={access}
        camera={camera}
        stage={stage}
        active={isFocused}
        onCode={isBarcode && reason ? readCode : null}
        height={isBarcode ? height : null}
        controls={controls}
        back={!isBarcode}
        onLeave={close}
        top={<TopTitle>{isBarcode ? words.topTitle : words.topCover}</TopTitle>}
        title={isBarcode ? words.titleScan : words.titleCover}
        sub={isBarcode ? (isShort ? null : sub) : words.subCover}
        aim={aim}
      >
        {isBarcode ? (
          <View style={s.below}>
            {reason ? (
              <AwayPane
                state={state}
                onChangeReason={() =>
                  options.show({
                    title: words.reasonTitle,
                    options: reasonOptions(t, reason, (next) => visit.put({ reason: next })),
                  })
                }
                onUndo={(mark) => void takeBack(visit, mark)}
                onShootCover={() => visit.put({ capture: 'cover' })}
                onSearch={search}
              />
            ) : (
              <ReasonPicker onPick={(next) => visit.put({ reason: next })} />
            )}
          </View>
        ) : (
          <View style={s.shoot}>
            {banner && <ScanBanner banner={banner} />}
            <View
              onLayout={({ nativeEvent }) => setControls(nativeEvent.layout.height)}
              style={s.shoot}
            >
              <ShootControls
                caption={words.countLine(state.marks.length)}
                onLibrary={() => void shoot('library')}
                onShoot={() => shoot('camera')}
                end={
                  <SideButton
                    label={t.scan.toBarcode}
                    onPress={() => visit.put({ capture: 'barcode' })}
                  >
                    <IconScan size={22} color={WHITE} />
                  </SideButton>
                }
              />
              <Pressable accessibilityRole="button" hitSlop={10} onPress={search}>
                <Text style={s.link}>{words.searchEntry}</Text>
              </Pressable>
            </View>
          </View>
        )}
      </CameraFrame>
      {options.element}
      <AwaySearch visible={isSearching} onClose={() => setSearching(false)} onPick={take} />
      {busy !== null && <BusyLayer text={busy} />}
    </>
  );
}

/**
 * The zero paddings come after the spread of Column so that they override any side padding it
 * brings; the rows inside set their own.
 */
const useStyles = themedStyles((c) => ({
  page: { flex: 1, backgroundColor: c.immersive },
  refused: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 20, padding: 36 },
  refusal: {
    fontFamily: Font.medium,
    fontSize: 16,
    lineHeight: 24,
    color: WHITE,
    textAlign: 'center',
  },
  link: {
    fontFamily: Font.semibold,
    fontSize: 15,
    lineHeight: 21,
    color: c.scanLine,
    textAlign: 'center',
  },
  below: { ...Column, flex: 1, paddingTop: 14, paddingHorizontal: 0 },
  shoot: { ...Column, gap: 14, paddingHorizontal: 0 },
}));
