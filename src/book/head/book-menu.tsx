/*
 * Builds the options behind the book page's menu button and opens them in a sheet. Each option is
 * guarded by conditions on the page's state, such as access, the kind of book or a running cover
 * upload, and drops out when they fail. An option either opens one of the page's sheets by name or
 * passes an action to `run`, which calls it with the page. The same list decides whether the
 * button is drawn at all, so it is built during rendering as well as on a tap.
 */
import { type Option, type OptionGroup } from '@/ui/option-sheet';
import { markSetHintMenuSeen } from '@/store/set-hints';
import { CoverThumb } from '@/ui/cover-thumb';
import { IconArchiveBox } from '@/ui/icons';
import { type GlyphName, MIcon } from '@/ui/symbols';

import { chooseCoverSource, restoreDefaultCover } from '../cover/cover-actions';
import { isDisputableCoverUrl } from '../cover/cover-urls';
import { type BookPage, type LivePage } from '../page/book-page';
import { askToComplain } from '../report/complaints';
import { askOffShelf } from '../shelve/away-actions';
import { askToSplit } from '../splitting/split-asks';
import { mendingVolumes } from '../volumes/mend-volumes';

/** Only a family that has or had the book can put its own cover in place of the catalogue's. */
const mayChangeCover = ({ book, onShelf, away, hasOwnCover, canEditCover }: BookPage): boolean =>
  canEditCover || onShelf || !!away || !hasOwnCover || !isDisputableCoverUrl(book.cover_url);

const glyph = (name: GlyphName) => <MIcon name={name} />;

/**
 * Since the top bar builds this list while rendering, nothing here may have side effects outside
 * the `onPress` handlers. A guard that fails leaves `false` or `undefined` in its place, which
 * `menuOf` filters out, so the order here is the order on screen.
 */
function entries(page: BookPage): (Option | false | undefined)[] {
  const { book, onShelf, access, unidentified, menuDot, volumeReport, sheets, run, t } = page;
  // A cover that is still being sent would replace whatever the user chooses now.
  const isCoverFree = !page.coverUploading;
  // Only these two states add a line below the mending entry. With another status, or no report,
  // the lookup gives `undefined` and the entry has no `sub`.
  const reported: Record<string, string> = {
    judging: t.volumeReport.menuSubJudging,
    open: t.volumeReport.menuSubOpen,
  };
  const mending = mendingVolumes(page);
  return [
    !unidentified &&
      !access.pending && {
        label: t.bookLists.menuAddToList,
        icon: glyph('playlistAdd'),
        onPress: () => sheets.open('lists'),
      },
    isCoverFree &&
      book.audience !== 'restricted' &&
      mayChangeCover(page) && {
        label: page.hasOwnCover ? t.menuChangeCover : t.menuUploadCover,
        icon: glyph('image'),
        onPress: () => run(chooseCoverSource),
      },
    isCoverFree &&
      book.has_family_cover &&
      !access.pending && {
        label: t.menuRestoreCover,
        icon: glyph('image'),
        onPress: () => run(restoreDefaultCover),
      },
    page.canReport && {
      label: t.menuReport,
      icon: glyph('flag'),
      onPress: () => sheets.open('report'),
    },
    page.canComplain && {
      label: t.contrib.complaintMenu,
      icon: glyph('flag'),
      onPress: () => run(askToComplain),
    },
    book.kind === 'single' &&
      onShelf &&
      !access.isChild &&
      !access.pending && {
        label: t.setSplitEntry,
        icon: <IconArchiveBox />,
        dot: menuDot,
        // `menuDot` marks this entry as well as the menu button, so the dot leads the user from
        // one to the other.
        onPress: () => run(askToSplit),
      },
    page.isbnSet &&
      page.held && {
        label: t.setIsbn.volSetMenu,
        sub: t.setIsbn.volSetMenuSub,
        icon: glyph('barcode'),
        onPress: () => sheets.open('isbnToVolume'),
      },
    mending && {
      label: mending.label,
      sub: reported[volumeReport?.status ?? ''],
      icon: <IconArchiveBox />,
      onPress: mending.run,
    },
  ];
}

/** The page's menu, with only what this user may do. It may be empty. */
export function menuOf(page: BookPage): OptionGroup[] {
  const { canUnshelve, run, t } = page;
  const leaving = {
    label: t.removeFromShelf,
    sub: t.menuOffShelfSub,
    onPress: () => run(askOffShelf),
  };
  // Groups without options are dropped, so a user who may do nothing gets `[]` rather than two
  // empty groups. The top bar relies on that when it checks the length.
  return [
    { options: entries(page).filter((entry): entry is Option => !!entry) },
    { options: canUnshelve ? [leaving] : [] },
  ].filter(({ options }) => options.length > 0);
}

export async function showMenu(page: LivePage): Promise<void> {
  const { id, book, menuDot, reload } = page;
  page.ask({
    title: book.title,
    subtitle: [book.author, book.publisher].filter(Boolean).join(' · '),
    thumb: <CoverThumb uri={book.cover_url} title={book.title} width={40} radius={6} />,
    groups: menuOf(page),
  });
  // Opening the menu counts as having seen the hint. The mark is stored before the reload, so that
  // the page can pick it up; without a dot there is nothing to store.
  if (!menuDot) return;
  await markSetHintMenuSeen(id);
  reload();
}
