/*
 * Draws one titled group of lists, either as a strip of cards or, once unfolded, as full-width
 * rows. The choice between the two is the only state and belongs to each section, so two sections
 * on a page fold independently. Cards and rows get the same press handlers from `touch`, which
 * bind the list, so `ListRow` needs to know nothing of the callbacks' argument. The caller filters
 * and sorts; the order given is the order shown.
 */
import { useState } from 'react';
import { Pressable, View } from 'react-native';

import { type ListSummary } from '@/store/book-lists';
import { Avatar } from '@/ui/avatar';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import { Font, Radius, ShelfColumn, themedStyles, useColors } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { STRIP_LISTS } from '../../list-parts/list-grid';
import { ListGridCard } from '../../list-parts/list-grid-card';
import { ListWall } from '../../list-parts/list-wall';
import { ListStrip } from '../../list-parts/side-scroll';
import { facts } from '../list-facts';

/**
 * Every card gets the same width, whatever the length of its title.
 */
const CARD_WIDTH = 140;

interface ListSectionProps {
  label: string;
  lists: ListSummary[];
  onOpen: (list: ListSummary) => void;
  /**
   * Left out where a long press should do nothing, as for the saved lists.
   */
  onLongPress?: (list: ListSummary) => void;
}

/** Lists side by side, or one below the other when the user wants to see all. */
export function ListSection({ label, lists, onOpen, onLongPress }: ListSectionProps) {
  const s = useStyles();
  const { bookLists: t } = useStrings();
  // Kept while the section stays mounted, even when a search leaves it without lists for a while.
  const [expanded, setExpanded] = useState(false);
  // Stands after the hooks because React needs the same hooks in each render, and the lists can
  // run out and come back between two renders.
  if (lists.length === 0) return null;

  // `expanded` alone is not enough: when a search cuts the lists down to `STRIP_LISTS` or fewer,
  // the link goes away, and rows could not be folded again. They return to the strip instead, and
  // unfold once there are enough lists again.
  const isOpen = expanded && lists.length > STRIP_LISTS;
  // Without `onLongPress` the result holds undefined and not a function that does nothing, so the
  // cards and rows can tell that there is no long press.
  const touch = (list: ListSummary) => ({
    onPress: () => onOpen(list),
    onLongPress: onLongPress && (() => onLongPress(list)),
  });
  // The count in the heading and in the link is that of the lists passed in, so during a search it
  // is the number of matches. The link shows only when there are more lists than `STRIP_LISTS`,
  // the same limit that `isOpen` uses.
  return (
    <View style={s.section}>
      <View style={s.header}>
        <Text accessibilityRole="header" numberOfLines={1} style={s.label}>
          {`${label} · ${lists.length}`}
        </Text>
        {lists.length > STRIP_LISTS && (
          <Pressable accessibilityRole="button" hitSlop={10} onPress={() => setExpanded(!expanded)}>
            <Text style={s.link}>{isOpen ? t.pickCollapse : `${t.groupMore(lists.length)} ›`}</Text>
          </Pressable>
        )}
      </View>
      {isOpen ? (
        <View style={s.rows}>
          {lists.map((list) => (
            <ListRow key={list.id} list={list} {...touch(list)} />
          ))}
        </View>
      ) : (
        <ListStrip column={ShelfColumn}>
          {lists.map((list) => (
            <ListGridCard
              key={list.id}
              list={list}
              width={CARD_WIDTH}
              meta={facts([t.factBooks(list.item_count), t.factHave(list.on_shelf_count)])}
              badge={list.origin ? t.originShort[list.origin] : undefined}
              followers={list.followers.map(({ name, avatar_url }) => ({
                name,
                photo: avatar_url,
              }))}
              {...touch(list)}
            />
          ))}
        </ListStrip>
      )}
    </View>
  );
}

/**
 * The handlers take no list, as `touch` has already bound it.
 */
interface ListRowProps {
  list: ListSummary;
  onPress: () => void;
  onLongPress?: () => void;
}

/**
 * Shows the first three followers at most, with no sign of further ones. From the second on, each
 * moves 8 over the one before, so three avatars of 26 take 26 + 18 + 18 = 62. An avatar counts as
 * selected when the follower has no photo.
 */
function ListRow({ list, onPress, onLongPress }: ListRowProps) {
  const s = useStyles();
  const { chevron } = useColors();
  const { bookLists: t } = useStrings();
  return (
    <Pressable accessibilityRole="button" onPress={onPress} onLongPress={onLongPress} style={s.row}>
      <ListWall covers={list.covers} title={list.title} width={40} height={52} radius={6} />
      <View style={s.texts}>
        <Text numberOfLines={1} style={s.title}>
          {list.title}
        </Text>
        <Text numberOfLines={1} style={s.meta}>
          {facts([
            list.origin && t.originShort[list.origin],
            t.factBooks(list.item_count),
            t.factHave(list.on_shelf_count),
          ])}
        </Text>
      </View>
      {list.followers.length > 0 && (
        <View style={s.followers}>
          {list.followers.slice(0, 3).map((follower, no) => (
            <View key={follower.child_id} style={no > 0 && s.overlap}>
              <Avatar
                name={follower.name}
                photo={follower.avatar_url}
                size={26}
                selected={!follower.avatar_url}
              />
            </View>
          ))}
        </View>
      )}
      <MIcon name="chevronRight" size={20} color={chevron} />
    </Pressable>
  );
}

/**
 * `flex: 1` on `label` and `texts` lets long titles be cut off with one line, while the link, the
 * avatars and the chevron keep their room at the end.
 */
const useStyles = themedStyles((c, shadows) => ({
  section: { gap: 8 },
  header: { flexDirection: 'row', alignItems: 'center', gap: 12 },
  label: { flex: 1, fontFamily: Font.bold, fontSize: 15, lineHeight: 21, color: c.ink },
  link: { fontFamily: Font.medium, fontSize: 13, lineHeight: 18, color: c.accentText },
  rows: { gap: 10, marginTop: 4 },
  row: {
    minHeight: 72,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    padding: 10,
    paddingRight: 12,
    borderRadius: Radius.inner,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  texts: { flex: 1, gap: 3 },
  title: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  meta: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 17, color: c.ink3 },
  followers: { flexDirection: 'row' },
  overlap: { marginLeft: -8 },
}));
