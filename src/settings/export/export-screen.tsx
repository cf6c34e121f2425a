/*
 * Takes an e-mail address and asks the service to send the exported shelf to it. `useQuota` brings
 * the number of exports left and an address to start with, and the page offers its send action
 * once both the number and the typed address allow it. Sending first syncs, then exports, and the
 * answer serves as the new quota and fills the notice. Errors of sending and of loading the quota
 * share one line below the field.
 */
import { useRef, useState } from 'react';
import { ActivityIndicator, Pressable, View } from 'react-native';

import { errorText } from '@/api/errors';
import { exportShelf, getExportQuota } from '@/api/imports';
import { notify } from '@/capsule';
import { Limits } from '@/constants/limits';
import { ScopeLeft, scopeGuard } from '@/lib/scope';
import { unbroken } from '@/lib/unbroken';
import { syncFresh } from '@/sync';
import { FileHero } from '@/ui/rows/file-hero';
import { GroupCard } from '@/ui/rows/group-card';
import { PageSection, SheetPage } from '@/ui/rows/sheet-page';
import { Text } from '@/ui/text';
import { TextField } from '@/ui/text-field';
import { Font, themedStyles, useColors } from '@/ui/theme';
import { usePageSheet } from '@/ui/use-page-sheet';
import { useStrings } from '@/ui/use-strings';

import { isAddress } from '../account/new-address';
import { suggestEmail } from './suggest-email';
import { useQuota } from './use-quota';

/** Has the family's shelf sent to an e-mail address, as a spreadsheet. */
export function ExportScreen() {
  const { exportPage: t, common } = useStrings();
  const s = useStyles();
  const c = useColors();
  const sheet = usePageSheet();
  const [typed, setTyped] = useState('');
  const [error, setError] = useState<string | null>(null);
  const [busy, setBusy] = useState(false);
  // A ref beside `busy`, because state changes only with the next render. Two quick submits could
  // both see `busy` as false, but the second one finds the ref set.
  const sending = useRef(false);

  // Also used when the suggestion is tapped. It clears the error of the last attempt, but not a
  // failure to load the quota.
  const change = (text: string) => {
    setTyped(text);
    setError(null);
  };
  // Fills in the address that comes with the quota only while the field is empty. The updater form
  // reads the current text, so what was typed during the loading stays.
  const { quota, setQuota, failure } = useQuota(({ email }) =>
    setTyped((was) => was || email || ''),
  );
  const problem = error ?? failure;

  const address = typed.trim();
  // False until the quota is there. `send` checks it again because the keyboard's send key calls
  // it even when the page shows no button.
  const canSend = !!quota && quota.remaining > 0 && isAddress('email', address);
  // Only an offer, which plays no part in `canSend`: a well-formed address with an unusual domain
  // can be sent to as typed.
  const suggestion = suggestEmail(address);

  const send = async () => {
    if (!canSend || sending.current) return;
    sending.current = true;
    setBusy(true);
    setError(null);
    try {
      // One guard covers both waits. The `catch` on the sync sits inside the guarded call, so a
      // failed sync is ignored and the export goes ahead, while an error that the guard itself
      // throws still ends the run.
      const guard = scopeGuard();
      // The service can only export what has reached it.
      await guard(syncFresh().catch(() => undefined));
      const answer = await guard(exportShelf(address));
      // The answer carries the quota too, so the count below the field changes without another
      // request.
      setQuota(answer);
      notify(t.sentToast(answer.shelf, answer.away), {
        tone: 'success',
        detail: t.sentDetail(answer.email),
        route: '/export',
      });
    } catch (failure) {
      // Ends without an error text; `finally` still runs and frees the button.
      if (failure instanceof ScopeLeft) return;
      setError(errorText(failure));
      // The count on the screen may no longer hold after a failure, so it is fetched anew. Nothing
      // waits for it, and if it fails too, the old count and the error stay.
      getExportQuota().then(setQuota, () => undefined);
    } finally {
      sending.current = false;
      setBusy(false);
    }
  };

  const cancel = { label: common.cancel, icon: 'close', onPress: sheet.close } as const;
  const action = { label: t.send, icon: 'check', busy, onPress: () => void send() } as const;
  // `busy` keeps both actions in place during the sending, even if the address is edited into an
  // invalid one meanwhile.
  const ready = canSend || busy;
  return (
    <SheetPage
      sheet={sheet}
      title={t.title}
      avoidKeyboard
      action={ready ? action : undefined}
      dismiss={ready ? cancel : undefined}
    >
      <FileHero kind="XLSX" title={t.heroTitle} sub={t.heroSub} />
      <PageSection>{t.columnsLabel}</PageSection>
      <GroupCard>
        <Text style={s.columns}>{unbroken(t.columns)}</Text>
      </GroupCard>
      <PageSection>{t.emailLabel}</PageSection>
      <TextField
        label={t.emailLabel}
        placeholder={t.emailPh}
        value={typed}
        onChangeText={change}
        onSubmitEditing={() => void send()}
        maxLength={Limits.exportEmail}
        keyboardType="email-address"
        autoCapitalize="none"
        autoCorrect={false}
        autoComplete="email"
        textContentType="emailAddress"
        returnKeyType="send"
      />
      <View style={s.status}>
        {!!suggestion && (
          <Pressable accessibilityRole="button" hitSlop={8} onPress={() => change(suggestion)}>
            <Text style={s.suggestion}>{t.didYouMean(suggestion)}</Text>
          </Pressable>
        )}
        {!quota && !problem && (
          <ActivityIndicator size="small" color={c.accent} style={s.spinner} />
        )}
        {!!quota && (
          <Text style={[s.line, quota.remaining === 0 && s.danger]}>
            {quota.remaining > 0
              ? t.remaining(quota.remaining, quota.window_days)
              : t.usedUp(quota.next_at ?? '')}
          </Text>
        )}
        {!!problem && (
          <Text accessibilityRole="alert" style={[s.line, s.danger]}>
            {problem}
          </Text>
        )}
      </View>
    </SheetPage>
  );
}

/**
 * `danger` holds a colour alone and follows `line` in the arrays, so that it replaces the colour
 * there.
 */
const useStyles = themedStyles((c) => ({
  columns: {
    padding: 15,
    fontFamily: Font.regular,
    fontSize: 13.5,
    lineHeight: 22,
    color: c.ink2,
  },
  status: { gap: 8, paddingHorizontal: 4, paddingTop: 12 },
  spinner: { alignSelf: 'flex-start' },
  suggestion: { fontFamily: Font.semibold, fontSize: 14, lineHeight: 20, color: c.tintInk },
  line: { fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink3 },
  danger: { color: c.danger },
}));
