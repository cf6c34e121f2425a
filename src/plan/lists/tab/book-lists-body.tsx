/*
 * Shows the kept book lists in two sections, narrowed by the search text that the parent passes
 * in. The lists are loaded from the local store, split by `keptLists`, and then filtered and
 * sorted by `arrangeLists` on each render. The parent gets the number of kept lists through
 * `onCount` and can open the naming prompt through `handle`. Submitting that prompt creates a list
 * and opens it. What stands below the sections depends on whether there are lists, a search is on,
 * and the device is a child's.
 */
import { type Ref, useEffect, useImperativeHandle, useState } from 'react';
import { Pressable, ScrollView, View } from 'react-native';

import { useMyAccess } from '@/api/access';
import { Limits } from '@/constants/limits';
import { useAction } from '@/lib/use-action';
import { useHandler } from '@/lib/use-handler';
import { hidesByScrolling } from '@/platform/keyboard';
import { listBookLists, type ListSummary } from '@/store/book-lists';
import { useLocalLoad } from '@/store/use-local-load';
import { useAwaitingFirstSync } from '@/sync/first-sync';
import { EmptyStateArt } from '@/ui/empty-state-art';
import { FirstSyncWait } from '@/ui/first-sync-wait';
import { openRoute } from '@/ui/open-route';
import { PageState } from '@/ui/page-state';
import { PromptModal } from '@/ui/prompt-modal';
import { MIcon } from '@/ui/symbols';
import { Text } from '@/ui/text';
import {
  Font,
  Radius,
  ShelfColumn,
  Space,
  themedStyles,
  useCapsuleInset,
  useColors,
} from '@/ui/theme';
import { useReloadOnReturn } from '@/ui/use-reload-on-return';
import { useStrings } from '@/ui/use-strings';

import { type BodyProps } from '../../body-props';
import { ListWall } from '../../list-parts/list-wall';
import { deleteListIfSure } from '../delete-list';
import { isOfficial, originsOf } from '../list-facts';
import { startList } from '../new-list';
import { arrangeLists, keptLists } from './arrange-lists';
import { ListSection } from './list-section';

/**
 * Asks for no more than an id, so `create` can open a new list without having its summary.
 */
const openList = ({ id }: Pick<ListSummary, 'id'>) => openRoute(`/list/${id}`);

/**
 * What the parent can do from outside, since the prompt and its state live in the body.
 */
export interface ListsBody {
  openCreate: () => void;
}

interface ListsBodyProps extends BodyProps {
  handle: Ref<ListsBody>;
}

/** The family's own book lists and the saved ones, as a page of the home tab. */
export function BookListsBody({ query, onCount, handle, embedded: _, ...scroll }: ListsBodyProps) {
  // `embedded` is taken out of the props above so that it is not passed on to the ScrollView with
  // the rest of `scroll`.
  const s = useStyles();
  const t = useStrings();
  const bottom = useCapsuleInset();
  const { isChild } = useMyAccess();
  const [naming, setNaming] = useState(false);
  const lists = useLocalLoad(listBookLists);
  useReloadOnReturn(lists.reload);

  // On a child's device this sets false, so the prompt stays closed even when the parent calls
  // `openCreate`.
  const openCreate = useHandler(() => setNaming(!isChild));
  useImperativeHandle(handle, () => ({ openCreate }));

  // Undefined until the lists are loaded, and `count` with it. The split comes before the search,
  // so typing a query does not change the number that the parent is told.
  const kept = lists.data && keptLists(lists.data, isChild);
  const count = kept && kept.created.length + kept.saved.length;
  const tellCount = useHandler(onCount);
  useEffect(() => {
    // Compared with undefined because 0 is a real count that the parent has to hear about, while
    // "not loaded yet" is not.
    if (count !== undefined) tellCount(count);
  }, [count, tellCount]);

  // The prompt closes before the list is stored. Without an id there is nothing to open, and
  // `live()` is asked after the wait so that a late result does not open a page when it no longer
  // holds.
  const create = useAction(async (live, title: string) => {
    setNaming(false);
    const id = await startList(title);
    if (id && live()) openList({ id });
  });
  const remove = useAction((_, list: ListSummary) => deleteListIfSure(list));

  const body = () => {
    // An error takes the page only while there is no data. Without either, the body stays blank
    // until loading ends.
    if (!lists.data || !kept) return lists.error ? <PageState of={lists} embedded /> : null;
    // Both sections are searched separately, and either may come out empty: `ListSection` then
    // draws nothing, so no check is needed around it.
    const created = arrangeLists(kept.created, query);
    const saved = arrangeLists(kept.saved, query);
    // Taken from all loaded lists and not from `kept`, so the entry at the bottom also counts the
    // service's lists that nobody has saved.
    const officials = lists.data.filter(isOfficial);
    // Spaces alone are no search. `arrangeLists` trims the query as well, so the hint and the
    // filter agree on what was typed.
    const searches = query.trim() !== '';
    return (
      <>
        <ListSection
          label={t.bookLists.mineCreated}
          lists={created}
          onOpen={openList}
          onLongPress={isChild ? undefined : remove.run}
        />
        <ListSection label={t.bookLists.mineStarred} lists={saved} onOpen={openList} />
        {created.length + saved.length === 0 &&
          (searches ? (
            <Text style={s.hint}>{t.home.emptyFilter}</Text>
          ) : (
            <FirstSyncWait>
              <NoLists />
            </FirstSyncWait>
          ))}
        {officials.length > 0 && !searches && !isChild && <DiscoverEntry lists={officials} />}
      </>
    );
  };
  // `scroll` is spread last, so a prop from the parent wins over the same one set here. The prompt
  // stands beside the ScrollView, so it does not scroll with the lists.
  return (
    <>
      <ScrollView
        contentContainerStyle={[s.content, { paddingBottom: bottom }]}
        {...hidesByScrolling}
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        {...scroll}
      >
        {body()}
      </ScrollView>
      <PromptModal
        visible={naming}
        title={t.bookLists.newList}
        description={t.bookLists.newListDesc}
        placeholder={t.bookLists.titlePlaceholder}
        maxLength={Limits.listTitle}
        onSubmit={create.run}
        onCancel={() => setNaming(false)}
      />
    </>
  );
}

