import { useIsFocused } from 'expo-router';
import { useEffect, useState } from 'react';

import { clearPageAction, type PageAction, setPageAction } from '@/capsule';
import { useLatest } from '@/lib/use-latest';

export interface PageActionSpec extends Omit<PageAction, 'label'> {
  /** Without a label the screen offers nothing. */
  label?: string | null;
}

/**
 * Names the one thing that the screen offers to do. The capsule shows it while the screen is in
 * front.
 */
export function usePageAction(spec: PageActionSpec): void {
  const focused = useIsFocused();
  // The same screen can stand twice in the stack. Each needs a key of its own.
  const [suffix] = useState(() => Math.random().toString(36).slice(2, 8));
  const key = `${spec.key}#${suffix}`;
  const latest = useLatest(spec);

  const { label, icon = 'scan', busy = false, busyLabel, tone = 'dark' } = spec;
  const { lift = 0, urgent = false, dim = false } = spec;
  const dismissLabel = spec.dismiss?.label || null;
  const dismissIcon = spec.dismiss?.icon;

  useEffect(() => {
    if (!focused || !label) {
      clearPageAction(key);
      return;
    }
    setPageAction({
      key,
      label,
      icon,
      busy,
      busyLabel,
      tone,
      lift,
      urgent,
      dim,
      dismiss: dismissLabel
        ? {
            label: dismissLabel,
            icon: dismissIcon,
            onPress: () => latest.current.dismiss?.onPress(),
          }
        : null,
      onPress: () => latest.current.onPress(),
    });
  }, [
    focused,
    key,
    label,
    icon,
    busy,
    busyLabel,
    tone,
    lift,
    urgent,
    dim,
    dismissLabel,
    dismissIcon,
    latest,
  ]);
  useEffect(() => () => clearPageAction(key), [key]);
}
