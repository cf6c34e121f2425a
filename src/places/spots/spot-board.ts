import { locationPhotoSource, type PhotoSource } from '@/api/images';
import { inTurn } from '@/lib/in-turn';
import { signal } from '@/lib/signal';
import { type SpotRegion } from '@/lib/spot-region';
import { newId } from '@/store/db';
import {
  type Bookcase,
  createSpot,
  deleteLocation,
  listShelves,
  renameSpot,
  updateSpotRegion,
} from '@/store/locations';
import { type UiStrings } from '@/strings';

import { type Size } from '../photo/photo-box';
import { spotPath } from '../place-path';

export type ShelfPicture = Bookcase['photos'][number];
export type ShelfSpot = ShelfPicture['spots'][number];

/** Where a book goes: a spot, or the whole bookcase. */
export interface LocationPick {
  id: string;
  shelfId: string;
  label: string;
  photoKey: string;
  source: PhotoSource | null;
  /** None for the whole bookcase. */
  region: SpotRegion | null;
}

interface SpotBoardState {
  /** Undefined until loaded, null once it is gone. */
  bookcase: Bookcase | null | undefined;
  /** Why the bookcase could not be loaded. */
  error: unknown;
  page: number;
  selectedId: string | null;
  naming: boolean;
  /** What the user has typed as the selected spot's name; null until then. */
  typed: string | null;
  /** The size that a new spot gets when the user taps an empty place. */
  lastSize: Size | null;
}

interface SpotBoardOptions {
  shelfId: string;
  photoId: string | null;
  spotId: string | null;
  canEdit: boolean;
  onChanged: () => void;
  onFail: (error: unknown) => void;
}

const CLOSED: SpotBoardState = {
  bookcase: undefined,
  error: null,
  page: 0,
  selectedId: null,
  naming: false,
  typed: null,
  lastSize: null,
};

const sizeOf = ({ w, h }: SpotRegion): Size => ({ w, h });

export const pictureOn = ({ bookcase, page }: SpotBoardState): ShelfPicture | undefined =>
  bookcase?.photos[Math.min(page, bookcase.photos.length - 1)];

export const selectedSpot = (state: SpotBoardState): ShelfSpot | undefined =>
  pictureOn(state)?.spots.find(({ id }) => id === state.selectedId);

/**
 * Whether the shown picture can be deleted. The first one can't, nor the one that is stored with
 * the bookcase itself.
 */
export const canDeletePicture = ({ bookcase, page }: SpotBoardState): boolean => {
  const picture = bookcase?.photos[page];
  return !!picture && page > 0 && picture.id !== bookcase?.id;
};

/** The bookcase with other photos; its spots are numbered through all of them. */
export function withPhotos(bookcase: Bookcase, photos: ShelfPicture[]): Bookcase {
  let ordinal = 0;
  const numbered = photos.map((photo) => ({
    ...photo,
    spots: photo.spots.map((spot) => ({ ...spot, ordinal: ++ordinal })),
  }));
  return { ...bookcase, photos: numbered };
}

/**
 * The photos of one bookcase, and the changes to their spots. Each change shows at once, and is
 * written after those before it. A load that began before a change is dropped, because it would
 * take the change off the screen again.
 */
