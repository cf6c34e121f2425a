import { type ComponentType } from 'react';

import { type ShelfEntry } from '../list/fold';

/*
 * What the shelf tab takes from this folder. The functions and components below only hold the place of
 * the ones to come; their types are what the tab passes.
 */

/** On a child's device, tells the grown-ups what was put on the shelf. */
export const noteChildShelfAdds = async (_bookIds: string[]): Promise<void> => {};

/** A set that the picked books can join. */
export interface JoinTarget {
  id: string;
  title: string;
  count: number;
  cover_url: string | null;
}

export const SetNameSheet: ComponentType<{
  visible: boolean;
  books: ShelfEntry[];
  targets: JoinTarget[];
  onCreate: (title: string) => void;
  onJoin: (target: JoinTarget) => void;
  onClose: () => void;
}> = () => null;
