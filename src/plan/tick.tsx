import { View } from 'react-native';

import { IconCheck } from '@/ui/icons';
import { themedStyles, useColors } from '@/ui/theme';

interface TickProps {
  on: boolean;
  size?: number;
  /** The radius of the corners. Without it, the tick is round. */
  radius?: number;
}

/** Whether a row is chosen; the row itself is the checkbox. */
export function Tick({ on, size = 22, radius = size / 2 }: TickProps) {
  const s = useStyles();
  const { onAccent } = useColors();
  return (
    <View style={[s.tick, { width: size, height: size, borderRadius: radius }, on && s.on]}>
      {on && <IconCheck size={13} color={onAccent} strokeWidth={3} />}
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  tick: {
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1.5,
    borderColor: c.hairline,
  },
  on: { borderColor: c.accent, backgroundColor: c.accent },
}));
