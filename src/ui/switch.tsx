/*
 * Gives the system's switch the theme's colours; the caller's props are spread last, so a
 * `trackColor` or `thumbColor` among them replaces these.
 */
import { Switch as SystemSwitch, type SwitchProps } from 'react-native';

import { useColors, WHITE, whiteA } from './theme';

/** On or off. */
export function Switch({ onDark = false, ...props }: SwitchProps & { onDark?: boolean }) {
  const { accent, switchOff } = useColors();
  const off = onDark ? whiteA(0.35) : switchOff;
  return (
    <SystemSwitch
      trackColor={{ true: accent, false: off }}
      thumbColor={WHITE}
      ios_backgroundColor={off}
      {...props}
    />
  );
}
