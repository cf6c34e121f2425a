/*
 * Lays a poster over the app on a dark layer, with a floating capsule for sharing and closing. The
 * poster's children and its footer stand together in one view, which is captured as a PNG once the
 * gate says that the images are there. Switches and the overlay stand outside that view, so they
 * don't get into the image. Closing goes through `onClose`, while `onClosed` is handed to the
 * fading layer.
 */
import { useSegments } from 'expo-router';
import { type ReactNode, useRef, useState } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { SHARE_TONE, type ShareTone } from '@/constants/share-colors';
import { useAction } from '@/lib/use-action';
import { captureFile } from '@/platform/capture';
import { shareFile } from '@/platform/share';
import { strings } from '@/strings';
import {
  CapsuleButton,
  CapsuleSplit,
  FloatingCapsule,
  FloatingCapsuleInset,
  useCapsuleTabLift,
} from '../capsule';
import { FadeLayer } from '../fade-layer';
import { PreviewScroll } from '../preview-scroll';
import { ShareReadyContext, useShareReadyGate } from '../share-ready';
import { ForcedScheme, WHITE } from '../theme';
import { useToast } from '../toast';
import { useLowWindow } from '../use-low-window';

import { POSTER_WIDTH, SHARE_URL } from './share-card';
import { ShareFooter } from './share-footer';

const SCRIM = 'rgba(20,14,5,0.88)';
/**
 * The same colour as the scrim, 20, 14, 5, but opaque; the preview's edges fade into it.
 */
const SCRIM_EDGE = '#140E05';

export interface PosterFrame {
  visible: boolean;
  onClose: () => void;
  /** Called when the poster is gone from the screen. Until then, what it shows must stay. */
  onClosed?: () => void;
  /**
   * For the footer and the capsule's labels as well as the error toast.
   */
  uiLang: string;
  /** Lies over everything, such as confetti. */
  overlay?: ReactNode;
}

interface PosterShellProps extends PosterFrame {
  /** The poster's switches. In a low window they stand beside it. */
  below?: ReactNode;
  /**
   * Goes into the footer's code. If it is left out or equals the site's address, the footer names
   * the host in place of the hint to scan.
   */
  url?: string;
  footerTone: ShareTone;
  children: ReactNode;
}

/** Shows a poster over the whole app, and shares it as an image. */
export function PosterShell({
  visible,
  onClose,
  onClosed,
  uiLang,
  overlay,
  below,
  url = SHARE_URL,
  footerTone,
  children,
}: PosterShellProps) {
  const t = strings(uiLang);
  const insets = useSafeAreaInsets();
  // The tab lift counts only while the first route segment is the tabs group; elsewhere it would
  // leave a gap.
  const isInTabs = useSegments()[0] === '(tabs)';
  const tabLift = useCapsuleTabLift();
  // Used twice, for the capsule and for the stage's bottom padding. Both must get the same value,
  // or the capsule would move without the poster making room for it. The padding also takes at
  // least 12 for the inset: 34 stays 34, while 0 becomes 12.
  const lift = isInTabs ? tabLift : 0;
  const isLow = useLowWindow();
  const toast = useToast();
  const { gate, ready } = useShareReadyGate();
  const poster = useRef<View>(null);
  // Turns true when the share button reports that it has settled, and is then passed to the split
  // as `ready`.
  const [typed, setTyped] = useState(false);
  // Reset while rendering, so the next opening starts from false again. Without the check of
  // `typed`, this would set state on each render of a hidden poster and loop.
  if (!visible && typed) setTyped(false);
  const share = useAction(async () => {
    // The button is disabled by the same flag; here it also keeps `share.run` from capturing too
    // early.
    if (!ready) return;
    const shared = await shareFile(await captureFile(poster), 'image/png');
    if (!shared) toast.show(t.planPage.shareUnavailable, 'error');
  });
  return (
    <FadeLayer visible={visible} onBack={onClose} onClosed={onClosed} color={SCRIM}>
      <View
        style={[
          styles.stage,
          isLow && styles.lowStage,
          {
            paddingTop: insets.top + 16,
            paddingBottom: Math.max(insets.bottom, 12) + FloatingCapsuleInset + lift,
          },
        ]}
      >
        <PreviewScroll
          fadeColor={SCRIM_EDGE}
          hintColor={WHITE}
          style={[styles.preview, isLow && styles.lowPreview]}
        >
          <View ref={poster} collapsable={false} style={styles.poster}>
            <ForcedScheme value="light">
              <ShareReadyContext value={gate}>
                {children}
                <ShareFooter
                  uiLang={uiLang}
                  url={url}
                  tone={footerTone}
                  scanLabel={url === SHARE_URL ? null : t.bookShare.scanHint}
                />
              </ShareReadyContext>
            </ForcedScheme>
          </View>
        </PreviewScroll>
        {below && <View style={isLow && styles.beside}>{below}</View>}
      </View>
      <FloatingCapsule lift={lift}>
        <CapsuleSplit
          tone="light"
          ready={typed}
          dismiss={{ label: t.planPage.posterClose, onPress: onClose }}
        >
          <CapsuleButton
            tone="light"
            icon="share"
            label={t.planPage.posterShare}
            busy={share.busy}
            disabled={!ready}
            onPress={share.run}
            onSettled={() => setTyped(true)}
          />
        </CapsuleSplit>
      </FloatingCapsule>
      {overlay}
    </FadeLayer>
  );
}

/**
 * In a low window the stage becomes a row. The preview keeps its width of 340 there, and the
 * switches beside it shrink instead.
 */
const styles = {
  stage: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 14 },
  lowStage: { flexDirection: 'row', paddingHorizontal: 16 },
  preview: { width: POSTER_WIDTH },
  lowPreview: { alignSelf: 'stretch', flexShrink: 0 },
  beside: { flexShrink: 1 },
  // The poster takes no touches, so a finger on it scrolls.
  poster: {
    width: POSTER_WIDTH,
    overflow: 'hidden',
    backgroundColor: SHARE_TONE.brown.ink,
    pointerEvents: 'none',
  },
} as const;
