import { useIsFocused } from 'expo-router';
import { useEffect, useState } from 'react';

import { type AuthConfig, authConfig, cachedAuthConfig } from '@/api/auth-config';
import { getServerUrl, setServerUrl } from '@/api/server';
import { isCN } from '@/constants/edition';

import { startInvite } from '../use-start-link';
import { awaitedCode, forgetAwaitedCode } from './awaited-code';
import { adoptMode, firstMode, type Mode } from './modes';

/** After this time the form shows, even if the service hasn't answered. */
const LONGEST_WAIT_MS = 1500;

function start() {
  const first = firstMode(startInvite());
  const mode = awaitedCode()?.mode ?? first;
  return {
    mode,
    chosenByHand: mode !== first,
    /** Whether text messages are offered. */
    sms: isCN,
    config: null as AuthConfig | null,
    server: '',
    shown: false,
  };
}
type State = ReturnType<typeof start>;

/** How people can sign in to the service. It is asked each time the page comes to the front. */
export function useService() {
  const [state, setState] = useState(start);
  const focused = useIsFocused();

  useEffect(() => {
    if (!focused) return;
    let live = true;
    const learn = (part: Partial<State>) => {
      if (live) setState((now) => ({ ...now, ...part }));
    };
    const adopt = (config: AuthConfig | null) => {
      if (!live || !config) return;
      setState((now) => ({
        ...now,
        config,
        sms: !!config.sms_enabled,
        mode: adoptMode(now.mode, config, now.chosenByHand),
      }));
    };
    const ask = async () => {
      const server = await getServerUrl();
      learn({ server });
      if (!server) return;
      const known = await cachedAuthConfig().catch(() => null);
      adopt(known);
      if (known) learn({ shown: true });
      adopt(await authConfig());
    };
    const show = () => learn({ shown: true });
    const timer = setTimeout(show, LONGEST_WAIT_MS);
    void ask()
      .catch(() => undefined)
      .then(show);
    return () => {
      live = false;
      clearTimeout(timer);
    };
  }, [focused]);

  return {
    ...state,
    choose(mode: Mode) {
      setState((now) => ({ ...now, mode, chosenByHand: true }));
      // Otherwise a reload of the page would lead back to the code, which may never have been sent.
      forgetAwaitedCode();
    },
    setServer(server: string) {
      setState((now) => ({ ...now, server }));
      // Stores the address at once: the sheets for a child's device and for guests use it, too, and
      // have no field for it.
      setServerUrl(server).catch(() => undefined);
    },
  };
}

export type Service = ReturnType<typeof useService>;
