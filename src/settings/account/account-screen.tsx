/*
 * Draws the account page from three sources: the family record, the service's auth config and the
 * number of sessions. The last two are asked for whenever the page gains focus. Tapping an address
 * row puts its kind in `changing`, which opens the sheet for that kind. When the sheet reports the
 * new address, it goes into `linked`, which outranks the record until the page is left for good.
 */
import { router, useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { ActivityIndicator } from 'react-native';

import { listSessions } from '@/api/account';
import { type AuthConfig } from '@/api/wire/auth';
import { useFamilyInfo } from '@/family/info/use-family-info';
import { themedStyles, useColors } from '@/ui/theme';
import { useToast } from '@/ui/toast';
import { usePageSheet } from '@/ui/use-page-sheet';
import { useStrings } from '@/ui/use-strings';

import { GroupCard, RowGroup } from '@/ui/rows/group-card';
import { SettingRow } from '@/ui/rows/setting-row';
import { SheetPage } from '@/ui/rows/sheet-page';
import { type AddressKind, takesCodes } from './new-address';
import { receiveAuthConfig } from './receive-auth-config';
import { VerifyCodeSheet } from './verify-code-sheet';

/**
 * Shows what the user signs in with, and leads to the pages for their devices and for ending the
 * account.
 */
export function AccountScreen() {
  const { settingsPage: t, accountPage, sessionsPage, deactivatePage } = useStrings();
  const s = useStyles();
  const c = useColors();
  const toast = useToast();
  const sheet = usePageSheet();
  const info = useFamilyInfo();
  const [devices, setDevices] = useState<number | null>(null);
  const [config, setConfig] = useState<AuthConfig | null>(null);
  const [changing, setChanging] = useState<AddressKind | null>(null);
  /** Addresses that were just linked here, which the family's record may not show yet. */
  const [linked, setLinked] = useState<Partial<Record<AddressKind, string>>>({});

  // The empty dependency list keeps the callback the same between renders. A new one per render
  // would run the effect again after each state change, and so repeat the requests without end.
  useFocusEffect(
    useCallback(() => {
      // A failed request puts the count back to null, so no old number is left standing.
      listSessions().then(
        ({ length }) => setDevices(length),
        () => setDevices(null),
      );
      receiveAuthConfig(setConfig);
    }, []),
  );

  // An address that was just linked comes first, since the record may still hold the former one.
  const addressOf = (kind: AddressKind) => linked[kind] || info[kind];
  const row = (kind: AddressKind, title: string) => {
    const address = addressOf(kind);
    // The spinner shows only while there is no address at all and the record is still being
    // fetched. A known address is shown at once, even if the record isn't live.
    const isAwaited = !address && !info.live && info.fetching;
    // A missing address is called unbound only by a live record. Before that it is just unknown,
    // hence the dash.
    const none = info.live ? accountPage.notBound : '—';
    return (
      <SettingRow
        title={title}
        value={isAwaited ? null : address || none}
        right={isAwaited ? <ActivityIndicator size="small" color={c.accent} /> : undefined}
        onPress={takesCodes(kind, config) && info.live ? () => setChanging(kind) : undefined}
      />
    );
  };

  return (
    <>
      <SheetPage sheet={sheet} title={t.accountTitle}>
        <RowGroup>
          {row('email', t.loginEmailRow)}
          {row('phone', t.loginPhoneRow)}
          <SettingRow
            title={sessionsPage.row}
            sub={sessionsPage.rowSub}
            value={devices === null ? null : t.devicesCount(devices)}
            onPress={() => router.push('/sessions')}
          />
        </RowGroup>
        <GroupCard style={s.apart}>
          <SettingRow
            title={deactivatePage.row}
            titleColor={c.danger}
            sub={deactivatePage.rowSub}
            onPress={() => router.push('/deactivate')}
          />
        </GroupCard>
      </SheetPage>
      <VerifyCodeSheet
        kind={changing}
        hasCurrent={!!changing && !!addressOf(changing)}
        onClose={() => setChanging(null)}
        onDone={(address) => {
          // Without a kind there is no key under which to keep the address.
          if (!changing) return;
          setLinked((before) => ({ ...before, [changing]: address }));
          setChanging(null);
          toast.show(
            changing === 'email' ? accountPage.emailDone : accountPage.phoneDone,
            'success',
          );
          // A failed reload can be ignored, because `linked` already shows the new address.
          info.reload().catch(() => undefined);
        }}
      />
    </>
  );
}

const useStyles = themedStyles(() => ({ apart: { marginTop: 16 } }));
