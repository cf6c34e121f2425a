/*
 * Shows one bottom sheet whose content and buttons are picked from a table of pages: the profile
 * form, two consents and the child's devices. Opening it for another child resets the form and
 * starts the requests that decide which page may appear. Saving, deleting and agreeing run as
 * actions, and onSaved reports a save or a deletion once the store has it. Answers can arrive
 * after the sheet has moved to another child, so they are checked against the current key before
 * they change state.
 */
import { type ReactNode, useState } from 'react';
import { View } from 'react-native';

import { errorText, ApiError } from '@/api/errors';
import { agreeChildDeviceConsent, listChildDevices } from '@/api/family';
import { type ChildDeviceList } from '@/api/wire/family';
import { Limits } from '@/constants/limits';
import { useAction } from '@/lib/use-action';
import { useLatest } from '@/lib/use-latest';
import { useOnOpen } from '@/lib/use-on-open';
import { GroupCard } from '@/ui/rows/group-card';
import { SettingRow } from '@/ui/rows/setting-row';
import { type Child, countChildren, deleteChild } from '@/store/children';
import { acceptChildProfileConsent, needsChildProfileConsent } from '@/sync/child-consent';
import { BottomSheet, type BottomSheetProps } from '@/ui/bottom-sheet';
import { dismissKeyboard } from '@/ui/dismiss-keyboard';
import { isSure, tell } from '@/ui/questions';
import { SheetTitle } from '@/ui/sheet-title';
import { themedStyles } from '@/ui/theme';
import { useToast } from '@/ui/toast';
import { useStrings } from '@/ui/use-strings';

import { ChildDevicePane } from './child-device-pane';
import { ChildFields } from './child-fields';
import { type ChildForm, formOf, savedName } from './child-form';
import { ChildConsentPane, ChildProfileConsentPane } from './consent-panes';
import { saveAvatar, saveChild } from './save-child';

interface ChildEditSheetProps {
  /** Null hides the sheet. */
  editing: 'new' | Child | null;
  /** Whether the user may delete the profile, and give the child a device. */
  canDelete: boolean;
  onClose: () => void;
  onSaved: (
    summary: { title: string; detail?: string },
    created?: { id: string; name: string },
  ) => void;
  /** Over a dark screen. */
  dark?: boolean;
  /** Opens the page with the child's devices at once. */
  openDevices?: boolean;
}

type PageName = 'edit' | 'consent' | 'devices';
type Consent = ChildDeviceList['consent'];

/** The content of a page, and its buttons. */
interface Page extends Pick<BottomSheetProps, 'action' | 'secondary' | 'dismiss' | 'onSwipeBack'> {
  body: ReactNode;
}

