import { NavigationContext } from 'expo-router/react-navigation';
import { use, useEffect } from 'react';

import { useHandler } from '@/lib/use-handler';
import { WindowLayer as Layer, type WindowLayerProps } from '@/platform/window-layer';

import { SecondTapShield } from './second-tap-shield';

/**
 * A layer over the whole app. It closes when its page is no longer in front: the page that a
 * notification or link has opened would otherwise come up behind it.
 */
export function WindowLayer(props: WindowLayerProps) {
  const { open, onBack, children } = props;
  const navigation = use(NavigationContext);
  const leave = useHandler(onBack);
  useEffect(
    () => (open ? navigation?.addListener('blur', leave) : undefined),
    [open, navigation, leave],
  );
  return (
    <Layer {...props}>
      {children}
      {open && <SecondTapShield />}
    </Layer>
  );
}