/**
 * While the first sync is awaited, a text takes the place of the card, since having no lists yet
 * doesn't mean that there are none. While access is `pending` the art is left out, but the texts
 * are already there.
 */
function NoLists() {
  const s = useStyles();
  const { home, lanes: t } = useStrings();
  const { isChild, pending } = useMyAccess();
  const awaitsSync = useAwaitingFirstSync();
  if (awaitsSync) return <Text style={s.hint}>{home.preparing}</Text>;
  return (
    <View style={s.empty}>
      {!pending && <EmptyStateArt kind="bookLists" />}
      <View style={s.emptyTexts}>
        <Text style={s.emptyTitle}>{t.shelfEmptyTitle}</Text>
        <Text style={s.emptyText}>{isChild ? t.shelfEmptyBodyChild : t.shelfEmptyBody}</Text>
      </View>
    </View>
  );
}

/**
 * Sets both how many covers are drawn and how far down the first one starts. Three covers stand at
 * left 0, 9, 18 and top 6, 3, 0, so each is further right and higher than the one before, and
 * later ones lie on top.
 */
const FAN = 3;

/** Leads to the lists that the service recommends. */
function DiscoverEntry({ lists }: { lists: ListSummary[] }) {
  // Drawn only when there is at least one official list, so the fan has a cover. The title counts
  // all of them, not just the three in the fan.
  const s = useStyles();
  const { chevron } = useColors();
  const { lanes, bookLists } = useStrings();
  return (
    <View style={s.discover}>
      <Text accessibilityRole="header" style={s.discoverLabel}>
        {lanes.officialSection}
      </Text>
      <Pressable
        accessibilityRole="button"
        onPress={() => openRoute('/discover-lists')}
        style={s.entry}
      >
        <View style={s.fan}>
          {lists.slice(0, FAN).map((list, at) => (
            <View key={list.id} style={[s.fanned, { left: 9 * at, top: 3 * (FAN - 1 - at) }]}>
              <ListWall covers={list.covers} title={list.title} width={36} height={46} radius={5} />
            </View>
          ))}
        </View>
        <View style={s.entryTexts}>
          <Text numberOfLines={1} style={s.entryTitle}>
            {lanes.discoverEntry(lists.length)}
          </Text>
          <Text style={s.entryMeta}>
            {originsOf(lists)
              .map((origin) => bookLists.originShort[origin])
              .join(' · ')}
          </Text>
        </View>
        <MIcon name="chevronRight" size={20} color={chevron} />
      </Pressable>
    </View>
  );
}

/**
 * The covers are placed absolutely and give `fan` no size, so its own has to hold them: the last
 * ends at 18 + 36 = 54 of 56 across, the first at 6 + 46 = 52 down. Change these together with
 * `FAN`, the steps and the cover size.
 */
const useStyles = themedStyles((c, shadows) => ({
  content: { ...ShelfColumn, gap: 18, paddingTop: Space.page },
  hint: {
    paddingTop: 40,
    fontFamily: Font.regular,
    fontSize: 14,
    lineHeight: 22,
    color: c.ink3,
    textAlign: 'center',
  },
  empty: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 18,
    padding: Space.cardPad,
    borderRadius: Radius.card,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  emptyTexts: { flex: 1, gap: 4 },
  emptyTitle: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  emptyText: { fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink3 },
  discover: { gap: 10, marginTop: 6 },
  discoverLabel: { fontFamily: Font.bold, fontSize: 15, lineHeight: 21, color: c.ink },
  entry: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    padding: 14,
    borderRadius: Radius.card,
    backgroundColor: c.surface,
    ...shadows.card,
  },
  fan: { width: 56, height: 52 },
  fanned: { position: 'absolute' },
  entryTexts: { flex: 1, gap: 3 },
  entryTitle: { fontFamily: Font.semibold, fontSize: 15, lineHeight: 21, color: c.ink },
  entryMeta: { fontFamily: Font.regular, fontSize: 12.5, lineHeight: 18, color: c.ink3 },
}));
