/*
 * Draws the list of away books with its row of filter chips. The snapshot's away books are first
 * folded into one away shelf, which feeds both the chip counts and the rows; filter and query then
 * decide which rows the list gets. Filter and query belong to the caller, so a chip press only
 * reports back through onFilter. The list's scroll events go to the same bar object that the chip
 * bar is drawn with. A restore writes to the store first and reloads the snapshot last.
 */
import { notify } from '@/capsule';
import { searchTokens } from '@/lib/search-tokens';
import { useAction } from '@/lib/use-action';
import { noteChildShelfAdds } from '@/shelf/batches/outgoing';
import { type AwayBook, restoreFromAway } from '@/store/away';
import { shownTitle } from '@/strings/shown-title';
import { sync } from '@/sync';
import { ChipScroll } from '@/ui/chip-scroll';
import { FilterChip } from '@/ui/filter-chip';
import { openRoute } from '@/ui/open-route';
import { type PullDown } from '@/ui/pull-down';
import { Space } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { type ShelfSnapshot } from '../facts/snapshot';
import { type FamilyFacts } from '../facts/use-family-facts';
import { type BodyFrame, Rising } from '../pane/body-frame';
import { ChipBar, LIST_TOP } from '../pane/chip-bar';
import { EmptyAway } from '../pane/empty-lists';
import { AwayList } from './away-list';
import { type AwayFilter, awayRows, toAwayShelf } from './rows';

interface AwayBodyProps {
  snapshot: ShelfSnapshot;
  family: FamilyFacts;
  frame: BodyFrame;
  /**
   * Called with the list's top offset; what it returns is spread onto the list as props.
   */
  pullDown: PullDown['list'];
  query: string;
  filter: AwayFilter;
  onFilter: (filter: AwayFilter) => void;
  onBook: (id: string) => void;
  reload: () => Promise<void>;
}

/** The books that have left the shelf, and those that were only read somewhere else. */
export function AwayBody(props: AwayBodyProps) {
  const { snapshot, family, frame, query, filter, onFilter } = props;
  const t = useStrings();
  const restore = useRestore(props.reload);
  // Built from all away books, before filter and search, so the numbers on the chips stay the same
  // while the user types.
  const away = toAwayShelf(snapshot.awayBooks);
  const rows = awayRows(away, filter, searchTokens(query), t);
  const { awayAll, awayReturned, awayGiven, awayLost, awayElsewhere } = t.home;
  const chips: [AwayFilter, string][] = [
    ['all', awayAll],
    ['returned', awayReturned(away.counts.returned)],
    ['given', awayGiven(away.counts.given)],
    ['lost', awayLost(away.counts.lost)],
    ['elsewhere', awayElsewhere(away.counts.elsewhere)],
  ];
  // The query is trimmed for the list's content key, so typing a space after "cat" doesn't send
  // the list back to its top. The empty state gets bare from the snapshot and not from the rows,
  // which tells a shelf without away books from a filter that matched nothing.
  return (
    <>
      <Rising frame={frame}>
        <AwayList
          {...props.pullDown(LIST_TOP)}
          rows={rows}
          away={away}
          facts={snapshot}
          content={[filter, query.trim()].join()}
          top={LIST_TOP}
          canRestore={family.access.perms.inventory}
          onBook={props.onBook}
          onLender={(id) => openRoute(`/lender/${id ?? 'none'}`)}
          onRestore={restore.run}
          onScroll={frame.bar.onScroll}
          empty={
            <EmptyAway
              bare={snapshot.awayBooks.length === 0}
              searching={query.trim() !== ''}
              awaitingSync={family.awaitingSync}
            />
          }
        />
      </Rising>
      <ChipBar bar={frame.bar}>
        <ChipScroll inset={Space.page}>
          {chips.map(([key, label]) => (
            <FilterChip
              key={key}
              label={label}
              active={key === filter}
              onPress={() => onFilter(key)}
            />
          ))}
        </ChipScroll>
      </ChipBar>
    </>
  );
}

/** Puts an away book on the shelf, also one that was only read somewhere else so far. */
function useRestore(reload: () => Promise<void>) {
  const { home } = useStrings();
  // Only the store write is awaited: if it fails, no toast appears and nothing is synced or
  // reloaded.
  const restore = async (_live: unknown, book: AwayBook) => {
    await restoreFromAway(book.id);
    noteChildShelfAdds([book.id]).catch(() => {});
    notify(home.restoredToast(shownTitle(book)), {
      tone: 'success',
      detail: null,
      route: `/book/${book.id}`,
    });
    sync().catch(() => {});
    reload().catch((error) => console.warn('[shelf]', error));
  };
  return useAction(restore, ({ id }) => id);
}
