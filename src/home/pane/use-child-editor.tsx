/*
 * Holds the child being edited and returns `edit`, which sets it, with a ready `sheet` that the
 * caller has to render for the editor to appear.
 */
import { useState } from 'react';

import { refreshAccess } from '@/api/access';
import { notify } from '@/capsule';
import { ChildEditSheet } from '@/family/child/child-edit-sheet';
import { type Child } from '@/store/children';
import { sync } from '@/sync';

/** Lets the family add what is missing in a child's profile without leaving the shelf. */
export function useChildEditor(reload: () => Promise<void>) {
  const [editing, setEditing] = useState<Child | null>(null);
  // Closes the sheet, then starts three refreshes without waiting: a rejected one neither delays
  // the notice nor stops the others.
  const saved = ({ title, detail }: { title: string; detail?: string }) => {
    setEditing(null);
    reload().catch((error) => console.warn('[shelf]', error));
    refreshAccess().catch(() => {});
    sync().catch(() => {});
    notify(title, { tone: 'success', detail, route: '/(tabs)/settings' });
  };
  return {
    edit: setEditing,
    sheet: (
      <ChildEditSheet
        editing={editing}
        canDelete={false}
        onClose={() => setEditing(null)}
        onSaved={saved}
      />
    ),
  };
}
