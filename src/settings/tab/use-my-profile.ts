/*
 * Changes the user's photo and nickname at the service and then in the family data on screen. Both
 * paths wait for the service before they patch, so a refused change never appears. After a failed
 * save they show an error and reload the family.
 */
import { useState } from 'react';

import { setDisplayName, setMyAvatar } from '@/api/account';
import { errorText } from '@/api/errors';
import { type FamilyMember } from '@/api/wire/family';
import { notify } from '@/capsule';
import { type FamilyInfo } from '@/family/info/use-family-info';
import { type PhotoOrigin } from '@/platform/picker';
import { pickAvatar } from '@/ui/pick-avatar';
import { useToast } from '@/ui/toast';
import { useStrings } from '@/ui/use-strings';

/** The user's own photo and nickname, as the family sees them. */
export function useMyProfile({ me, patch, reload }: FamilyInfo) {
  const { settingsPage: t, familyPage } = useStrings();
  const toast = useToast();
  const [busy, setBusy] = useState(false);

  // Touches just the user's own entry, found by id; without me no entry matches.
  const change = (part: Partial<FamilyMember>) =>
    patch((family) => ({
      ...family,
      members: family.members.map((one) => (one.id === me?.id ? { ...one, ...part } : one)),
    }));

  // Null removes the photo. A call during a running change is dropped, not queued.
  const applyAvatar = async (image: string | null) => {
    if (!me || busy) return;
    setBusy(true);
    try {
      // A missing URL becomes null, so that the patch clears the old photo, and the toast goes by
      // this result.
      const avatar_url = (await setMyAvatar(image)).avatar_url ?? null;
      change({ avatar_url });
      toast.show(avatar_url ? t.avatarSaved : t.avatarRemoved, 'success');
    } catch {
      toast.show(t.avatarFailed, 'error');
      void reload();
    } finally {
      setBusy(false);
    }
  };

  return {
    busy,
    removeAvatar: () => void applyAvatar(null),
    async pickFrom(from: PhotoOrigin) {
      try {
        const picked = await pickAvatar(from);
        // applyAvatar handles its own errors, so the catch below is for pickAvatar. Kinds other
        // than ok and denied end silently.
        if (picked.kind === 'ok') await applyAvatar(picked.base64);
        if (picked.kind === 'denied') {
          toast.show(from === 'camera' ? t.avatarNeedCamera : t.avatarNeedLibrary, 'error');
        }
      } catch (error) {
        toast.show(errorText(error), 'error');
      }
    },
    async rename(text: string) {
      const name = text.trim();
      // A name of spaces alone changes nothing.
      if (!name || !me) return;
      try {
        await setDisplayName(name);
        change({ display_name: name });
        notify(familyPage.nicknameSavedToast(name), {
          detail: familyPage.nicknameSavedDetail,
          tone: 'success',
          route: '/(tabs)/settings',
        });
      } catch (error) {
        toast.show(errorText(error), 'error');
        void reload();
      }
    },
  };
}
