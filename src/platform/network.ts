import { getNetworkStateAsync } from 'expo-network';

/** False only when the phone knows that it has no network. */
export async function isOnline(): Promise<boolean> {
  const { isConnected, isInternetReachable } = await getNetworkStateAsync();
  return isConnected !== false && isInternetReachable !== false;
}
