/*
 * Plays network states to `backOnline` through a mocked expo-network and checks when it stops
 * listening.
 */
import { addNetworkStateListener, getNetworkStateAsync } from 'expo-network';

import { backOnline } from './network';

jest.mock('expo-network');

test('the network comes back only after it was gone', async () => {
  jest.mocked(getNetworkStateAsync).mockResolvedValue({ isConnected: true });
  const remove = jest.fn();
  jest.mocked(addNetworkStateListener).mockReturnValue({ remove });
  const back = backOnline();
  // `backOnline` awaits the first state before it adds its listener, which the next line needs.
  await new Promise(setImmediate);
  const [tell] = jest.mocked(addNetworkStateListener).mock.lastCall!;
  tell({ isConnected: true });
  tell({ isConnected: false });
  expect(remove).not.toHaveBeenCalled();
  tell({ isConnected: true });
  await back;
  expect(remove).toHaveBeenCalled();
});
