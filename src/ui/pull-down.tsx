import { type NativeScrollEvent, type NativeSyntheticEvent, RefreshControl } from 'react-native';

import { useColors } from './theme';

/** How far past its top a list is pulled. */
const PULLED = -72;

export type PullDown = ReturnType<typeof usePullDown>;

/** Pulling a list down past its top, for the list itself and for what stands around it. */
export function usePullDown(onPull: () => void) {
  const { accent } = useColors();
  return {
    around: {},
    /** For a list whose content begins so far down. */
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
