import { Pressable } from 'react-native';

import { useMyAccess } from '@/api/access';
import { logout } from '@/api/session';
import { useAction } from '@/lib/use-action';
import { ask } from '@/platform/dialog';
import { Card } from '@/ui/card';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

/** The start page follows by itself once nobody is signed in. */
export function SignOutRow() {
  const s = useStyles();
  const { common, settingsPage: t } = useStrings();
  const { isChild } = useMyAccess();
  const signOut = useAction(async () => {
    const answer = await ask({
      title: t.logoutAsk,
      text: isChild ? t.childLogoutAskBody : t.logoutAskBody,
      buttons: [
        { label: common.cancel, answer: 'stay', kind: 'cancel' },
        { label: t.logoutConfirm, answer: 'leave', kind: 'destructive' },
      ],
    });
    if (answer === 'leave') await logout();
  });
  return (
    <Card style={s.card}>
      <Pressable accessibilityRole="button" disabled={signOut.busy} onPress={signOut.run}>
        <Text style={s.label}>{t.logout}</Text>
      </Pressable>
    </Card>
  );
}

const useStyles = themedStyles((c) => ({
  card: { paddingVertical: 14, paddingHorizontal: 24 },
  label: { fontFamily: Font.medium, fontSize: 15, lineHeight: 22, color: c.danger },
}));
