/*
 * Shows where a set's books stand at home and lets those who may do so change it. The groups in
 * the facts are first split into placed and unplaced books, and that split selects one of three
 * rows: a single place, no place yet, or several parts. A change starts in the option sheet, goes
 * on in the location chooser and ends with a write, after which the page's reload brings fresh
 * facts. Nothing about the place is kept in state here.
 */
import { View } from 'react-native';

import { HomeRow } from '@/book/home/home-row';
import { RowIcon } from '@/book/home/row-icon';
import { placeName } from '@/book/place/place-name';
import { notify } from '@/capsule';
import { useAction } from '@/lib/use-action';
import { PlacePhoto } from '@/places/photo/place-photo';
import { useLocationChooser } from '@/places/use-location-chooser';
import { setFamilySetLocation } from '@/store/family-sets';
import { listShelves } from '@/store/locations';
import { Card } from '@/ui/card';
import { IconCamera, IconMapPin, IconPhoto } from '@/ui/icons';
import { type OptionSheetSpec } from '@/ui/option-sheet';
import { Text } from '@/ui/text';
import { Font, themedStyles } from '@/ui/theme';
import { useStrings } from '@/ui/use-strings';

import { type PlaceGroup, type SetFacts } from './load-set';
import { moveSet } from './move-set';

/**
 * Side of the square thumbnail, used for the photo's width and for both sides of its cover area,
 * which have to agree.
 */
const THUMB = 36;

interface SetPlaceProps {
  facts: SetFacts;
  title: string;
  mayPlace: boolean;
  isChild: boolean;
  reload: () => void;
  ask: (question: OptionSheetSpec) => void;
  /** Shows which book stands where. */
  onSeeAll: () => void;
}

/** Where the set stands at home. */
export function SetPlace(props: SetPlaceProps) {
  const { facts, title, mayPlace, isChild, reload, ask, onSeeAll } = props;
  const { set, groups } = facts;
  const t = useStrings();
  const s = useStyles();
  const located = groups.filter(({ location }) => location);
  // Counts books, not groups: two groups without a location holding 2 and 1 books give 3.
  const unplaced = groups
    .filter(({ location }) => !location)
    .reduce((sum, { count }) => sum + count, 0);
  const [only] = located;
  // One place counts as the set's place just when no book is left over. With 3 books on one shelf
  // and 2 unplaced, located has one entry but unplaced is 2, so single is null and the split row
  // names both parts.
  const single = only && located.length === 1 && unplaced === 0 ? only : null;

  // The move runs to its end even if the page is left meanwhile; live() merely keeps a page that
  // is gone from being reloaded.
  const place = useAction(async (live, locationId: string) => {
    await moveSet({ id: set.id, title }, locationId);
    if (live()) reload();
  });
  const chooser = useLocationChooser({
    canEdit: mayPlace && !isChild,
    current: single && {
      shelfId: single.chain?.shelf.id ?? null,
      leafId: single.location?.id ?? null,
    },
    onChosen: place.run,
    // A newly created shelf is written as the set's location directly, without moveSet, and the
    // page reloads after that write so that it reads the new place.
    async onCreated(shelfId) {
      await setFamilySetLocation(set.id, shelfId, false);
      reload();
    },
    // The arrow function is needed: choose is declared further down, and reading choose.run here
    // during render would throw. By the time of a call it exists.
    onRetake: () => choose.run(),
    onBack: reload,
    onFail: (text) => notify(text, { tone: 'error' }),
  });
  const choose = useAction(async (live) => {
    const bookcases = await listShelves();
    // Reading the shelves takes time, and a page left in between must not open a sheet.
    if (!live()) return;
    const saved = {
      label: t.locationPickExisting,
      icon: <IconMapPin />,
      onPress: () => chooser.pickExisting(bookcases),
    };
    const fresh = [
      {
        label: t.coverCamera,
        icon: <IconCamera />,
        onPress: () => void chooser.shoot('camera'),
      },
      {
        label: t.coverLibrary,
        icon: <IconPhoto />,
        onPress: () => void chooser.shoot('library'),
      },
    ];
    // Existing shelves are offered if there are any, photos to everyone but a child. A child with
    // two bookcases gets one option; a child with none gets no option, so a notice appears instead
    // of an empty sheet.
    const options = [...(bookcases.length > 0 ? [saved] : []), ...(isChild ? [] : fresh)];
    if (options.length > 0) ask({ title: t.locationTitle, options });
    else notify(t.locationPickEmpty, { tone: 'info' });
  });

  // Stands below the hooks because React needs them called in the same order on every render. A
  // set with no place is hidden from a user who couldn't give it one.
  if (located.length === 0 && !mayPlace) return null;
  const nameOf = ({ chain, location }: PlaceGroup) => placeName(chain, location?.name, t);
  const change = mayPlace ? choose.run : undefined;

  const row = () => {
    if (single) {
      const photo = single.chain?.photo;
      // A photo counts when it has either a remote address or a local file, so one that isn't
      // uploaded yet is shown too.
      const hasPhoto = !!photo && !!(photo.photo_url || photo.local_photo);
      return (
        <HomeRow
          icon={
            hasPhoto ? (
              <PlacePhoto
                photo={photo}
                small
                mode="thumb"
                width={THUMB}
                cover={{ w: THUMB, h: THUMB }}
              />
            ) : (
              <RowIcon of={IconMapPin} lit />
            )
          }
          label={t.locationTitle}
          value={nameOf(single)}
          action={mayPlace ? t.bookHome.locationUpdate : null}
          onAction={change}
          chevron={mayPlace}
          onPress={change}
        />
      );
    }
    // The action needs no mayPlace check here: without that right, the early return above has
    // already ended the render.
    if (located.length === 0) {
      return (
        <HomeRow
          icon={<RowIcon of={IconMapPin} />}
          label={t.locationTitle}
          value={t.bookHome.locationEmpty}
          dim
          action={t.locationTake}
          onAction={change}
          onPress={change}
        />
      );
    }
    // Several parts, or one part plus unplaced books. Tapping the row opens the full list, which
    // everyone may see; changing the place is left to the action label.
    const { splitLabel, splitPart, splitUnset, splitJoin } = t.locScope;
    const parts = located.map((group) => splitPart(nameOf(group), group.count));
    if (unplaced > 0) parts.push(splitUnset(unplaced));
    return (
      <HomeRow
        icon={<RowIcon of={IconMapPin} lit />}
        label={`${t.locationTitle} · ${splitLabel(located.length)}`}
        value={parts.join(splitJoin)}
        action={mayPlace ? t.bookHome.locationUpdate : null}
        onAction={change}
        onPress={onSeeAll}
      />
    );
  };
  return (
    <View>
      <Card style={s.card}>
        <Text accessibilityRole="header" style={s.title}>
          {t.bookHome.title}
        </Text>
        {row()}
      </Card>
      {chooser.element}
    </View>
  );
}

const useStyles = themedStyles((c) => ({
  card: { paddingBottom: 4 },
  title: { marginBottom: 10, fontFamily: Font.bold, fontSize: 17, lineHeight: 24, color: c.ink },
}));
