import { View } from 'react-native';

import { IconCheck } from '@/ui/icons';
import { themedStyles, useColors } from '@/ui/theme';

/** Shows whether a book is selected, while the user is selecting books on the shelf. */
export function PickTick({ selected }: { selected: boolean }) {
  const c = useColors();
  const s = useStyles();
  return (
    <View style={[s.tick, selected && s.selected]}>
      {selected && <IconCheck size={13} color={c.onAccent} strokeWidth={3} />}
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  tick: {
    width: 22,
    height: 22,
    borderRadius: 11,
    borderWidth: 1.5,
    borderColor: c.surface,
    backgroundColor: c.scrim,
    alignItems: 'center',
    justifyContent: 'center',
  },
  selected: { backgroundColor: c.accent, borderColor: c.accent },
}));
