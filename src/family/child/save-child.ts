import { setChildAvatar } from '@/api/account';
import { getCurrentChildId, setCurrentChildId } from '@/api/current-child';
import { changedIn } from '@/lib/changed-in';
import { ScopeLeft, scopeGuard } from '@/lib/scope';
import { type Child, setChildAvatarLocal, upsertChild } from '@/store/children';
import { syncFresh } from '@/sync';

import { type AvatarChange, type ChildForm, savedName } from './child-form';

/** Saves the profile and returns the child's id. A new child becomes the app's current one. */
export async function saveChild(
  child: Child | null,
  { avatar: _, ...form }: ChildForm,
): Promise<string> {
  const profile = { ...form, name: savedName(form.name) };
  const id = await upsertChild(child ? { id: child.id, ...changedIn(profile, child) } : profile);
  if (!child || !(await getCurrentChildId())) await setCurrentChildId(id);
  return id;
}

/** False when the service has not taken the photo. */
export async function saveAvatar(childId: string, change: AvatarChange): Promise<boolean> {
  if (!change) return true;
  const guard = scopeGuard();
  try {
    // The service has to know the child before its photo.
    await guard(syncFresh());
    const image = change === 'remove' ? null : change.base64;
    const { avatar_url } = await guard(setChildAvatar(childId, image));
    await setChildAvatarLocal(childId, avatar_url ?? null);
    return true;
  } catch (error) {
    if (error instanceof ScopeLeft) throw error;
    return false;
  }
}
