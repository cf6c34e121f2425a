import { Pressable } from 'react-native';

import { useMyAccess } from '@/api/access';
import { logout } from '@/api/session';
import { useAction } from '@/lib/use-action';
import { Card } from '@/ui/card';
import { isSure } from '@/ui/questions';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

/** The start page follows by itself once nobody is signed in. */
export function SignOutRow() {
  const s = useStyles();
  const { settingsPage: t } = useStrings();
  const { isChild } = useMyAccess();
  const signOut = useAction(async () => {
    const sure = await isSure({
      title: t.logoutAsk,
      text: isChild ? t.childLogoutAskBody : t.logoutAskBody,
      label: t.logoutConfirm,
      kind: 'destructive',
    });
    if (sure) await logout();
  });
  return (
    <Card style={s.card}>
      <Pressable
        accessibilityRole="button"
        disabled={signOut.busy}
        onPress={signOut.run}
        style={s.button}
      >
        <Text style={s.label}>{t.logout}</Text>
      </Pressable>
    </Card>
  );
}

const useStyles = themedStyles((c) => ({
  card: { padding: 0 },
  button: { paddingVertical: 14, paddingHorizontal: 24 },
  label: { fontFamily: Font.medium, fontSize: 15, lineHeight: 22, color: c.danger },
}));
