/*
 * Draws the page of one loaded set and switches between looking at it and editing it. The facts
 * come from the parent, the user's access decides which actions are offered, and the hooks for
 * editing, cover and options keep their own state. While `edit.active` holds, the editing view
 * replaces the header, books, place and photos, and the page's main button becomes done. The
 * elements that the three hooks return have to stay in the tree, at the end of the page, for their
 * sheets and dialogs to appear.
 */
import { useState } from 'react';
import { ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';

import { useMyAccess } from '@/api/access';
import { AddToListSheet } from '@/book/lists/add-to-list-sheet';
import { openBook } from '@/book/page/open-book';
import { type VolumeItem } from '@/book/volumes/plan-volumes';
import { SetVolumesCard } from '@/book/volumes/set-volumes-card';
import { SetVolumesSheet } from '@/book/volumes/set-volumes-sheet';
import { useAction } from '@/lib/use-action';
import { enterReading } from '@/log/coread/enter-reading';
import { CoverThumb } from '@/ui/cover-thumb';
import { IconList, IconPhoto } from '@/ui/icons';
import { leavePage } from '@/ui/leave-page';
import { useOptionSheet } from '@/ui/option-sheet';
import { Column, themedStyles, useCapsuleInset } from '@/ui/theme';
import { usePageAction } from '@/ui/use-page-action';
import { useStrings } from '@/ui/use-strings';

import { BoxPhotos } from './box-photos';
import { putBackOnShelf } from './change-set';
import { EditSet } from './edit-set';
import { coverBookOf, type SetFacts } from './load-set';
import { ReviewNote } from './review-note';
import { SetBar } from './set-bar';
import { SetHeader } from './set-header';
import { SetPlace } from './set-place';
import { useSetCover } from './use-set-cover';
import { useSetEdit } from './use-set-edit';
import { VolumeSheet } from './volume-sheet';

interface FamilySetProps {
  facts: SetFacts;
  reload: () => void;
  /** Called when the set has ended; the page then closes. */
  onEnd: () => void;
}

/**
 * Numbers the books by their position among all entries, so a book that is away keeps its number:
 * with `o2`, `o10` and a lost third book, the lost one is 3. `places` holds only books that stand
 * apart, so a book at the set's main place gets no place here.
 */
const volumeItems = ({ entries, places }: SetFacts): VolumeItem[] =>
  entries.map(({ book, away }, at) => ({
    id: book.id,
    title: book.title,
    no: at + 1,
    missing: !!away,
    away,
    place: away ? undefined : places.get(book.id),
  }));

export function FamilySet({ facts, reload, onEnd }: FamilySetProps) {
  const { set, members, entries, reads } = facts;
  const s = useStyles();
  const t = useStrings();
  const insets = useSafeAreaInsets();
  const bottom = useCapsuleInset();
  const { perms, pending, isChild } = useMyAccess();
  // The rights build on each other. While access is pending all four are false. A child with the
  // inventory right may place the set but not edit it, and lists need no inventory right. Reading
  // also needs a book that is on the shelf.
  const mayPlace = perms.inventory && !pending;
  const mayEdit = mayPlace && !isChild;
  const mayList = !pending && !isChild;
  const canRead = perms.log && !pending && members.length > 0;

  // A set without a name is stored with an empty title, so this has to be `||`; `??` would let the
  // empty text through.
  const title = set.title || t.familySet.untitled;
  const options = useOptionSheet();
  // One state for three sheets, so that opening one closes another and no two can be open
  // together.
  const [sheet, setSheet] = useState<'read' | 'volumes' | 'lists' | null>(null);
  const close = () => setSheet(null);
  // Gets the page's own option sheet to ask with, the same one that the menu, the place and the
  // photos use.
  const cover = useSetCover({ facts, title, reload, ask: options.show });
  const edit = useSetEdit({ set, title, onEnd });
  // The action is given only an id, so the title for the notice is looked up among all entries;
  // `members` would not do, as a book that is away isn't in it.
  const putBack = useAction(
    (_, id: string) =>
      putBackOnShelf(id, entries.find(({ book }) => book.id === id)?.book.title ?? null),
    (id) => id,
  );

  // With exactly one book on the shelf there is nothing to choose, and reading opens for it
  // directly. Two or more open the sheet. An empty set doesn't get here, because `canRead` then
  // keeps the button away.
  const readNow = () => {
    const [only, another] = members;
    if (only && !another) enterReading(only.id);
    else setSheet('read');
  };
  const { capsule, common } = t;
  const back = { label: common.back, icon: 'back', onPress: leavePage } as const;
  const read = {
    label: isChild ? capsule.actionCoreadChild : capsule.actionCoread,
    icon: isChild ? 'timer' : 'book',
    tone: 'dark',
    // Nothing else on the page leads to reading, so no question of the capsule may take this
    // button's place.
    urgent: true,
    onPress: readNow,
  } as const;
  const done = {
    label: common.done,
    icon: 'check',
    urgent: true,
    onPress: edit.commit,
  } as const;
  // Editing is tested first, so done stays within reach even for someone who may not log reading.
  // If there is nothing to read or no right to it, the button leads back.
  usePageAction({ key: 'family-set', ...(edit.active ? done : canRead ? read : back) });

  // The set's own picture goes first, then the cover of the book that stands for the set. If that
  // book has no cover the result is null; the other books are not tried.
  const coverUrl = cover.ownUrl ?? coverBookOf(facts)?.cover_url ?? null;
  // Each entry depends on a right, so the list can be empty, as it is for a child, and the bar
  // then shows no menu button. Changing the cover is not offered while an upload is running.
  const menu = [
    ...(mayList
      ? [
          {
            label: t.bookLists.menuAddToList,
            icon: <IconList />,
            onPress: () => setSheet('lists'),
          },
        ]
      : []),
    ...(mayEdit && !cover.isUploading
      ? [{ label: t.menuChangeCover, icon: <IconPhoto />, onPress: cover.choose }]
      : []),
  ];
  // Counts the books on the shelf only, whereas the editing view also counts those that are away.
  const showMenu = () =>
    options.show({
      title,
      subtitle: t.familySet.sub(members.length),
      thumb: <CoverThumb uri={coverUrl} title={title} width={40} radius={6} />,
      options: menu,
    });

  // The card and the sheet with all volumes share this list, so a book has the same number and
  // place in both.
  const items = volumeItems(facts);
  const hasEntries = entries.length > 0;
  // Without the right to edit, the card and the sheet get no handler for putting a book back.
  const shelve = mayEdit ? putBack.run : undefined;
  return (
    <View style={[s.page, { paddingTop: insets.top }]}>
      <SetBar
        onBack={leavePage}
        onCancel={edit.active ? edit.stop : undefined}
        onEdit={mayEdit && hasEntries && !edit.active ? edit.start : undefined}
        onMenu={hasEntries && !edit.active && menu.length > 0 ? showMenu : undefined}
      />
      <ScrollView
        // With a key of its own, each of the two views begins at its top.
        key={edit.active ? 'edit' : 'set'}
        contentContainerStyle={[s.content, { paddingBottom: bottom }]}
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
      >
        {edit.active ? (
          <EditSet facts={facts} title={title} edit={edit} />
        ) : (
          <>
            <SetHeader facts={facts} title={title} coverUrl={coverUrl} />
            <SetVolumesCard
              title={t.setVolumesTitle(members.length, entries.length)}
              items={items}
              stats={reads}
              emptyText={t.familySet.empty}
              onOpen={openBook}
              onShelve={shelve}
              onSeeAll={() => setSheet('volumes')}
              spreadFor={members.length > 0 ? set.id : null}
            />
            {members.length > 0 && (
              <SetPlace
                facts={facts}
                title={title}
                mayPlace={mayPlace}
                isChild={isChild}
                reload={reload}
                ask={options.show}
                onSeeAll={() => setSheet('volumes')}
              />
            )}
            {hasEntries && (
              <ReviewNote>
                {mayEdit && members.length >= 2 && (
                  <BoxPhotos setId={set.id} title={title} reload={reload} ask={options.show} />
                )}
              </ReviewNote>
            )}
          </>
        )}
      </ScrollView>
      <VolumeSheet
        visible={sheet === 'read'}
        volumes={members}
        reads={reads}
        action={t.bookHome.readVolume}
        icon="book"
        canUnpick
        onClose={close}
        onPick={enterReading}
      />
      <SetVolumesSheet
        visible={sheet === 'volumes'}
        onClose={close}
        items={items}
        stats={reads}
        onOpen={openBook}
        onShelve={shelve}
      />
      <AddToListSheet
        visible={sheet === 'lists'}
        bookId={set.id}
        bookIds={entries.map(({ book }) => book.id)}
        bookTitle={title}
        onClose={close}
      />
      {options.element}
      {edit.element}
      {cover.element}
    </View>
  );
}

/**
 * The padding at the top and bottom of the screen is added during rendering, since it comes from
 * hooks.
 */
const useStyles = themedStyles((c) => ({
  page: { flex: 1, backgroundColor: c.ground },
  content: { ...Column, gap: 16, paddingTop: 8 },
}));
