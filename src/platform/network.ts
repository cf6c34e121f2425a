import { addNetworkStateListener, getNetworkStateAsync, type NetworkState } from 'expo-network';

const hasNetwork = ({ isConnected, isInternetReachable }: NetworkState) =>
  isConnected !== false && isInternetReachable !== false;

/** False only when the phone knows that it has no network. */
export const isOnline = async (): Promise<boolean> => hasNetwork(await getNetworkStateAsync());

/** Ends when the network comes back the next time. A new listener is told the present state first. */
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

/** Phones keep the covers that they have once shown. */
export const tellBack = (): void => {};
