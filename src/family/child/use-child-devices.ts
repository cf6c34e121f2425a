import { useEffect, useRef, useState } from 'react';

import { errorText } from '@/api/errors';
import { listChildDevices, setChildDevicePerm } from '@/api/family';
import { type ChildDeviceList, type ChildDevicePerm } from '@/api/wire/family';
import { answered, useAnswered } from '@/lib/answered';
import { ScopeLeft } from '@/lib/scope';
import { useHandler } from '@/lib/use-handler';
import { useLive } from '@/lib/use-live';
import { useToast } from '@/ui/toast';

const POLL_MS = 4000;

export const secondsLeft = (expiresAt: number, now: number): number =>
  Math.max(0, Math.round((expiresAt - now) / 1000));

interface Listeners {
  onCount?: (count: number) => void;
  onNewDevice: () => void;
}

/**
 * The child's devices and what may be done on them, loaded every few seconds while they are shown.
 */
export function useChildDevices(childId: string, { onCount, onNewDevice }: Listeners) {
  const [told] = useState(answered<ChildDeviceList>);
  const list = useAnswered(told);
  const toast = useToast();
  const begin = useLive();
  const count = useRef<number | null>(null);

  const load = useHandler(async () => {
    const isLive = begin();
    const show = told.ask();
    const answer = await listChildDevices(childId).catch(() => null);
    // `show` refuses an answer that a newer one has overtaken. The older one may lack the newest
    // device, and the next answer would then count that device as new once more.
    if (!answer || !isLive() || !show(answer)) return;
    const { devices } = answer;
    const before = count.current;
    count.current = devices.length;
    if (before !== devices.length) onCount?.(devices.length);
    if (before !== null && devices.length > before) onNewDevice();
  });

  useEffect(() => {
    void load();
    const timer = setInterval(() => void load(), POLL_MS);
    return () => clearInterval(timer);
  }, [load]);

  return {
    devices: list?.devices ?? null,
    perms: list?.perms ?? null,
    reload: () => void load(),
    async togglePerm(perm: ChildDevicePerm, allowed: boolean) {
      try {
        await told.choose(
          (shown) => ({ ...shown, perms: shown.perms && { ...shown.perms, [perm]: allowed } }),
          () => setChildDevicePerm(childId, perm, allowed),
        );
      } catch (error) {
        if (!(error instanceof ScopeLeft)) toast.show(errorText(error), 'error');
      }
    },
  };
}
