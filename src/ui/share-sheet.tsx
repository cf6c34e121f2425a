/*
 * Shows a card in a bottom sheet and turns it into a PNG when the share button is pressed. Images
 * inside the card report to a gate through the context, and the button stays disabled until the
 * gate is ready. Then the card's view is captured, the file goes to the share function, and its
 * answer decides between `onShared` and an error toast. The card is drawn in the light scheme
 * whatever the app uses, so the shared image doesn't depend on it.
 */
import { type ReactNode, useRef } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useAction } from '@/lib/use-action';
import { captureFile } from '@/platform/capture';
import { shareFile } from '@/platform/share';
import { strings } from '@/strings';

import { BottomSheet, sheetBodyMax } from './bottom-sheet';
import { PreviewScroll } from './preview-scroll';
import { ShareReadyContext, useShareReadyGate } from './share-ready';
import { Text } from './text';
import { Font, ForcedScheme, themedStyles, useColors } from './theme';
import { useToast } from './toast';
import { useLowWindow } from './use-low-window';

/** Cards for sharing are designed at this width. */
export const SHARE_CARD_MAX = 375;

/**
 * A window 360 wide gives a card of 312; one 430 wide would give 382, so the maximum of 375 holds.
 */
export const useShareCardWidth = () => Math.min(SHARE_CARD_MAX, useWindowDimensions().width - 48);

interface ShareSheetProps {
  visible: boolean;
  onClose: () => void;
  /**
   * Sets the language of the sheet's buttons and of the error toast. The card's own texts come
   * with `children`.
   */
  uiLang: string;
  title: string;
  meta?: string;
  /** The switches for what the card shows. */
  toggles?: ReactNode;
  onShared?: () => void;
  /** The card, `useShareCardWidth` wide. */
  children: ReactNode;
}

/** Shows a card and shares it as an image. */
export function ShareSheet(props: ShareSheetProps) {
  const { visible, onClose, uiLang, title, meta, toggles, onShared, children } = props;
  const s = useStyles();
  const c = useColors();
  const t = strings(uiLang);
  const toast = useToast();
  const width = useShareCardWidth();
  // The content takes at most 74% of the window's height, so 592 of 800, and less if the sheet has
  // less room.
  const { height } = useWindowDimensions();
  const isLow = useLowWindow();
  const room = sheetBodyMax(height, useSafeAreaInsets(), true);
  const { gate, ready } = useShareReadyGate();
  // Marks what gets captured. The frame line is a sibling of this view and not a child, so it
  // shows in the preview but not in the image. `collapsable={false}` keeps a native view there for
  // the capture.
  const card = useRef<View>(null);
  const share = useAction(async () => {
    // The gate also opens after its longest wait, so a card whose picture never came can still be
    // shared without it.
    if (!ready) return;
    // If the capture or the sharing throws, neither branch runs, and the error goes on to
    // `useAction`.
    if (await shareFile(await captureFile(card), 'image/png')) onShared?.();
    else toast.show(t.planPage.shareUnavailable, 'error');
  });
  return (
    <BottomSheet
      visible={visible}
      onClose={onClose}
      action={{
        label: t.weekShare.share,
        icon: 'share',
        busy: share.busy,
        disabled: !ready,
        onPress: share.run,
      }}
      secondary={{ kind: 'dismiss', label: t.common.cancel, onPress: onClose }}
    >
      <View style={{ maxHeight: Math.min(room, height * 0.74) }}>
        <View style={s.head}>
          <Text accessibilityRole="header" style={s.title}>
            {title}
          </Text>
          {!!meta && (
            <Text numberOfLines={1} style={s.meta}>
              {meta}
            </Text>
          )}
        </View>
        <View style={[s.body, isLow && s.lowBody]}>
          <PreviewScroll fadeColor={c.sheet} hintColor={c.ink2}>
            <View style={s.frame}>
              <View ref={card} collapsable={false} style={[s.card, { width }]}>
                <ForcedScheme value="light">
                  <ShareReadyContext value={gate}>{children}</ShareReadyContext>
                </ForcedScheme>
              </View>
              <View style={s.frameLine} />
            </View>
          </PreviewScroll>
          {toggles && <View style={isLow && s.beside}>{toggles}</View>}
        </View>
      </View>
    </BottomSheet>
  );
}

const useStyles = themedStyles((c) => ({
  head: {
    flexDirection: 'row',
    alignItems: 'baseline',
    justifyContent: 'space-between',
    gap: 12,
    marginBottom: 12,
  },
  title: { flexShrink: 1, fontFamily: Font.bold, fontSize: 18, lineHeight: 25, color: c.ink },
  meta: { flexShrink: 1, fontFamily: Font.regular, fontSize: 12, color: c.ink3 },
  frame: { alignSelf: 'center' },
  // The line lies over the card's edge, because a narrow phone has no room for it beside the card.
  frameLine: {
    ...StyleSheet.absoluteFill,
    borderWidth: 1,
    borderColor: c.hairline,
    pointerEvents: 'none',
  },
  // Nothing on the card can be pressed here, so a finger on it scrolls.
  card: { pointerEvents: 'none' },
  body: { flexShrink: 1, gap: 14 },
  lowBody: { flexDirection: 'row', justifyContent: 'center' },
  beside: { flex: 1 },
}));
