import { useEffect, useRef, useState } from 'react';

import { errorText } from '@/api/errors';
import { listChildDevices, setChildDevicePerm } from '@/api/family';
import { type ChildDeviceList, type ChildDevicePerm } from '@/api/wire/family';
import { useHandler } from '@/lib/use-handler';
import { useToast } from '@/ui/toast';

const POLL_MS = 4000;
/** An answer that was on its way when a switch moved must not move it back. */
const HOLD_PERMS_MS = 5000;

export const secondsLeft = (expiresAt: number, now: number): number =>
  Math.max(0, Math.round((expiresAt - now) / 1000));

interface Listeners {
  onCount?: (count: number) => void;
  onNewDevice: () => void;
}

/** The child's devices and what may be done on them, asked for again and again while shown. */
export function useChildDevices(childId: string, { onCount, onNewDevice }: Listeners) {
  const [list, setList] = useState<Pick<ChildDeviceList, 'devices' | 'perms'> | null>(null);
  const toast = useToast();
  const asked = useRef(0);
  const delivered = useRef(0);
  const count = useRef<number | null>(null);
  const toggledAt = useRef(0);

  const load = useHandler(async () => {
    const mine = ++asked.current;
    const answer = await listChildDevices(childId).catch(() => null);
    // An older answer would count a device as new that the list has known before.
    if (!answer || mine <= delivered.current) return;
    delivered.current = mine;
    const { devices, perms } = answer;
    const held = Date.now() - toggledAt.current <= HOLD_PERMS_MS;
    setList((shown) => ({ devices, perms: held && shown ? shown.perms : perms }));
    const before = count.current;
    count.current = devices.length;
    if (before !== devices.length) onCount?.(devices.length);
    if (before !== null && devices.length > before) onNewDevice();
  });

  useEffect(() => {
    delivered.current = asked.current;
    void load();
    const timer = setInterval(() => void load(), POLL_MS);
    return () => {
      clearInterval(timer);
      delivered.current = Infinity;
    };
  }, [load]);

  const setPerm = (perm: ChildDevicePerm, allowed: boolean) =>
    setList(
      (shown) => shown && { ...shown, perms: shown.perms && { ...shown.perms, [perm]: allowed } },
    );

  return {
    devices: list?.devices ?? null,
    perms: list?.perms ?? null,
    reload: () => void load(),
    async togglePerm(perm: ChildDevicePerm, allowed: boolean) {
      toggledAt.current = Date.now();
      setPerm(perm, allowed);
      try {
        await setChildDevicePerm(childId, perm, allowed);
      } catch (error) {
        setPerm(perm, !allowed);
        toast.show(errorText(error), 'error');
      } finally {
        toggledAt.current = Date.now();
      }
    },
  };
}
