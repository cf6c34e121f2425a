import { addNetworkStateListener, getNetworkStateAsync, type NetworkState } from 'expo-network';

const hasNetwork = ({ isConnected, isInternetReachable }: NetworkState) =>
  isConnected !== false && isInternetReachable !== false;

/** False only when the phone knows that it has no network. */
export const isOnline = async (): Promise<boolean> => hasNetwork(await getNetworkStateAsync());

/**
 * Resolves the next time that the network comes back after it was gone. The phone calls each new
 * listener at once with the present state. That alone doesn't mean that the network has come back.
 */
export async function backOnline(): Promise<void> {
  let isOff = !(await isOnline());
  await new Promise<void>((resolve) => {
    const listener = addNetworkStateListener((state) => {
      const wasOff = isOff;
      isOff = !hasNetwork(state);
      if (!wasOff || isOff) return;
      listener.remove();
      resolve();
    });
  });
}

/**
 * Does nothing: only browsers load missing covers again when the service is back. Phones keep the
 * covers that they have once shown.
 */
export const tellBack = (): void => {};
