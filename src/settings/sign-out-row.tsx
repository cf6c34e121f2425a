/*
 * Shows a single row that asks for confirmation and ends the session only if the user agrees.
 */
import { useMyAccess } from '@/api/access';
import { logout } from '@/api/session';
import { useAction } from '@/lib/use-action';
import { isSure } from '@/ui/questions';
import { GroupCard } from '@/ui/rows/group-card';
import { SettingRow } from '@/ui/rows/setting-row';
import { useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

/** Signs the user out. The app then goes to its start page by itself. */
export function SignOutRow() {
  const { danger } = useColors();
  const { settingsPage: t } = useStrings();
  const { isChild } = useMyAccess();
  // The question and the logout form one action, and the row is disabled while `signOut.busy` is
  // set. A child's device gets its own wording but takes the same path.
  const signOut = useAction(async () => {
    const sure = await isSure({
      title: t.logoutAsk,
      text: isChild ? t.childLogoutAskBody : t.logoutAskBody,
      label: t.logoutConfirm,
      kind: 'destructive',
    });
    // Any answer but yes ends the action here and leaves the session as it was.
    if (sure) await logout();
  });
  return (
    <GroupCard>
      <SettingRow
        title={t.logout}
        titleColor={danger}
        chevron={false}
        disabled={signOut.busy}
        onPress={signOut.run}
      />
    </GroupCard>
  );
}