export function spotBoard(options: () => SpotBoardOptions) {
  const state = signal(CLOSED);
  const change = (to: Partial<SpotBoardState>) => state.set({ ...state.get(), ...to });
  const write = inTurn();
  let writing = 0;
  let newest = 0;

  async function load(): Promise<Bookcase | null | undefined> {
    const mine = ++newest;
    const { shelfId } = options();
    const found = (await listShelves()).find(({ id }) => id === shelfId) ?? null;
    if (mine !== newest) return undefined;
    change({ bookcase: found, error: null });
    return found;
  }

  async function storeAndLoad(task: () => Promise<unknown>): Promise<boolean> {
    newest += 1;
    writing += 1;
    const done = await write(task).then(
      () => true,
      (error) => {
        options().onFail(error);
        return false;
      },
    );
    writing -= 1;
    if (done) options().onChanged();
    if (writing === 0) await load().catch(() => undefined);
    return done;
  }

  const underWay = new Set<Promise<boolean>>();
  /** Answers whether the change is stored. */
  function store(task: () => Promise<unknown>): Promise<boolean> {
    const run = storeAndLoad(task);
    underWay.add(run);
    return run.finally(() => underWay.delete(run));
  }

  const changePhotos = (draw: (photos: ShelfPicture[]) => ShelfPicture[]) => {
    const { bookcase } = state.get();
    if (bookcase) change({ bookcase: withPhotos(bookcase, draw(bookcase.photos)) });
  };
  const changeSpot = (id: string, to: Partial<ShelfSpot>) =>
    changePhotos((photos) =>
      photos.map((photo) => ({
        ...photo,
        spots: photo.spots.map((spot) => (spot.id === id ? { ...spot, ...to } : spot)),
      })),
    );

  /** Ends the naming, and keeps what was typed. */
  function saveName(): Promise<boolean> {
    const spot = selectedSpot(state.get());
    const name = state.get().typed?.trim();
    change({ naming: false, typed: null });
    if (!spot || name === undefined || name === spot.name || !options().canEdit) {
      return Promise.resolve(true);
    }
    changeSpot(spot.id, { name });
    return store(() => renameSpot(spot.id, name));
  }

  function select(spot: ShelfSpot | undefined, naming = false) {
    change({ selectedId: spot?.id ?? null, naming });
    if (spot) change({ lastSize: sizeOf(spot.region) });
  }

  const spotOf = (id: string | null) => pictureOn(state.get())?.spots.find((one) => one.id === id);

  return {
    state,
    saveName,

    async open() {
      change({ error: null, naming: false, typed: null, lastSize: null });
      try {
        const bookcase = await load();
        if (!bookcase) return;
        const { photoId, spotId } = options();
        const { photos } = bookcase;
        const holds = photos.findIndex(({ spots }) => spots.some(({ id }) => id === spotId));
        const named = photos.findIndex(({ id }) => id === photoId);
        const last = photos.flatMap(({ spots }) => spots).at(-1);
        change({
          page: Math.max(0, holds >= 0 ? holds : named),
          selectedId: holds >= 0 ? spotId : null,
          lastSize: last ? sizeOf(last.region) : null,
        });
      } catch (error) {
        change({ error });
      }
    },

    /** A tap on a spot, or beside all of them. */
    tap(id: string | null) {
      void saveName();
      select(id === state.get().selectedId ? undefined : spotOf(id));
    },

    beginNaming(id: string) {
      if (id !== state.get().selectedId) void saveName();
      select(spotOf(id), true);
    },

    type: (typed: string) => change({ typed }),

    create(region: SpotRegion) {
      const picture = pictureOn(state.get());
      if (!picture || !options().canEdit) return;
      void saveName();
      const spot = { id: newId(), name: '', region, ordinal: 0, count: 0 };
      changePhotos((photos) =>
        photos.map((photo) =>
          photo.id === picture.id ? { ...photo, spots: [...photo.spots, spot] } : photo,
        ),
      );
      select(spot, true);
      void store(() => createSpot(picture.id, region, '', undefined, spot.id));
    },

    move(id: string, region: SpotRegion) {
      if (!options().canEdit) return;
      changeSpot(id, { region });
      change({ lastSize: sizeOf(region) });
      void store(() => updateSpotRegion(id, region));
    },

    /** Deletes a spot. A name that is being typed for it is dropped. */
    deleteSpot(id: string): Promise<boolean> {
      change({ naming: false, typed: null, selectedId: null });
      changePhotos((photos) =>
        photos.map((photo) => ({ ...photo, spots: photo.spots.filter((spot) => spot.id !== id) })),
      );
      return store(() => deleteLocation(id));
    },

    deletePicture(id: string): Promise<boolean> {
      const { page } = state.get();
      change({ page: Math.max(0, page - 1), selectedId: null, typed: null, naming: false });
      changePhotos((photos) => photos.filter((photo) => photo.id !== id));
      return store(() => deleteLocation(id));
    },

    show(page: number) {
      void saveName();
      change({ page, selectedId: null });
    },

    /** The selected spot or the whole bookcase, once all that was changed is stored. */
    async pick(whole: boolean, strings: UiStrings): Promise<LocationPick | null> {
      const saved = await saveName();
      await Promise.all(underWay);
      const now = state.get();
      const { bookcase } = now;
      const spot = whole ? null : selectedSpot(now);
      const picture = whole ? bookcase?.photos[0] : pictureOn(now);
      if (!saved || !bookcase || !picture || spot === undefined) return null;
      const { id, photo_url: path, local_photo: own } = picture;
      return {
        id: spot?.id ?? bookcase.id,
        shelfId: bookcase.id,
        label: spotPath(bookcase, 0, spot, strings),
        photoKey: id,
        source: await locationPhotoSource(own, path, 'thumb'),
        region: spot?.region ?? null,
      };
    },
  };
}
