import { View } from 'react-native';

import { useIsGuest } from '@/api/guest';
import { themedStyles, useCapsuleInset } from '@/ui/theme';
import { UnbuiltScreen } from '@/ui/unbuilt-screen';

import { SignOutRow } from './sign-out-row';

export function SettingsScreen() {
  const s = useStyles();
  const isGuest = useIsGuest();
  const inset = useCapsuleInset();
  return (
    <View style={[s.page, { paddingBottom: inset }]}>
      <UnbuiltScreen />
      {!isGuest && <SignOutRow />}
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  page: { flex: 1, alignItems: 'center', backgroundColor: c.ground },
}));
