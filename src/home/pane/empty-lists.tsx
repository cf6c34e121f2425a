import { View } from 'react-native';

import { type Child } from '@/store/children';
import { EmptyStateArt } from '@/ui/empty-state-art';
import { FirstSyncWait } from '@/ui/first-sync-wait';
import { Text } from '@/ui/text';
import { Column, Font, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

interface EmptyListProps {
  kind: 'shelf' | 'away';
  /** The list has no books, even without a search or a filter. */
  bare: boolean;
  text: string;
  /** False for a search, and while books may still be on their way: then no picture is shown. */
  withArt: boolean;
}

function EmptyList({ kind, bare, text, withArt }: EmptyListProps) {
  const s = useStyles();
  return (
    <FirstSyncWait unless={!bare}>
      <View style={s.empty}>
        {withArt && <EmptyStateArt kind={kind} />}
        <Text style={s.text}>{text}</Text>
      </View>
    </FirstSyncWait>
  );
}

interface EmptyShelfProps extends Pick<EmptyListProps, 'bare'> {
  searching: boolean;
  awaitingSync: boolean;
  /** Set when only books for this child's age may show, but the age is unknown, so none does. */
  ageless: Child | null;
  isManager: boolean;
}

export function EmptyShelf({ bare, searching, awaitingSync, ageless, isManager }: EmptyShelfProps) {
  const { home } = useStrings();
  const textOf = () => {
    if (bare) return awaitingSync ? home.preparing : home.emptyNone;
    if (ageless) {
      return (isManager ? home.emptyFitNoAge : home.emptyFitNoAgeMember)(ageless.name);
    }
    return searching ? home.emptySearch : home.emptyFilter;
  };
  return (
    <EmptyList kind="shelf" bare={bare} text={textOf()} withArt={!searching && !awaitingSync} />
  );
}

export function EmptyAway({
  bare,
  searching,
  awaitingSync,
}: Pick<EmptyShelfProps, 'bare' | 'searching' | 'awaitingSync'>) {
  const { home } = useStrings();
  const other = searching ? home.emptyFilter : home.awayEmptyFilter;
  const none = awaitingSync ? home.preparing : home.awayEmpty;
  const text = bare ? none : other;
  return <EmptyList kind="away" bare={bare} text={text} withArt={!searching && !awaitingSync} />;
}

const useStyles = themedStyles((c) => ({
  empty: {
    ...Column,
    alignItems: 'center',
    gap: 18,
    paddingTop: 44,
    paddingBottom: 24,
    paddingHorizontal: 24,
  },
  text: {
    textAlign: 'center',
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 22,
    color: c.ink3,
  },
}));
