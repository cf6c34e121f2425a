import { router, useIsFocused, useLocalSearchParams } from 'expo-router';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { type Load } from '@/lib/use-load';
import { useLocalLoad } from '@/store/use-local-load';
import { useFrozen } from '@/ui/capsule/hooks';
import { leavePage } from '@/ui/leave-page';
import { PageState } from '@/ui/page-state';
import { themedStyles } from '@/ui/theme';
import { usePageAction } from '@/ui/use-page-action';
import { useReloadOnReturn } from '@/ui/use-reload-on-return';
import { useStrings } from '@/ui/use-strings';

import { FamilySet } from './family-set';
import { loadFamilySet } from './load-set';
import { SetBar } from './set-bar';

/** A set that the family has put together itself. */
export function FamilySetScreen() {
  const { id = '' } = useLocalSearchParams<{ id?: string }>();
  const found = useLocalLoad(() => loadFamilySet(id), id);
  useReloadOnReturn(found.reload);
  // When the user ends the set here, the page goes on showing it until it has left the screen.
  const [hasEnded, setHasEnded] = useState(false);
  const data = useFrozen(found.data, hasEnded);
  const end = () => {
    setHasEnded(true);
    leavePage();
  };
  const isFocused = useIsFocused();
  const merged = data?.mergedInto;
  useEffect(() => {
    if (merged && isFocused) router.replace({ pathname: '/book/[id]', params: { id: merged } });
  }, [merged, isFocused]);

  if (data?.facts) {
    return <FamilySet key={id} facts={data.facts} reload={found.reload} onEnd={end} />;
  }
  return <NoSet of={merged ? { ...found, data: undefined } : found} />;
}

/** The page while the set is loading, when that has failed, or when the set is gone. */
function NoSet({ of }: { of: Load<unknown> }) {
  const s = useStyles();
  const insets = useSafeAreaInsets();
  const { common, familySet } = useStrings();
  usePageAction({ key: 'family-set', label: common.back, icon: 'back', onPress: leavePage });
  return (
    <View style={[s.page, { paddingTop: insets.top }]}>
      <SetBar onBack={leavePage} />
      <PageState of={of} gone={familySet.missing} embedded />
    </View>
  );
}

const useStyles = themedStyles((c) => ({ page: { flex: 1, backgroundColor: c.ground } }));
