import { type ComponentType } from 'react';

import { type Child } from '@/store/children';

/*
 * What the shelf tab takes from this folder. The functions and components below only hold the place of
 * the ones to come; their types are what the tab passes.
 */

/** What the catalogue and the web know, below the family's own matches. */
export const WebBookResults: ComponentType<{
  query: string;
  child: Child | null;
  /** Books that the family's list shows already. */
  excludeIds: ReadonlySet<string>;
}> = () => null;
