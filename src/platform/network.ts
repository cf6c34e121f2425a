import { addNetworkStateListener, getNetworkStateAsync, type NetworkState } from 'expo-network';

const hasNetwork = ({ isConnected, isInternetReachable }: NetworkState) =>
  isConnected !== false && isInternetReachable !== false;

/** False only when the phone knows that it has no network. */
export const isOnline = async (): Promise<boolean> => hasNetwork(await getNetworkStateAsync());

/** Ends when the network comes back the next time. */
export const backOnline = (): Promise<void> =>
  new Promise((resolve) => {
    const listener = addNetworkStateListener((state) => {
      if (!hasNetwork(state)) return;
      listener.remove();
      resolve();
    });
  });
