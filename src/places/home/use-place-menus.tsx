/*
 * Turns a bookcase, a shelf spot or a lender into an option sheet with the changes it allows, and
 * passes the chosen change on. The functions that show a menu share one sheet. An option for
 * removing or merging starts its action directly, while renaming and adding a lender first set
 * state that opens a prompt, and the submitted text then goes to the action. All three kinds of
 * place are brought into the ChangedPlace shape, so renaming and removing are written once. The
 * caller has to render the returned element, because the sheet and both prompts live in it.
 */
import { type ReactNode, useState } from 'react';

import { Limits } from '@/constants/limits';
import { useAction } from '@/lib/use-action';
import { type Lender } from '@/store/lenders';
import { type Bookcase } from '@/store/locations';
import { IconBookOpen, IconClose, IconMapPin, IconPencil, IconSwitch } from '@/ui/icons';
import { type Option, useOptionSheet } from '@/ui/option-sheet';
import { PromptModal } from '@/ui/prompt-modal';
import { useStrings } from '@/ui/use-strings';

import { spotLabel } from '../place-path';
import { type ShelfSpot } from '../spots/spot-board';
import {
  addLender,
  type ChangedPlace,
  deletePlace,
  mergeBookcases,
  renamePlace,
} from './change-places';

interface PlaceMenusInput {
  bookcases: Bookcase[];
  onShoot: () => void;
  /**
   * Called only after mergeBookcases gave a truthy result and while live() still holds. A merge
   * that wasn't carried out doesn't reach it.
   */
  onMerged: (sourceId: string, targetId: string) => void;
}

interface PlaceMenus {
  /** The menus, and the fields in which the user types names, for the screen to render. */
  element: ReactNode;
  showAdd: () => void;
  showBookcase: (bookcase: Bookcase) => void;
  showSpot: (spot: ShelfSpot) => void;
  showLender: (lender: Lender) => void;
  /**
   * Takes ids, so a screen can start a merge without the menu. Nothing happens when either id
   * isn't among the bookcases.
   */
  merge: (sourceId: string, targetId: string) => void;
}