/** Adds, changes and deletes a child's profile. */
export function ChildEditSheet(props: ChildEditSheetProps) {
  const { editing, canDelete, onClose, onSaved, dark = false, openDevices = false } = props;
  const { settingsPage: t, common } = useStrings();
  const s = useStyles();
  const toast = useToast();
  const child = editing === 'new' ? null : editing;
  // Tells apart the two cases in which child is null: 'new' for a profile being added and null for
  // a hidden sheet. A saved child is known by its id.
  const key = editing === 'new' ? 'new' : (editing?.id ?? null);
  // A callback that has waited for an answer still sees the key of its own render; this one gives
  // the key of the sheet as it is now.
  const latestKey = useLatest(key);

  // The initial value counts only for the first render. For a child opened later, the form is
  // filled by useOnOpen below.
  const [form, setForm] = useState<ChildForm>(() => formOf(child));
  const [page, setPage] = useState<PageName>('edit');
  // Anything but 'ok' hides the page chosen in `page`, so a new profile can't be typed before the
  // consent question is settled.
  const [profileConsent, setProfileConsent] = useState<'checking' | 'need' | 'ok'>('ok');
  const [deviceConsent, setDeviceConsent] = useState<Consent>(null);
  // Null until the devices are known. The row then shows no number, and neither does it for a
  // count of 0.
  const [deviceCount, setDeviceCount] = useState<number | null>(null);
  const hasDevices = !!child && canDelete && !dark;

  useOnOpen(key ?? false, () => {
    setForm(formOf(child));
    setPage('edit');
    setDeviceConsent(null);
    setDeviceCount(null);
    // Only a new child has to wait for the check. A saved one goes straight to its form.
    setProfileConsent(child ? 'ok' : 'checking');
    const isShown = () => latestKey.current === key;
    if (!child) {
      // A check that fails counts as "not needed", so the sheet doesn't hang on the empty
      // 'checking' page.
      void needsChildProfileConsent()
        .catch(() => false)
        .then((needed) => isShown() && setProfileConsent(needed ? 'need' : 'ok'));
    }
    // The form doesn't wait for this request. If it fails, the count and the consent stay null and
    // the sheet stays on the form, even with openDevices.
    if (child && hasDevices) {
      listChildDevices(child.id).then(
        ({ devices, consent }) => {
          if (!isShown()) return;
          setDeviceCount(devices.length);
          setDeviceConsent(consent);
          if (openDevices) setPage(consent?.agreed ? 'devices' : 'consent');
        },
        () => undefined,
      );
    }
  });

  const save = useAction(async () => {
    // The same trimming and cutting as in saveChild, so a name of spaces only is refused here
    // before anything is written.
    const name = savedName(form.name);
    if (!name) return tell(t.needName);
    // The limit concerns only an added child; an existing one can still be changed when the list
    // is full.
    if (!child && (await countChildren()) >= Limits.maxChildren) {
      return tell(t.childrenFull(Limits.maxChildren), t.childrenFullDetail);
    }
    // The profile goes first, because a new child has no id for its photo until this returns.
    const id = await saveChild(child, form);
    const hasAvatar = await saveAvatar(id, form.avatar);
    if (child) onSaved({ title: t.childSavedToast(name) });
    else onSaved({ title: t.childAddedToast(name) }, { id, name });
    // A photo that wasn't taken doesn't undo the profile: onSaved has already run, and this error
    // is shown in addition.
    if (!hasAvatar) toast.show(t.avatarFailed, 'error');
  });

  const remove = useAction(async () => {
    if (!child) return;
    const question = { title: t.deleteChildAsk(child.name), text: t.deleteChildBody };
    if (!(await isSure({ ...question, label: common.del, kind: 'destructive' }))) return;
    await deleteChild(child.id);
    onSaved({ title: t.childDeletedToast(child.name), detail: t.childDeletedDetail });
  });

  // Sends the consent if it isn't agreed to yet, then opens the devices page. When the consent
  // isn't known, because the first request failed or the devices page cleared it, the list is
  // asked for once more.
  const agreeToDevice = useAction(async () => {
    if (!child) return;
    // For a saved child the key is its id, so this turns false once the sheet is closed or shows
    // someone else.
    const isShown = () => latestKey.current === child.id;
    try {
      const { version = '', agreed = false } =
        deviceConsent ?? (await listChildDevices(child.id)).consent ?? {};
      if (version && !agreed) await agreeChildDeviceConsent(child.id, version);
      if (!isShown()) return;
      setDeviceConsent({ version, agreed: true });
      setPage('devices');
    } catch (error) {
      toast.show(errorText(error), 'error');
      // After a 409 the consent is loaded again, so that the next press sends the version the
      // service names now. Other errors leave the known consent as it is, and so does a reload
      // that fails.
      if (!(error instanceof ApiError && error.status === 409)) return;
      const { consent } = await listChildDevices(child.id).catch(() => ({ consent: null }));
      if (consent && isShown()) setDeviceConsent(consent);
    }
  });

  // Shows the form at once, without waiting for the acceptance to be recorded.
  const agreeToProfile = () => {
    setProfileConsent('ok');
    acceptChildProfileConsent().catch(() => undefined);
  };

  const back = () => setPage('edit');
  const cancel = { label: common.cancel, icon: 'close', onPress: onClose } as const;
  const noThanks = { label: common.cancel, kind: 'dismiss', onPress: onClose } as const;
  // Has no onPress of its own, since declining closes the sheet on the profile consent but only
  // goes back to the form on the device consent.
  const decline = { label: t.childConsentDecline, kind: 'dismiss' } as const;

  // Each render builds every page, also those that aren't shown. That is why the bodies of the
  // device pages check child, which is null for a new profile.
  const pages: Record<PageName | 'need' | 'checking', Page> = {
    need: {
      body: <ChildProfileConsentPane dark={dark} />,
      action: { label: t.childProfileConsentAgree, icon: 'check', onPress: agreeToProfile },
      secondary: { ...decline, onPress: onClose },
      dismiss: cancel,
    },
    checking: {
      body: <View style={s.checking} />,
      action: { label: common.save, icon: 'check', disabled: true, onPress: save.run },
      secondary: noThanks,
      dismiss: cancel,
    },
    edit: {
      body: (
        <>
          <SheetTitle dark={dark}>{child ? t.editChild(child.name) : t.addChild}</SheetTitle>
          <ChildFields
            child={child}
            form={form}
            dark={dark}
            onChange={(part) => setForm((before) => ({ ...before, ...part }))}
          />
          {hasDevices && (
            <GroupCard style={s.devices}>
              <SettingRow
                title={t.childDevicesRow}
                sub={t.childDevicesRowSub}
                value={deviceCount ? t.childDevicesCount(deviceCount) : null}
                onPress={() => {
                  // The name field may still have the keyboard open, and the next page has nothing
                  // to type in.
                  dismissKeyboard();
                  setPage(deviceConsent?.agreed ? 'devices' : 'consent');
                }}
              />
            </GroupCard>
          )}
        </>
      ),
      action: { label: common.save, icon: 'check', busy: save.busy, onPress: save.run },
      secondary:
        child && canDelete
          ? { label: t.deleteProfile, tone: 'danger', onPress: remove.run }
          : noThanks,
      dismiss: cancel,
    },
    consent: {
      body: child && <ChildConsentPane childName={child.name} />,
      action: {
        label: t.childConsentAgree,
        icon: 'check',
        busy: agreeToDevice.busy,
        onPress: agreeToDevice.run,
      },
      secondary: { ...decline, onPress: back },
      onSwipeBack: back,
    },
    devices: {
      body: child && (
        <ChildDevicePane
          childId={child.id}
          childName={child.name}
          onDevicesChange={setDeviceCount}
          onConsentRequired={() => {
            // Must be cleared before the user agrees again: a remembered `agreed: true` would make
            // agreeToDevice skip the request and lead straight back to the devices page.
            setDeviceConsent(null);
            setPage('consent');
          }}
        />
      ),
      action: { label: common.done, icon: 'check', onPress: back },
      onSwipeBack: back,
    },
  };
  // The profile consent outranks the page: with 'need' and 'edit', the consent is shown, and the
  // form follows as soon as the state is 'ok'.
  const { body, ...controls } = pages[profileConsent === 'ok' ? page : profileConsent];

  return (
    <BottomSheet
      visible={editing !== null}
      onClose={onClose}
      avoidKeyboard
      scroll
      dark={dark}
      {...controls}
    >
      {body}
    </BottomSheet>
  );
}

const useStyles = themedStyles(() => ({
  checking: { minHeight: 240 },
  devices: { marginTop: 22 },
}));
