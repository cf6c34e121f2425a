import { BlurTargetView } from 'expo-blur';
import { createRef, type ReactNode, type RefObject } from 'react';
import { StyleSheet, type View } from 'react-native';

const targets = new Map<string, RefObject<View | null>>();

/** What the tab bar blurs while the tab with this route key is in front. */
export function blurTargetOf(routeKey: string): RefObject<View | null> {
  const known = targets.get(routeKey) ?? createRef<View>();
  targets.set(routeKey, known);
  return known;
}

export const TabBlurTarget = ({
  routeKey,
  children,
}: {
  routeKey: string;
  children: ReactNode;
}) => (
  <BlurTargetView ref={blurTargetOf(routeKey)} style={StyleSheet.absoluteFill}>
    {children}
  </BlurTargetView>
);
