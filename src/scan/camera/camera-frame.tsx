import { type ReactNode, type Ref, useState } from 'react';
import { type GestureResponderHandlers, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { type Shutter, type useCamera } from '@/ui/camera';
import { useLowWindow } from '@/ui/use-low-window';

import { CameraStage } from './camera-stage';
import { Mask } from './mask';
import { PageTitle, titleBottomOf, TOP_BAR } from './page-title';
import { pageInsets } from './sizes';
import { TopBar } from './top-bar';

interface CameraFrameProps {
  access: ReturnType<typeof useCamera>;
  /** Nothing is in front of the page. */
  active: boolean;
  /** Null while no codes are to be read. */
  onCode: ((data: string, type: string) => void) | null;
  readsLinks?: boolean;
  /** How far down the picture reaches; without a height it fills the page. */
  height?: number | null;
  /** The height of the controls that lie over the foot of a picture that fills the page. */
  controls?: number;
  /** Whether the way out is an arrow back to the barcodes, not a cross that closes the page. */
  back?: boolean;
  onLeave: () => void;
  /** Stands between the button that leaves and the one for the light. */
  top?: ReactNode;
  title: string;
  sub: string | null;
  /** Handlers for swipes over the title and the part of the picture under it. */
  swipe?: GestureResponderHandlers;
  /**
   * Draws the frame in which the user holds the book. `titleBottom` is how far down whatever stands
   * above the frame reaches, `height` that of the part of the page with the title and the frame.
   * Both are 0 at first, until the page is measured.
   */
  aim?: (titleBottom: number, height: number) => ReactNode;
  /** Under the picture, over its foot or, in a low window, beside it. */
  children?: ReactNode;
  camera?: Ref<Shutter>;
  stage?: Ref<View>;
}

/** A page with the camera's picture, a button for the light, and texts that stay readable. */
export function CameraFrame(props: CameraFrameProps) {
  const { access, camera, stage, active, onCode, readsLinks, height = null, controls = 0 } = props;
  const { back, onLeave, top, title, sub, swipe, aim, children } = props;
  const insets = pageInsets(useSafeAreaInsets());
  const [light, setLight] = useState({ there: false, on: false });
  const [titleBottom, setTitleBottom] = useState(0);
  const [room, setRoom] = useState(0);
  const toggle = () => setLight({ ...light, on: !light.on });
  const isBeside = useLowWindow() && !!children;
  const heading = (
    <PageTitle
      title={title}
      sub={sub}
      onLayout={(event) => setTitleBottom(titleBottomOf(event, insets.top))}
    />
  );
  return (
    <>
      {access.access === 'granted' && (
        <CameraStage
          ref={stage}
          camera={camera}
          active={active}
          torch={light.on && active}
          readsLinks={readsLinks}
          onCode={active ? onCode : null}
          onFail={access.fail}
          onReady={({ torch }) => setLight((was) => ({ ...was, there: torch }))}
          height={height}
          half={isBeside}
        />
      )}
      {!isBeside && titleBottom > 0 && <Mask height={titleBottom + 28} />}
      {!isBeside && !height && controls > 0 && <Mask foot height={controls + insets.bottom + 36} />}
      <View style={[styles.chrome, isBeside && styles.beside, { paddingBottom: insets.bottom }]}>
        <View
          onLayout={({ nativeEvent }) => setRoom(nativeEvent.layout.height)}
          style={
            isBeside ? styles.fill : [{ paddingTop: insets.top }, height ? { height } : styles.fill]
          }
        >
          {isBeside && <Mask height={TOP_BAR + 28} />}
          <TopBar
            back={back}
            onLeave={onLeave}
            torch={light.there ? { on: light.on, toggle } : null}
          >
            {top}
          </TopBar>
          <View {...swipe} style={styles.fill}>
            {!isBeside && heading}
            <View style={styles.aim}>{aim?.(isBeside ? TOP_BAR : titleBottom, room)}</View>
          </View>
        </View>
        <View style={isBeside ? styles.side : !!height && styles.fill}>
          {isBeside && heading}
          {children}
        </View>
      </View>
    </>
  );
}

const styles = StyleSheet.create({
  chrome: { ...StyleSheet.absoluteFill, pointerEvents: 'box-none' },
  beside: { flexDirection: 'row' },
  side: { flex: 1, justifyContent: 'space-between' },
  fill: { flex: 1 },
  aim: { flex: 1, alignItems: 'center', justifyContent: 'center' },
});