/** What can be done with a bookcase, a spot or a lender. */
export function usePlaceMenus({ bookcases, onShoot, onMerged }: PlaceMenusInput): PlaceMenus {
  const t = useStrings();
  const { locationsPage: words, shelfSpots, locationUnnamed } = t;
  const menu = useOptionSheet();
  // The place whose name is being edited, with null for a closed prompt. The whole place is kept
  // because the prompt needs its old name and its kind, and the action needs it on submit.
  const [renamed, setRenamed] = useState<ChangedPlace | null>(null);
  const [namesLender, setNamesLender] = useState(false);

  const add = useAction((_, text: string) => addLender(text));
  const rename = useAction((_, place: ChangedPlace, text: string) => renamePlace(place, text));
  const remove = useAction((_, place: ChangedPlace) => deletePlace(place));
  const merge = useAction(async (live, sourceId: string, targetId: string) => {
    const [source, target] = [sourceId, targetId].map((id) =>
      bookcases.find((bookcase) => bookcase.id === id),
    );
    // The order matters: live() is asked after the wait, since the screen may have gone in the
    // meantime. The merge itself stands even then, and only the callback is left out.
    if (source && target && (await mergeBookcases(source, target)) && live()) {
      onMerged(sourceId, targetId);
    }
  });

  const renameOption = (place: ChangedPlace): Option => ({
    label: words.rename,
    sub: words.renameSub,
    icon: <IconPencil />,
    // Only opens the prompt. The rename runs when the text is submitted.
    onPress: () => setRenamed(place),
  });
  // The caller passes the sub text because each kind of place words the effect on its books
  // differently.
  const removeOption = (place: ChangedPlace, sub: string): Option => ({
    label: words.remove,
    sub,
    tone: 'danger',
    icon: <IconClose />,
    onPress: () => remove.run(place),
  });
  // Uses || and not ??, so an empty name gets the fallback as well.
  const nameOf = ({ name }: { name: string }) => name || locationUnnamed;

  // The second step of a merge: shows the other bookcases in the same sheet. The source is left
  // out, so of three bookcases two are offered.
  const showTargets = (source: Bookcase) =>
    menu.show({
      title: words.mergePickTitle,
      options: bookcases
        .filter(({ id }) => id !== source.id)
        .map((target) => {
          // Adds up the spots of all photos: two photos with 3 and 4 spots give 7.
          const spots = target.photos.flatMap((photo) => photo.spots).length;
          return {
            key: target.id,
            label: nameOf(target),
            sub: shelfSpots.rowMeta(target.photos.length, spots, target.count),
            // The direction counts: the bookcase whose menu was opened is the source, and the one
            // picked here is the target. onMerged gets them in the same order.
            onPress: () => merge.run(source.id, target.id),
          };
        }),
    });

  return {
    merge: merge.run,
    showAdd: () =>
      menu.show({
        title: words.add,
        options: [
          {
            label: words.addHome,
            sub: words.addHomeSub,
            icon: <IconMapPin />,
            onPress: onShoot,
          },
          {
            label: words.addLender,
            sub: words.addLenderSub,
            icon: <IconBookOpen />,
            onPress: () => setNamesLender(true),
          },
        ],
      }),
    showBookcase(bookcase) {
      const { id, name, count, photos } = bookcase;
      // The name stays as stored, perhaps empty, and is what the prompt starts with. The label has
      // the fallback and is only for display, so the fallback never lands in the field as if it
      // were the name.
      const place: ChangedPlace = { kind: 'home', id, name, label: nameOf(bookcase), count };
      // Built each time, but put in the menu only when there is another bookcase to merge into and
      // this one has exactly one photo.
      const merges: Option = {
        label: words.mergeInto,
        sub: words.mergeIntoSub,
        icon: <IconSwitch />,
        onPress: () => showTargets(bookcase),
      };
      menu.show({
        title: place.label,
        options: [
          renameOption(place),
          ...(bookcases.length > 1 && photos.length === 1 ? [merges] : []),
          removeOption(place, words.removeHomeSub(count)),
        ],
      });
    },
    showSpot(spot) {
      const { id, name, count } = spot;
      // The kind 'spot' also selects the prompt's placeholder, and the label comes from spotLabel,
      // which replaces nameOf here.
      const place: ChangedPlace = { kind: 'spot', id, name, label: spotLabel(spot, t), count };
      menu.show({
        title: place.label,
        options: [renameOption(place), removeOption(place, shelfSpots.removeSub(count))],
      });
    },
    showLender(lender) {
      // For a lender, the books still at home serve as the count, so the text for removing speaks
      // of those.
      const { id, name, at_home: count } = lender;
      const place: ChangedPlace = { kind: 'lender', id, name, label: nameOf(lender), count };
      menu.show({
        title: place.label,
        options: [renameOption(place), removeOption(place, words.removeLenderSub(count))],
      });
    },
    element: (
      <>
        {menu.element}
        <PromptModal
          visible={renamed !== null}
          title={words.renameTitle}
          placeholder={renamed?.kind === 'spot' ? shelfSpots.namePh : words.renamePh}
          initialValue={renamed?.name}
          maxLength={Limits.locationName}
          onCancel={() => setRenamed(null)}
          onSubmit={(text) => {
            // The place is handed to the action before the state is cleared. The prompt then
            // closes without waiting for the rename to end.
            if (renamed) rename.run(renamed, text);
            setRenamed(null);
          }}
        />
        <PromptModal
          visible={namesLender}
          title={words.addLenderTitle}
          placeholder={t.lenderNewPh}
          maxLength={Limits.locationName}
          onCancel={() => setNamesLender(false)}
          onSubmit={(text) => {
            add.run(text);
            setNamesLender(false);
          }}
        />
      </>
    ),
  };
}
