/*
 * Asks for the camera by itself once the permission is known and not granted. Then it shows the
 * camera's picture and, as text labelled `code`, the data read last. Without `HAS_DEV_PAGES` it
 * neither asks nor draws anything.
 */
import { useEffect, useState } from 'react';
import { Text, View } from 'react-native';

import { HAS_DEV_PAGES } from '@/constants/dev-pages';
import { CameraView, useCameraPermissions } from '@/platform/camera';

/** Lets a browser test see which code the camera reads. */
export function CameraPage() {
  const [permission, ask] = useCameraPermissions();
  const [code, setCode] = useState('');
  useEffect(() => {
    if (HAS_DEV_PAGES && permission && !permission.granted) void ask();
  }, [permission, ask]);

  if (!HAS_DEV_PAGES || !permission?.granted) return null;
  return (
    <View style={{ flex: 1 }}>
      <CameraView
        style={{ flex: 1 }}
        barcodeScannerSettings={{ barcodeTypes: ['ean13', 'qr'] }}
        onBarcodeScanned={({ data }) => setCode(data)}
      />
      <Text accessibilityLabel="code">{code}</Text>
    </View>
  );
}
