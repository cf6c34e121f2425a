/*
 * Shows a small line with an icon above a book's reason, or nothing if the book comes neither from
 * a list with a known title nor from the picks.
 */
import { View } from 'react-native';

import { useMyAccess } from '@/api/access';
import { type PlanWhy } from '@/store/plans';
import { type UiStrings } from '@/strings';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';

interface SourceTagProps {
  why: PlanWhy | null | undefined;
  listTitles: ReadonlyMap<string, string>;
  t: UiStrings;
}

/** Says that a planned book comes from a list or from the family's picks. */
export function SourceTag({ why, listTitles, t }: SourceTagProps) {
  const s = useStyles();
  const { accentText } = useColors();
  const { isChild } = useMyAccess();
  // Stays undefined if the list's title isn't in the map, and the tag is then left out rather than
  // shown without a name. Where why has no number, the text below counts the book as number 1.
  const list = why?.code === 'list' && why.list_id ? listTitles.get(why.list_id) : undefined;
  if (!list && why?.code !== 'must') return null;
  return (
    <View style={s.tag}>
      <MIcon name={list ? 'formatListNumbered' : 'keep'} size={13} color={accentText} />
      <Text numberOfLines={1} style={s.text}>
        {list ? t.lanes.src(list, why?.n ?? 1) : isChild ? t.lanes.picked : t.lanes.srcPick}
      </Text>
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  tag: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  text: {
    flexShrink: 1,
    fontFamily: Font.medium,
    fontSize: 12,
    lineHeight: 17,
    color: c.accentText,
  },
}));
