import { NavigationContext } from 'expo-router/react-navigation';
import { type ReactNode, use, useEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';

import { useLatest } from '@/lib/use-latest';
import { onBack } from '@/platform/back';
import { useOwnFocus } from '@/platform/own-focus';

interface InlineLayerProps {
  onBack: () => void;
  /** Whether the back button is the sheet's. */
  listens: boolean;
  /** Covers the page: nobody is to get behind it. */
  modal: boolean;
  children: ReactNode;
}

/** A layer over the page that owns the sheet. */
export function InlineLayer({ onBack: close, listens, modal, children }: InlineLayerProps) {
  const latest = useLatest(close);
  const navigation = use(NavigationContext);
  const resumes = useRef(false);
  const own = useOwnFocus(modal && listens);
  useEffect(() => {
    if (!listens) return;
    let leave = () => {};
    const listen = () => {
      leave = onBack(() => {
        if (navigation && !navigation.isFocused()) return false;
        latest.current();
        return true;
      });
    };
    // The press that closed the layer above must not close this one too.
    const timer = resumes.current ? setTimeout(listen, 0) : undefined;
    if (!timer) listen();
    resumes.current = true;
    return () => {
      clearTimeout(timer);
      leave();
    };
  }, [listens, navigation, latest]);
  return (
    <View {...own} pointerEvents="box-none" style={styles.layer}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, zIndex: 40, outlineStyle: 'solid', outlineWidth: 0 },
});
