/*
 * Connects a set's page to the two views of its volumes: the card on the page and the sheet with
 * the full list. Both take their rows from `volumeItems`, which merges present and missing volumes
 * into one order, and their shelving tap from `shelver`, which checks the permission. The card
 * opens the sheet under the name 'volumes', where `AllVolumes` picks it up. If the card has no
 * catalogue proposal to wait for and volumes are lacking, it can also offer to photograph the
 * printed list.
 */
import { Pressable } from 'react-native';

import { isGrownUp } from '@/api/access';
import { isPlaceholderVolume } from '@/lib/book-title';
import { IconCamera } from '@/ui/icons';
import { Text } from '@/ui/text';
import { Font, themedStyles, useColors } from '@/ui/theme';

import { type BookPage, useBookPage, useSheet } from '../page/book-page';
import { openBook } from '../page/open-book';
import { shelveAllVolumes, shelveVolume } from '../shelve/shelve-actions';
import { typeVolumes } from '../splitting/split-asks';
import { listAction } from './mend-volumes';
import { type VolumeItem } from './plan-volumes';
import { SetVolumesCard } from './set-volumes-card';
import { SetVolumesSheet } from './set-volumes-sheet';

/** Sorts volumes without a number behind all others. */
const UNNUMBERED = 999;

/** The set's volumes in order; missing ones stand at their place among the others. */
export function volumeItems({ volumes, missingVolumes, volumePlaces }: BookPage): VolumeItem[] {
  // A volume that is in both lists is shown once, as present. Without this check it would appear
  // twice, and its id serves as the row's key.
  const here = new Set(volumes.map(({ id }) => id));
  const parts = [
    ...volumes.map((book) => ({ book, missing: false, away: null })),
    ...missingVolumes
      .filter(({ book }) => !here.has(book.id))
      .map(({ book, away }) => ({ book, missing: true, away })),
  ];
  // The sort is stable, so volumes without a number keep their order among themselves, present
  // ones before missing ones. With 1 and 3 present and 2 missing, the result is 1, 2, 3.
  parts.sort((a, b) => (a.book.volume_no ?? UNNUMBERED) - (b.book.volume_no ?? UNNUMBERED));
  return parts.map(({ book, missing, away }) => ({
    id: book.id,
    title: book.title,
    no: book.volume_no,
    missing,
    away,
    placeholder: isPlaceholderVolume(book),
    pages: book.pages,
    place: volumePlaces.get(book.id),
  }));
}

/**
 * Needs both the inventory permission and a grown-up; one of them alone isn't enough.
 */
const mayShelve = ({ access }: BookPage) => access.perms.inventory && isGrownUp(access);

/** The tap that puts one volume on the shelf; undefined if the user may not do that. */
function shelver(page: BookPage): ((id: string) => void) | undefined {
  // Undefined, and not a function that does nothing, because the card and the sheet pass
  // `onShelve` on to their rows only if it is there.
  if (!mayShelve(page)) return undefined;
  return (id) => {
    // The rows carry only an id, while `shelveVolume` needs the whole book. An id that isn't in
    // `allVolumes` does nothing.
    const volume = page.allVolumes.find((book) => book.id === id);
    if (volume) page.run(shelveVolume, volume);
  };
}

/** The volumes of a set, on its page. */
export function SetVolumes() {
  const page = useBookPage();
  const { id, book, held, setHasVolumes, volumes, volumeStats, sheets, run, t } = page;
  const s = useStyles();
  // Has to stay below the hooks, which React needs to run in the same order on each render.
  if (book.kind !== 'set') return null;
  // Includes the missing volumes: with 3 present and 2 missing, the card's title gets the numbers
  // 3 and 5.
  const items = volumeItems(page);
  return (
    <SetVolumesCard
      title={t.setVolumesTitle(volumes.length, items.length)}
      headerRight={
        page.canAddVolume && (
          <Pressable accessibilityRole="button" hitSlop={10} onPress={() => run(typeVolumes)}>
            <Text style={s.link}>{t.setAddVolume}</Text>
          </Pressable>
        )
      }
      extra={page.canCatalogShots && page.lacksVolumes && !page.catalogProposal && <ShootList />}
      items={items}
      stats={volumeStats}
      emptyText={t.setVolumesEmpty}
      onOpen={openBook}
      onShelve={shelver(page)}
      onSeeAll={() => sheets.open('volumes')}
      spreadFor={held && setHasVolumes ? id : null}
    />
  );
}

/** Offers to photograph the printed list of volumes, since the catalogue's own is incomplete. */
function ShootList() {
  // While `readingPages` is set, the row can't be pressed and names the running task in place of
  // the action. The hint depends on whether the set has any volumes listed yet.
  const { allVolumes, readingPages, sheets, t } = useBookPage();
  const s = useStyles();
  const c = useColors();
  return (
    <Pressable
      accessibilityRole="button"
      disabled={readingPages}
      onPress={() => sheets.open('shots', { purpose: 'catalog' })}
      style={s.shoot}
    >
      <IconCamera size={18} color={c.ink3} />
      <Text style={s.hint}>
        {allVolumes.length === 0 ? t.setCatalogHintEmpty : t.setCatalogHintNames}
      </Text>
      <Text style={readingPages ? s.hint : s.link}>
        {readingPages ? t.pageEvidence.catalogTask : t.setCatalogAction}
      </Text>
    </Pressable>
  );
}

/**
 * The sheet with all volumes. Its main button shelves the whole set where that is possible;
 * otherwise `primary` stays undefined and the sheet falls back to picking a volume at random.
 */
export function AllVolumes() {
  const page = useBookPage();
  const { held, volumeStats, run, t } = page;
  const { visible, close } = useSheet('volumes');
  const items = volumeItems(page);
  // A set that isn't held can be shelved even if none of its volumes is marked missing. A held one
  // needs at least one missing volume, and an empty list offers nothing.
  const canShelveAll =
    items.length > 0 && (!held || items.some(({ missing }) => missing)) && mayShelve(page);
  return (
    <SetVolumesSheet
      visible={visible}
      onClose={() => close()}
      items={items}
      stats={volumeStats}
      onOpen={openBook}
      onShelve={shelver(page)}
      headAction={listAction(page)}
      primary={
        canShelveAll
          ? { label: t.setVolumesAddAll, icon: 'plus', run: () => run(shelveAllVolumes) }
          : undefined
      }
    />
  );
}

const useStyles = themedStyles((c) => ({
  link: { fontFamily: Font.semibold, fontSize: 13, lineHeight: 19, color: c.accentText },
  shoot: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    borderTopWidth: 1,
    borderTopColor: c.line,
  },
  hint: { flex: 1, fontFamily: Font.regular, fontSize: 13, lineHeight: 19, color: c.ink3 },
}));
