/*
 * Renders a settings page with a sync status row, a row that resets the local copy, and a list of
 * past imports. Sync state arrives through a subscription held while the screen has focus, and
 * feeds both the status row and the toast that `syncNow` picks. The reset runs in a fixed order: a
 * sync that must succeed, a count of unsent changes, the user's consent, a wait until syncing is
 * idle, then the local reset and a fresh download. The import records come from a separate load
 * that depends on the user's rights.
 */
import { router, useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { ActivityIndicator } from 'react-native';

import { isGrownUp, useMyAccess } from '@/api/access';
import { useIsGuest } from '@/api/guest';
import { listImports } from '@/api/imports';
import { resetLocalScope } from '@/api/scope';
import { countUnsent } from '@/jobs/unsent';
import { scopeGuard } from '@/lib/scope';
import { useAction } from '@/lib/use-action';
import { useLoad } from '@/lib/use-load';
import { subscribeSync, sync, syncFresh, type SyncState, waitForSyncIdle } from '@/sync';
import { isSure } from '@/ui/questions';
import { useColors } from '@/ui/theme';
import { useToast } from '@/ui/toast';
import { usePageSheet } from '@/ui/use-page-sheet';
import { useReloadOnReturn } from '@/ui/use-reload-on-return';
import { useStrings } from '@/ui/use-strings';

import { GroupCard, RowGroup } from '@/ui/rows/group-card';
import { SettingRow } from '@/ui/rows/setting-row';
import { PageSection, SheetPage } from '@/ui/rows/sheet-page';
import { syncStatusLabel } from '@/ui/rows/sync-status';

/** Shows how the sync stands, and lets the user download the family's data again. */
export function DataSyncScreen() {
  const strings = useStrings();
  const { common, syncPage: t, settingsPage, importPage } = strings;
  const c = useColors();
  const toast = useToast();
  const sheet = usePageSheet();
  const isGuest = useIsGuest();
  const access = useMyAccess();
  // Unless all three conditions hold, the load below yields an empty list without calling
  // `listImports`, and the section with the import records isn't rendered.
  const hasRecords = access.perms.inventory && isGrownUp(access) && !isGuest;
  const [state, setState] = useState<SyncState | null>(null);
  // What `subscribeSync` returns becomes the cleanup of the focus effect. The empty dependency
  // list keeps the callback the same between renders; a new one each time would end and restart
  // the subscription with every render.
  useFocusEffect(useCallback(() => subscribeSync(setState), []));
  // A user who waits to be let into the family can't sync yet. That must not look like a failure.
  const shown = access.pending ? null : state;
  const imports = useLoad(async () => (hasRecords ? listImports() : []), String(hasRecords));
  useReloadOnReturn(imports.reload);

  const syncNow = () => {
    // `state` is null until the subscription first reports, which counts as no error and 0 waiting
    // changes. The toast describes this last reported state, not the outcome of the sync started
    // below.
    const { error, pendingCount: waiting = 0 } = state ?? {};
    void sync();
    // Reads `error` from the raw `state`, since `shown` is null for a pending user. The message
    // then appears without the failure prefix and without the error style.
    if (error && access.pending) toast.show(error);
    else if (error) toast.show(`${settingsPage.syncFailed}${common.colon}${error}`, 'error');
    else toast.show(waiting > 0 ? settingsPage.syncTriggered : settingsPage.syncAllClean);
  };

  // Continues even if the user leaves the page: a reset that stops halfway would leave an empty
  // shelf.
  const reset = useAction(async () => {
    // A failed sync ends the reset before anything is asked or removed. Otherwise the local data
    // could be gone with no connection to download it again.
    const { error } = await syncFresh();
    if (error) return toast.show(settingsPage.resetNeedsOnline);
    // Declared outside the loop because the `while` condition reads it, and a variable from inside
    // the body isn't in scope there.
    let unsent: number | null;
    // Example: the user agrees to lose 2 changes, and a third is made during the wait.
    // `resetLocalScope(2)` then gives false, and the next pass counts 3 and asks again. An unknown
    // count is passed as Infinity, a limit that no number exceeds.
    do {
      unsent = await countUnsent();
      const sure = await isSure({
        title: settingsPage.resetAsk,
        text: unsent ? settingsPage.resetAskUnsynced(unsent) : settingsPage.resetAskBody,
        label: settingsPage.resetConfirm,
        kind: 'destructive',
      });
      if (!sure) return;
      await scopeGuard()(waitForSyncIdle());
      // If more would be lost by now than the user has agreed to, the reset doesn't begin, and the
      // user is asked again.
    } while (!(await resetLocalScope(unsent ?? Infinity)));
    // The local reset has already happened here, so a failed download doesn't undo it and just
    // changes which toast appears.
    const pulled = await syncFresh();
    if (pulled.error) toast.show(settingsPage.resetPullLater);
    else toast.show(settingsPage.resetDone, 'success');
  });

  return (
    <SheetPage sheet={sheet} title={t.title}>
      <PageSection>{t.statusSection}</PageSection>
      <GroupCard>
        <SettingRow
          title={settingsPage.syncRow}
          value={syncStatusLabel(shown, strings)}
          valueColor={shown?.error ? c.danger : undefined}
          chevron={false}
          onPress={syncNow}
        />
      </GroupCard>
      {!access.pending && !isGuest && (
        <>
          <PageSection>{t.localSection}</PageSection>
          <GroupCard>
            <SettingRow
              title={settingsPage.resetRow}
              sub={settingsPage.resetSub}
              chevron={false}
              disabled={reset.busy}
              right={reset.busy && <ActivityIndicator size="small" color={c.accent} />}
              onPress={reset.run}
            />
          </GroupCard>
        </>
      )}
      {!!imports.data?.length && (
        <>
          <PageSection>{importPage.recordsSection}</PageSection>
          <RowGroup>
            {imports.data.map(({ id, created_at, status, shelved, check }) => (
              <SettingRow
                key={id}
                title={importPage.recordRow(
                  created_at ? strings.shortDate(created_at) : '',
                  shelved,
                )}
                sub={
                  status === 'running'
                    ? importPage.recordRunning
                    : check > 0
                      ? importPage.recordCheck(check)
                      : null
                }
                onPress={() => router.push({ pathname: '/import/[id]', params: { id } })}
              />
            ))}
          </RowGroup>
        </>
      )}
    </SheetPage>
  );
}
