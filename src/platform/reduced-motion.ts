import { AccessibilityInfo } from 'react-native';

/** Tells whether the phone is set to move less, now and after every change. */
export function followReducedMotion(listener: (reduced: boolean) => void): () => void {
  let changed = false;
  const subscription = AccessibilityInfo.addEventListener('reduceMotionChanged', (reduced) => {
    changed = true;
    listener(reduced);
  });
  AccessibilityInfo.isReduceMotionEnabled().then(
    (reduced) => changed || listener(reduced),
    () => undefined,
  );
  return () => subscription.remove();
}
