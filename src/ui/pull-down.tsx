import { type NativeScrollEvent, type NativeSyntheticEvent, RefreshControl } from 'react-native';

import { useColors } from './theme';

/** How far past its top a list has to be pulled. */
const PULLED = -72;

export type PullDown = ReturnType<typeof usePullDown>;

/**
 * Calls `onPull` when a list is pulled down past its top. `list` returns properties for the list,
 * and `around` has those for the view around it, which only a browser needs.
 */
export function usePullDown(onPull: () => void) {
  const { accent } = useColors();
  return {
    around: {},
    /** `top` is how far down the list's content begins. */
    list: (top: number) => ({
      onScrollEndDrag({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
        if (nativeEvent.contentOffset.y <= PULLED) onPull();
      },
      refreshControl: (
        <RefreshControl
          refreshing={false}
          onRefresh={onPull}
          tintColor={accent}
          colors={[accent]}
          progressViewOffset={top}
        />
      ),
    }),
  };
}
