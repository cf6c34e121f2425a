/*
 * Turns a loaded list page into the text above its books. ListHead gathers short facts from the
 * list and its items, and adds a line about the next book when nextItem finds one. ChildListHead
 * reduces the same items to one sentence of progress. Both take their counts from countStates,
 * keep no state and derive everything again on each render.
 */
import { View } from 'react-native';

import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { countStates } from '../../list-parts/counts';
import { ListHeader, type ListFact } from '../../list-parts/list-header';
import { followerNames, isOfficial, listAges } from '../list-facts';
import { type ListPage, nextItem } from './list-page';

/** What stands above the books of a list. */
export function ListHead({ page }: { page: ListPage }) {
  const s = useStyles();
  const { accentText } = useColors();
  const { bookLists: t, lanes } = useStrings();
  const { list, items } = page;
  const official = isOfficial(list);
  const tag = list.tags[0];
  // Either label of an official list may be missing, and the filter below drops it. For a family
  // list with 5 items, 3 of them on the shelf, the facts are built from 5 and then 3.
  const labels = official
    ? [listAges(list, t), tag && t.tagLabels[tag]]
    : [t.factHave(items.filter((item) => item.on_shelf).length)];
  const facts: ListFact[] = [t.factBooks(items.length), ...labels]
    .filter((label) => !!label)
    .map((label) => ({ label: label! }));
  // Pushed after the mapping, so that this fact comes last and is the only one with the accent.
  if (list.followers.length > 0) {
    facts.push({ label: t.following(followerNames(list, t)), accent: true });
  }
  // An official list without an origin falls back to the general tag.
  const eyebrow = () => {
    if (!official) return t.eyebrowFamily;
    return list.origin ? t.originShort[list.origin] : t.officialTag;
  };
  // Null unless the viewed child follows the list and an item has the state 'have'. `at` counts
  // from zero, so the item at index 2 is shown as number 3.
  const next = nextItem(page);
  return (
    <View style={s.head}>
      <ListHeader
        list={list}
        counts={countStates(items)}
        facts={facts}
        eyebrow={eyebrow()}
        privateLabel={official ? null : t.privateLabel}
      />
      {next && (
        <View style={s.next}>
          <MIcon name="formatListNumbered" size={18} color={accentText} />
          <Text numberOfLines={2} style={s.nextText}>
            {lanes.kidNext(next.child.name, next.at + 1, next.item.title)}
          </Text>
        </View>
      )}
    </View>
  );
}

/** What stands above the books of a list on a child's own device. */
export function ChildListHead({ items }: ListPage) {
  const s = useStyles();
  const { bookLists: t } = useStrings();
  // Whatever isn't done counts as still to go: 5 done of 12 gives 5 and 7.
  const { done, total } = countStates(items);
  return <Text style={s.summary}>{t.childSummary(done, total - done)}</Text>;
}

const useStyles = themedStyles((c) => ({
  head: { gap: 14, marginBottom: 14 },
  next: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingHorizontal: 4 },
  nextText: { flex: 1, fontFamily: Font.medium, fontSize: 13.5, lineHeight: 20, color: c.ink2 },
  summary: {
    marginBottom: 14,
    fontFamily: Font.medium,
    fontSize: 15,
    lineHeight: 22,
    color: c.ink2,
  },
}));
