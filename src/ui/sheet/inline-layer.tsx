import { NavigationContext } from 'expo-router/react-navigation';
import { type ReactNode, use, useEffect, useRef, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';

import { useLatest } from '@/lib/use-latest';
import { onBack } from '@/platform/back';
import { useOwnFocus } from '@/platform/own-focus';

import { SecondTapShield } from '../second-tap-shield';

interface InlineLayerProps {
  onBack: () => void;
  /** Whether the phone's back button closes the sheet. */
  listens: boolean;
  children: ReactNode;
}

/** A layer over the page that owns the sheet. */
export function InlineLayer({ onBack: close, listens, children }: InlineLayerProps) {
  const latest = useLatest(close);
  const isInFront = useInFront();
  const resumes = useRef(false);
  const own = useOwnFocus(listens);
  useEffect(() => {
    if (!listens || !isInFront) return;
    let leave = () => {};
    const listen = () => {
      leave = onBack(() => {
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
  }, [listens, isInFront, latest]);
  return (
    <View {...own} pointerEvents="box-none" style={styles.layer}>
      {children}
      {listens && <SecondTapShield />}
    </View>
  );
}

/** Whether the sheet's page is the one in front; a layer outside of all pages always is. */
function useInFront(): boolean {
  const navigation = use(NavigationContext);
  return useSyncExternalStore(
    (listener) => {
      const leaves = [
        navigation?.addListener('focus', listener),
        navigation?.addListener('blur', listener),
      ];
      return () => leaves.forEach((leave) => leave?.());
    },
    () => navigation?.isFocused() ?? true,
  );
}

const styles = StyleSheet.create({
  layer: { ...StyleSheet.absoluteFill, zIndex: 40, outlineStyle: 'solid', outlineWidth: 0 },
});
