import { type Ref } from 'react';
import { StyleSheet, View } from 'react-native';

import { useHandler } from '@/lib/use-handler';
import { hasTorch } from '@/platform/torch';
import { Camera, type Shutter } from '@/ui/camera';
import { PHOTO_BG } from '@/ui/theme';

import { BOOK_BARCODE_TYPES } from '../codes/codes';

const BOOKS = { barcodeTypes: [...BOOK_BARCODE_TYPES] };
const BOOKS_AND_LINKS = { barcodeTypes: [...BOOK_BARCODE_TYPES, 'qr' as const] };

interface CameraStageProps {
  /**
   * False while another page is in front, which may need the camera. The last picture isn't kept,
   * so it doesn't show when the user comes back.
   */
  active: boolean;
  torch: boolean;
  /** Null while no codes are to be read. */
  onCode: ((data: string, type: string) => void) | null;
  readsLinks?: boolean;
  /** The camera runs; `torch` tells whether it has a light. */
  onReady: (camera: { torch: boolean }) => void;
  onFail: () => void;
  camera?: Ref<Shutter>;
  ref?: Ref<View>;
  /** The height of a picture that leaves room under it; null when it fills the page. */
  height: number | null;
  /** The picture fills the left half of the page. */
  half: boolean;
}

/** The camera's picture behind a page. */
export function CameraStage(props: CameraStageProps) {
  const { active, torch, onCode, readsLinks = false, onReady, onFail, camera, ref } = props;
  const { height, half } = props;
  const read = useHandler(({ data, type }: { data: string; type: string }) => {
    if (data) onCode?.(data, type);
  });
  return (
    <View
      ref={ref}
      collapsable={false}
      style={[
        styles.stage,
        half ? styles.half : height ? { ...styles.short, height } : styles.full,
      ]}
    >
      {active && (
        <Camera
          ref={camera}
          enableTorch={torch}
          barcodeScannerSettings={readsLinks ? BOOKS_AND_LINKS : BOOKS}
          onBarcodeScanned={onCode ? read : undefined}
          onFail={onFail}
          onCameraReady={() => onReady({ torch: hasTorch() })}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  stage: {
    position: 'absolute',
    top: 0,
    left: 0,
    right: 0,
    overflow: 'hidden',
    backgroundColor: PHOTO_BG,
  },
  short: { borderBottomLeftRadius: 26, borderBottomRightRadius: 26 },
  full: { bottom: 0 },
  half: { bottom: 0, right: '50%', borderTopRightRadius: 26, borderBottomRightRadius: 26 },
});
